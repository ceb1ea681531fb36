/*
 * Owns the main window and ties its model to what is drawn. The sidebar and the Window menu change
 * the section in the model, and `MainView` picks the screen and the backdrop from it. The
 * onboarding sheet follows a flag in the same model, while the help window is made on first use
 * and then kept.
 */
#include "MainWindowController.h"

#include "AccessOnboarding.h"
#include "QuitAfterWork.h"
#include "SectionScreens.h"
#include "SidebarView.h"

#include <CommonUI/AppBackdrop.h>
#include <CoreKit/Log.h>
#include <Desktop/Application.h>

namespace norvale {

namespace {

/// The section's colours fill the window; in front of them lie the sidebar and the section.
struct MainView {
    AppContext& context;
    MainWindowModel& model;

    View body(Context& place) const {
        constexpr double sidebarWidth = 220, contentWidth = 480;
        Padding belowTitleBar{.top = place[env::titleBarHeight]};
        // The closure runs on a later choice in the sidebar, so it captures the model itself and
        // not this view.
        SidebarView sidebar{model.sections, model.section(), [&shown = model](AppSection to) { shown.show(to); }};
        View screen = sectionScreen(context, model.section()).id(factsOf(model.section()).name);
        // Equal minimum and maximum fix the sidebar at 220. At the window's minimum width of 1000
        // that leaves 780 for the content, above its own minimum of 480.
        std::vector<Pane> panes{
            {.content = View(sidebar).padding(belowTitleBar),
             .minimum = sidebarWidth,
             .maximum = sidebarWidth,
             .isCollapsed = model.isSidebarCollapsed()},
            {.content = screen.padding(belowTitleBar), .minimum = contentWidth},
        };
        return ZStack{Alignment::center, AppBackdrop{factsOf(model.section()).palette},
                      SplitView({.showsDividers = false}, std::move(panes))};
    }
};

std::map<std::string, HelpTopicStyle> helpTopicStyles() {
    std::map<std::string, HelpTopicStyle> styles;
    // Asks for the sections as if there were a helper, so the Maintenance topic has its style in
    // every edition.
    for (AppSection section : visibleSections(true)) {
        const auto facts = factsOf(section);
        styles.emplace(facts.helpTopicID, HelpTopicStyle{std::string(facts.symbol), facts.palette});
    }
    return styles;
}

} // namespace

// `content` uses `context_` and `model_`, so both have to be initialized before `window_`. The
// order of the members in the class decides that, not the order of this list.
MainWindowController::MainWindowController(AppContext& context) :
    context_(context),
    model_(visibleSections(context.extras != nullptr)),
    window_(content(), {.title = context.environment.appName,
                        .size = Size{1180, 720},
                        .minimumSize = Size{1000, 600},
                        .titleBar = TitleBar::transparent,
                        .hasMainMenu = true,
                        .autosaveName = "MainWindow",
                        .shouldClose = [] {
                            // While work is under way, closing the window becomes a request to
                            // quit.
                            if (!RunningWork::isUnderWay()) return true;
                            // The window stays and shows how the work ends.
                            Application::quit();
                            return false;
                        }}) {}

View MainWindowController::content() {
    // Continuing clears the flag first and then calls the completion, which is checked because
    // calling an empty std::function throws.
    auto onboarding = [this] {
        return View(AccessOnboardingView{context_.access, [this] {
                                             model_.showsOnboarding = false;
                                             if (onboardingCompletion_) onboardingCompletion_();
                                         }});
    };
    return View(MainView{context_, model_}).sheet(model_.showsOnboarding, onboarding);
}

void MainWindowController::showSection(AppSection section) {
    window_.show();
    model_.show(section);
}

void MainWindowController::showHelp() {
    const auto section = factsOf(model_.section());
    if (!helpWindow_)
        helpWindow_ = std::make_unique<HelpWindowController>(context_.environment.edition, helpTopicStyles());
    Log::ui.info("Menu: Help (section=" + std::string(section.name) + ")");
    helpWindow_->show(std::string(section.helpTopicID));
}

void MainWindowController::presentOnboarding(std::function<void()> completion) {
    // Stored before the flag asks for the sheet, so the completion is in place by the time the
    // user can continue.
    onboardingCompletion_ = std::move(completion);
    model_.showsOnboarding = true;
}

} // namespace norvale
