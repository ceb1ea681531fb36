/*
 * Carries the app from launch to quit. The launch restores access, builds the window and the menu,
 * registers the event handlers and shows the window, and only then offers the onboarding and
 * starts the extras and the updater. Coming to the front refreshes state that may have changed
 * meanwhile. A quit is first put to `quitAfterWork_`; the last handler ends access and saves what
 * is waiting.
 */
#include "AppDelegate.h"

#include "AccessOnboarding.h"
#include "MainMenu.h"

#include <CoreKit/FileLogSink.h>
#include <CoreKit/Log.h>
#include <CoreKit/RecordFile.h>
#include <Data/CaseNames.h>
#include <Desktop/Application.h>
#include <fmt/format.h>

namespace norvale {

// A mismatch is only logged; the launch goes on.
static void checkSandbox(const AppEnvironment& environment) {
    if (environment.sandboxMatchesEdition()) return;
    Log::app.error(fmt::format("Sandbox mismatch: edition={} requiresSandbox={} running sandboxed={}",
                               caseName(environment.edition), requiresSandbox(environment.edition),
                               environment.isSandboxed));
}

void AppDelegate::finishLaunching() {
    Log::app.info(context_.environment.launchSummary());
    Log::app.info("Log file: " + FileLogSink::shared().fileURL());
    checkSandbox(context_.environment);
    // Comes before the window and the onboarding check, because both work with the access state.
    context_.access.restore();

    mainWindow_ = std::make_unique<MainWindowController>(context_);
    // Passes a function, not a finished menu, so each call builds the items from the state at that
    // moment. It dereferences `mainWindow_`, so the window has to be made first.
    Application::setMainMenu([this] { return mainMenu(context_, *mainWindow_); });
    Application::setEvents({.becameActive = [this] { becameActive(); },
                            .shouldQuit = [this] { return mayQuit(); },
                            .willQuit = [this] { willQuit(); }});
    mainWindow_->show();
    showOnboardingIfNeeded();
    if (context_.extras) context_.extras->start();
    if (context_.updater) context_.updater->start();
}

void AppDelegate::showOnboardingIfNeeded() {
    if (!AccessOnboardingView::needsOnboarding(context_.access)) return;
    Log::app.info(fmt::format("Showing access onboarding (home={})", caseName(context_.access.homeAccess())));
    mainWindow_->presentOnboarding([] {
        AccessOnboardingView::rememberCompletion();
        Log::app.info("Access onboarding completed");
    });
}

void AppDelegate::becameActive() {
    context_.access.refreshFullDiskAccess();
    if (context_.extras) context_.extras->refresh();
    context_.uninstallerSession.checkAppListFreshness();
}

bool AppDelegate::mayQuit() {
    if (context_.extras) context_.extras->limitWaitsForHelper();
    return quitAfterWork_.mayQuitNow();
}

void AppDelegate::willQuit() {
    context_.access.stopAccessing();
    RecordFile::saveWaiting();
    Log::app.info("Quit");
    // Comes last so that the lines logged above, "Quit" included, are part of the flush.
    FileLogSink::shared().flush();
}

} // namespace norvale
