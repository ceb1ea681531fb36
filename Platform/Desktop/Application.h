#pragma once

#include <functional>
#include <optional>

#include <Views/Color.h>
#include <Views/Menu.h>

namespace mac {

struct ApplicationEvents {
    /// The app was brought to the front, also once at launch.
    std::function<void()> becameActive;
    /// Whether the app may end now. To end later, answer false and call `Application::finish()` when ready. Not asked
    /// while a sheet is up: then the app doesn't end.
    std::function<bool()> shouldQuit;
    /// The last thing before the loop ends.
    std::function<void()> willQuit;
    /// Whether closing the last window ends the app.
    bool quitsAfterLastWindow = true;
};

/// The windowed program: the window system's loop and the main queue in one. Make it first in `main`. It puts the real
/// panels, alerts, pasteboard and workspace in place of the stand-ins in `Services`. Told to end from outside (SIGTERM,
/// SIGINT), it quits as if the user had chosen it, but no open sheet holds that up. A program that may have busy
/// workers by then never destroys it, and ends with `std::_Exit`.
class Application {
public:
    Application(int& argc, char** argv);
    ~Application();

    static void setEvents(ApplicationEvents events);
    /// The submenus of the menu bar, which stands at the top of windows that want it. They are made anew whenever one
    /// opens or a key may be their shortcut, so that marks and enabling are always up to date.
    static void setMainMenu(MenuItems menus);
    static const MenuItems& mainMenu();

    /// Until the app ends. The desktop is asked to keep what was copied in it.
    int run();
    /// Asks the windows and `shouldQuit` first. Answers whether the app ends.
    static bool quit();
    /// Ends the app without asking, whatever is open.
    static void finish();
    /// Whether a sheet, an alert or a panel waits for an answer.
    static bool isAsking();
    /// Brings all windows to the front.
    static void activate();

    /// Light or dark: forced, else the user's choice in the system's settings, else what the desktop looks like.
    static ColorScheme colorScheme();
    static void forceColorScheme(std::optional<ColorScheme> scheme);
    static bool reducesMotion();
    static void forceReducedMotion(std::optional<bool> isReduced);

private:
    friend class Window;
    /// Asks `shouldQuit` only.
    static bool quitDespiteSheets();
    static void lastWindowClosed();
    static void setActive(bool isActive);
    /// Whether the desktop is dark may change at any time.
    static void lookAtDesktop();
};

} // namespace mac
