/*
 * Runs the way from a check to the relaunch. A regular task and the user's request both start the
 * same check(), one at a time; it finds an update, stages it on a worker and offers it.
 * isAskedFor_ decides whether the outcome is told to the user or only to the delegate. An accepted
 * update is kept in installed_ until the app has ended, when relaunchIfInstalled() takes over.
 */
#include "StandardUpdater.h"

#include "UpdateKeys.h"
#include "UpdateTexts.h"

#include <CoreKit/AppEnvironment.h>
#include <Desktop/Application.h>
#include <Files/ErrorCodes.h>
#include <SectionKit/RunningWork.h>
#include <Services/Spawn.h>

namespace norvale {

using namespace std::chrono_literals;

/// A removal must not be cut off, and whoever answers a question not be interrupted.
static bool isAppBusy() { return RunningWork::isUnderWay() || mac::Application::isAsking(); }

StandardUpdater::StandardUpdater(const mac::Bundle& bundle, UpdaterDelegate& delegate) :
    app_(bundle),
    appName_(AppEnvironment::appNameOf(bundle)),
    displayVersion_(bundle.infoText("CFBundleShortVersionString").value_or("")),
    delegate_(delegate) {}

void StandardUpdater::start() { regularChecks_ = mac::start(checkRegularly()); }

void StandardUpdater::checkForUpdates() {
    // The regular task loops until it is cancelled, so an unfinished one means that start() was
    // called.
    bool isStarted = !regularChecks_.isFinished();
    if (!isStarted) {
        mac::runAlert(UpdateTexts::notStarted(appName_));
        return;
    }
    // Set even if a check is running already: that one then answers the user, and no second one
    // starts.
    isAskedFor_ = true;
    if (check_.isFinished()) check_ = mac::start(check());
}

mac::Task<> StandardUpdater::checkRegularly() {
    while (!mac::isCancelled()) {
        if (check_.isFinished()) check_ = mac::start(check());
        co_await mac::sleepFor(std::chrono::duration_cast<std::chrono::nanoseconds>(checkInterval()));
    }
}

mac::Task<> StandardUpdater::check() {
    auto feed = app_.infoText(UpdateKeys::feed).value_or(""), version = app_.infoText("CFBundleVersion").value_or("");
    auto found = co_await mac::onWorker([&] {
        // Must precede make(), which fails if the folder is still there.
        StagedUpdate::removeLeftover(app_);
        return findUpdate(feed, version);
    });
    if (!found) {
        abort(found.error(), UpdateTexts::notChecked());
    } else if (!*found) {
        delegate_.didNotFindUpdate();
        answer(UpdateTexts::upToDate(appName_, displayVersion_));
    } else {
        // Refers into `found`, which the coroutine keeps across the waits below.
        const UpdateItem& item = **found;
        delegate_.didFindUpdate(item);
        auto update = co_await mac::onWorker([&] { return StagedUpdate::make(item, app_); });
        // Looks once a second. A request by the user ends the wait, even if the app is still busy.
        while (update && !isAskedFor_ && isAppBusy())
            co_await mac::sleepFor(1s); // an offer can wait
        if (update)
            offer(item, std::move(*update));
        else
            abort(update.error(), UpdateTexts::notInstalled(appName_, item, update.error()));
    }
    // The next regular check is silent again unless someone asks.
    isAskedFor_ = false;
}

void StandardUpdater::offer(const UpdateItem& item, std::unique_ptr<StagedUpdate> update) {
    isAskedFor_ = true; // whoever wants the update hears what becomes of it
    if (mac::runAlert(UpdateTexts::available(appName_, item, displayVersion_)) != UpdateTexts::install) return;
    // Asked again, as work may have begun while the alert was open, and a requested check never
    // waited. Returning drops the staged copy.
    if (isAppBusy()) return answer(UpdateTexts::notNow(appName_, item));
    delegate_.willInstallUpdate(item);
    if (auto done = update->install(); !done)
        return abort(done.error(), UpdateTexts::notInstalled(appName_, item, done.error()));
    // Letting go of it here would delete the old version, which is still running.
    installed_ = std::move(update);
    mac::Application::quit();
}

void StandardUpdater::abort(const UpdateError& error, const mac::Alert& alert) {
    delegate_.didAbort(error);
    answer(alert);
}

void StandardUpdater::answer(const mac::Alert& alert) {
    if (isAskedFor_) mac::runAlert(alert);
}

void StandardUpdater::relaunchIfInstalled() {
    if (!installed_) return;
    // Must happen before the process is replaced, since no destructor runs after that.
    installed_.reset(); // the old version goes
    auto program = mac::Bundle(app_.path()).executablePath().value_or("");
    // Reached past becomeProgram() only if that failed.
    delegate_.didAbort(UpdateError::ofSystem(mac::errorCode(mac::becomeProgram(program))));
}

} // namespace norvale
