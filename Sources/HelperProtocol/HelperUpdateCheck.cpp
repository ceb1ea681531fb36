/*
 * Tells by code hashes whether the running helper matches the bundled one, and asks a helper to
 * exit, turning a reply, a broken connection or the time limit into an outcome.
 */
#include "HelperUpdateCheck.h"

#include "HelperXPC.h"

namespace norvale {

HelperUpdateCheck::Verdict HelperUpdateCheck::verdict(const std::optional<std::string>& runningCode,
                                                      const std::optional<std::string>& bundleCode) {
    // A missing or empty hash on either side, or "-" from the helper, gives unknown rather than
    // outdated.
    if (!runningCode || !bundleCode || runningCode == unknownCode || runningCode->empty() || bundleCode->empty())
        return Verdict::unknown;
    return *runningCode == *bundleCode ? Verdict::current : Verdict::outdated;
}

std::string HelperUpdateCheck::shortCode(const std::optional<std::string>& code) {
    return code && !code->empty() ? code->substr(0, 16) : std::string(unknownCode);
}

mac::Task<HelperExitOutcome> askToExit(mac::MessageConnection& connection, std::chrono::nanoseconds limit) {
    mac::Reply<HelperExitOutcome> outcome;
    // Holds its own copy of outcome, as do the lambdas below; the timer can fire after this
    // function has returned.
    auto disconnected = [outcome] { outcome.give(HelperExitOutcome::disconnected); };
    // Both handlers are set before the connection resumes, so that an early break isn't missed.
    connection.setInterruptionHandler(disconnected);
    connection.setInvalidationHandler(disconnected);
    connection.resume();
    connection.send(
        std::string(HelperXPC::exitForUpdate), {},
        [outcome](const mac::MessageValues& values) {
            // An empty reply, or one that doesn't start with YES, counts as a helper that is
            // going.
            bool isBusy = !values.empty() && values.front() == HelperXPC::yes;
            outcome.give(isBusy ? HelperExitOutcome::busy : HelperExitOutcome::disconnected);
        },
        [disconnected](const mac::MessageError&) { disconnected(); });
    // Nothing here cancels the timer, so it fires even after an answer has come.
    mac::MainQueue::postAfter(limit, [outcome] { outcome.give(HelperExitOutcome::timedOut); });
    co_return co_await outcome;
}

} // namespace norvale
