#pragma once

#include <memory>
#include <vector>

#include <Services/Workspace.h>

#include "Window.h"

namespace mac {

/// A small stand-in for the Finder and for other apps: windows that show what those would.
class Finder : public Workspace {
public:
    bool reveal(const std::vector<std::string>& paths) override;
    bool openURL(const std::string& url) override;
    bool openFile(const std::string& path) override;
    std::expected<void, std::string> openApplication(const std::string& bundlePath) override;
    std::expected<void, std::string> openPage(const std::string& url, const std::string& bundlePath) override;

private:
    std::shared_ptr<Window> show(View content, WindowOptions options);
    /// The sample apps have no windows, so one stands for them as long as they are open.
    std::expected<void, std::string> open(const std::string& bundlePath, const std::string& text);

    std::vector<std::shared_ptr<Window>> windows_;
};

} // namespace mac
