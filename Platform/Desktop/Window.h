#pragma once

#include <memory>
#include <string>

#include <Views/View.h>

class QWidget;

namespace mac {

class HostWidget;

struct WindowOptions {
    std::string title;
    /// The content's ideal size when nothing is given.
    std::optional<Size> size, minimumSize;
};

/// A window that shows a view.
class Window {
public:
    Window(View root, WindowOptions options = {});
    ~Window();

    void show();
    void close();
    HostWidget& host() const { return *host_; }

private:
    std::unique_ptr<HostWidget> host_;
};

} // namespace mac
