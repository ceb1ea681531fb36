#pragma once

#include "AppContext.h"
#include "MainWindowModel.h"

#include <Desktop/Window.h>
#include <HelpUI/HelpWindowController.h>

namespace norvale {

/// The app's one main window, and the help window that belongs to it.
class MainWindowController {
public:
    explicit MainWindowController(AppContext& context);

    const MainWindowModel& model() const { return model_; }
    bool hasSheet() const { return window_.hasSheet(); }

    void show() { window_.show(); }
    /// Brings the window to the front, too.
    void showSection(AppSection section);
    void toggleSidebar() { model_.toggleSidebar(); }
    /// Help opens at the section on screen.
    void showHelp();

    /// Asks for access on a sheet, until the user goes on.
    void presentOnboarding(std::function<void()> completion);

private:
    View content();

    AppContext& context_;
    MainWindowModel model_;
    std::function<void()> onboardingCompletion_;
    Window window_;
    std::unique_ptr<HelpWindowController> helpWindow_;
};

} // namespace norvale
