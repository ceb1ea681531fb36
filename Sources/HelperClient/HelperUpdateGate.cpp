/*
 * Compares the code hash of the running helper with that of the helper in the app's bundle, and
 * asks an outdated one to exit. checkOnce runs the check, shares one that is under way among its
 * callers, and remembers when it is done. Most doubts end in using the helper that runs; an error
 * is returned just when the helper doesn't start. After an exit, the identity is asked for again
 * to log whether the replacement worked.
 */
#include "HelperUpdateGate.h"

#include <Data/PropertyList.h>
#include <Files/AtomicWrite.h>
#include <HelperProtocol/HelperIdentity.h>
#include <HelperProtocol/HelperUpdateCheck.h>
#include <HelperProtocol/Log.h>
#include <Services/Bundle.h>

#include <fmt/format.h>

namespace norvale {
namespace {

using namespace std::chrono_literals;
using HelperUpdateCheck::shortCode;
using HelperUpdateCheck::Verdict;

constexpr auto exitLimit = 5s;

/// Of the helper inside the app.
std::optional<std::string> bundleCode(const std::string& service) {
    // The launchd property list in the bundle names the program by a path relative to the bundle,
    // so the two are joined before hashing. A list that can't be read or parsed, or that lacks the
    // entry, gives nothing.
    const std::string& bundle = mac::Bundle::main().path();
    auto bytes = mac::readFile(bundle + "/Contents/Library/LaunchDaemons/" + HelperIdentity::plistName(service));
    auto list = bytes ? mac::PropertyList::parse(*bytes) : std::unexpected("");
    auto program = list ? list->text("BundleProgram") : std::nullopt;
    if (!program) return std::nullopt;
    return HelperIdentity::codeHash(bundle + "/" + *program);
}

mac::Task<HelperExitOutcome> askOldHelperToExit(HelperAddress helper) {
    auto start = mac::ContinuousClock::now();
    mac::MessageConnection connection(mac::ServiceAddress::system(helper.service), helper.requirement);
    auto outcome = co_await askToExit(connection, exitLimit);
    Log::helper.info(fmt::format("Helper check: exit request outcome={} in {}", mac::caseName(outcome),
                                 HelperCalls::elapsedText(start)));
    co_return outcome;
}

mac::Task<std::optional<HelperCallError>> check(HelperAddress helper) {
    // Reading and hashing files happens on a worker, so the main thread isn't held up. The lambda
    // may refer to the parameter because the coroutine waits for it here.
    auto wanted = co_await mac::onWorker([&] { return bundleCode(helper.service); });
    if (!wanted) {
        Log::helper.error("Helper check: skipped, helper in the app bundle unreadable");
        co_return std::nullopt;
    }
    auto running = co_await HelperCalls::callIdentity(helper);
    if (!running) {
        // A helper that doesn't start would fail the real call as well, so this error stops the
        // caller. Other errors leave the running helper in use.
        if (running.error().isNotStarted) co_return running.error();
        Log::helper.info(
            fmt::format("Helper check: identity unavailable ({}), using the running helper", running.error().text));
        co_return std::nullopt;
    }
    auto verdict = HelperUpdateCheck::verdict(*running, wanted);
    if (verdict != Verdict::outdated) {
        Log::helper.info(fmt::format("Helper check: {} code={}", mac::caseName(verdict), shortCode(*running)));
        co_return std::nullopt;
    }

    Log::helper.info(fmt::format("Helper check: outdated running={} bundle={}, asking it to exit", shortCode(*running),
                                 shortCode(wanted)));
    // Without a disconnection there is no sign that the old process has gone, so a second identity
    // call could reach it again. The check ends and work goes on with it.
    if (co_await askOldHelperToExit(helper) != HelperExitOutcome::disconnected) co_return std::nullopt;

    auto next = co_await HelperCalls::callIdentity(helper);
    if (!next) {
        Log::helper.error(fmt::format("Helper check: no identity after exit ({})", next.error().text));
        co_return next.error().isNotStarted ? std::optional(next.error()) : std::nullopt;
    }
    if (HelperUpdateCheck::verdict(*next, wanted) == Verdict::current)
        Log::helper.info(fmt::format("Helper check: replaced, code={}", shortCode(*next)));
    else
        Log::helper.error(fmt::format("Helper check: still differs after restart running={} bundle={} (another copy of "
                                      "Norvale registered the helper?)",
                                      shortCode(*next), shortCode(wanted)));
    co_return std::nullopt;
}

} // namespace

HelperUpdateGate& HelperUpdateGate::shared() {
    static HelperUpdateGate gate;
    return gate;
}

mac::Task<std::optional<HelperCallError>> HelperUpdateGate::checkOnce(HelperAddress helper) {
    if (isDone_) co_return std::nullopt;
    if (running_) {
        // Copied first, because the caller that started the check resets running_ when it ends,
        // perhaps while this one still waits.
        auto joined = *running_;
        co_return co_await joined;
    }
    auto started = mac::start(check(std::move(helper)));
    // Stored before the wait, so that callers who come meanwhile join this check and don't start a
    // second one.
    running_ = started;
    auto error = co_await started;
    running_.reset();
    // After a failed start, isDone_ stays false and running_ is empty, so the next call checks
    // anew. With no error, also after a skipped check, later calls return at once.
    isDone_ = !error;
    co_return error;
}

} // namespace norvale
