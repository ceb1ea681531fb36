/*
 * Asks apps to quit, waits for their end and opens them again. An OpenApp may be out of date, so a
 * quit or a wait starts by looking up the running application anew and checking that it is still
 * the same bundle.
 */
#include "AppQuitter.h"

#include "Log.h"

#include <Files/Path.h>
#include <Services/QuitRequest.h>
#include <Services/Workspace.h>

#include <fmt/format.h>

namespace norvale::AppQuitter {
namespace {

// Standardized first, so that two spellings of one path count as the same bundle.
bool isBundle(const std::string& left, const std::string& right) {
    return mac::standardized(left) == mac::standardized(right);
}

// Takes an application already looked up, so that quitAndWait asks and awaits the same one.
bool requestQuit(const OpenApp& app, const std::optional<mac::RunningApplication>& running) {
    if (!running) {
        Log::performance.error(fmt::format("Quit skipped: {} is no longer the same app", app.displayName()));
        return false;
    }
    bool isSent = mac::requestQuit(*running);
    Log::performance.info(fmt::format("Quit requested: {} pid={} sent={}", app.displayName(), app.pid, isSent));
    return isSent;
}

} // namespace

std::optional<mac::RunningApplication> runningApplication(const OpenApp& app) {
    auto running = mac::runningApplication(app.pid);
    // A process number can be given again after its process has ended. By number alone, the
    // request could reach a different app.
    if (running && !isBundle(running->bundlePath, app.bundlePath)) running.reset();
    return running;
}

bool requestQuit(const OpenApp& app) { return requestQuit(app, runningApplication(app)); }

mac::Task<Outcome> quitAndWait(OpenApp app, bool sendsQuit) {
    auto running = runningApplication(app);
    if (sendsQuit && !requestQuit(app, running)) co_return Outcome::notSent;
    // Reached with nothing running only when no request was to be sent: the app is already gone,
    // which counts as quit.
    if (!running) co_return Outcome::quit;
    bool hasEnded = co_await mac::waitForEnd(*running);
    Log::performance.info((hasEnded ? "Quit done: " : "Quit wait cancelled: ") + app.displayName());
    co_return hasEnded ? Outcome::quit : Outcome::cancelled;
}

mac::Task<bool> reopen(OpenApp app) {
    auto opened = mac::Workspace::shared().openApplication(app.bundlePath);
    if (opened)
        Log::performance.info("Opened: " + app.displayName());
    else
        Log::performance.error(fmt::format("Open failed: {} {}", app.displayName(), opened.error()));
    co_return opened.has_value();
}

std::vector<OpenApp> runningApps(std::string_view bundleIdentifier) {
    std::vector<OpenApp> apps;
    for (const auto& running : mac::runningApplications())
        if (running.bundleIdentifier == bundleIdentifier) apps.push_back({running.pid, running.bundlePath});
    return apps;
}

} // namespace norvale::AppQuitter
