#pragma once

#include "MainWindowController.h"
#include "QuitAfterWork.h"

#include <Desktop/Application.h>

#include <memory>

namespace norvale {

/// What the app does when it starts, comes to the front and ends.
class AppDelegate {
public:
    explicit AppDelegate(AppContext& context) : context_(context) {}

    /// Shows the main window. Everything else follows from events.
    void finishLaunching();

private:
    void becameActive();
    bool mayQuit();
    void willQuit();
    void showOnboardingIfNeeded();

    AppContext& context_;
    std::unique_ptr<MainWindowController> mainWindow_;
    QuitAfterWork quitAfterWork_{[] { Application::finish(); }};
};

} // namespace norvale
