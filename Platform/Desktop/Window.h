#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>

#include <Views/EnvironmentKeys.h>
#include <Views/View.h>

namespace mac {

class HostWidget;

enum class TitleBar {
    /// A bar with the title above the content.
    standard,
    /// The content reaches up to the window's edge. It keeps `context[env::titleBarHeight]` points free at the top for
    /// the window's buttons and the menu bar.
    transparent,
    /// Only the content, as in alerts.
    none
};

namespace env {
/// How much of the window's top its buttons and menus take from the content that lies under them.
inline const EnvironmentKey<double> titleBarHeight{0};
} // namespace env

struct WindowOptions {
    std::string title;
    /// Of the content. Its ideal size when nothing is given. No window has to be larger than the screen's free room.
    std::optional<Size> size, minimumSize;
    TitleBar titleBar = TitleBar::standard;
    /// The app's menu bar stands beside the window's buttons. Its shortcuts work in every window.
    bool hasMainMenu = false;
    bool isResizable = true;
    /// Doesn't keep the app running when the other windows are closed.
    bool isPanel = false;
    /// Stands for another app, such as the Finder: coming back from it makes this one active again.
    bool isOfOtherApp = false;
    /// The user's last size and place are kept under this name.
    std::string autosaveName;
    /// Whether the window may close now. Not asked while a sheet is up: then it stays.
    std::function<bool()> shouldClose;
    std::function<void()> closed;
};

/// A window that shows a view. Closing hides it; `show` brings it back.
class Window {
public:
    Window(View root, WindowOptions options = {});
    ~Window();
    Window(const Window&) = delete;

    /// In front, with the keyboard; also from the Dock.
    void show();
    /// As the user would. Answers whether it closed.
    bool close();
    void minimize();
    void toggleFullScreen();

    bool isVisible() const;
    bool hasSheet() const;
    void setRoot(View root);
    void setTitle(const std::string& title);
    HostWidget& host() const;

    /// What the window system knows of it; for this module only.
    class Frame;

private:
    std::unique_ptr<Frame> frame_;
};

} // namespace mac
