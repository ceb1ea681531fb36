#pragma once

#include <memory>
#include <vector>

#include <Services/Workspace.h>

#include "Window.h"

namespace mac {

/// A small stand-in for the Finder and for System Settings: windows that show what those would.
class Finder : public Workspace {
public:
    bool reveal(const std::vector<std::string>& paths) override;
    bool openURL(const std::string& url) override;
    bool openFile(const std::string& path) override;

private:
    void show(View content, WindowOptions options);

    std::vector<std::unique_ptr<Window>> windows_;
};

} // namespace mac
