/*
 * Sends single messages to the helper and returns the answer or the error as a value. callHelper
 * does the work: it opens a connection, pings until the helper has started, sends the message and
 * waits for its answer. The other calls go through it and unpack the reply. Answers, errors, the
 * time limit and the quitting app all fill a shared Reply, in which the first result counts.
 */
#include "HelperCalls.h"

#include "OpenCalls.h"

#include <HelperProtocol/Log.h>
#include <Text/Localized.h>

#include <fmt/format.h>

namespace norvale {
namespace {

using namespace std::chrono_literals;
using Clock = mac::ContinuousClock;

constexpr auto startLimit = 10s;

HelperCallError callError(const mac::MessageError& error) { return {HelperCalls::errorText(error)}; }

/// Waits for the answer to a ping: the first message makes the system start the helper.
mac::Task<std::optional<HelperCallError>> waitForStart(mac::MessageConnection& connection) {
    // The copies in the three closures share one result. The timer isn't stopped by an answer;
    // when it fires later, its give changes nothing.
    mac::Reply<std::optional<HelperCallError>> started;
    connection.send(
        std::string(HelperXPC::ping), {}, [started](const mac::MessageValues&) { started.give(std::nullopt); },
        [started](const mac::MessageError& error) { started.give(callError(error)); });
    // Only the time limit sets isNotStarted. An error of the connection leaves it false, and
    // HelperController relies on the difference.
    mac::MainQueue::postAfter(startLimit,
                              [started] { started.give(HelperCallError{HelperCalls::notStartedText(), true}); });
    co_return co_await started;
}

} // namespace

mac::Task<HelperCallOutcome<mac::MessageValues>> HelperCalls::callHelper(HelperAddress helper,
                                                                         HelperXPC::Selector selector,
                                                                         mac::MessageValues values,
                                                                         CancelAction cancel) {
    auto start = Clock::now();
    mac::MessageConnection connection(mac::ServiceAddress::system(helper.service), helper.requirement);
    connection.resume();
    // A failure here returns before the real message is sent, so the helper has begun no work.
    if (auto error = co_await waitForStart(connection)) {
        Log::helper.error(fmt::format("Helper start check failed after {}: {}", elapsedText(start),
                                      error->isNotStarted ? "not started" : error->text));
        co_return std::unexpected(std::move(*error));
    }

    mac::Reply<HelperCallOutcome<mac::MessageValues>> outcome;
    // Declared after the connection and so destroyed before it, which keeps the references valid
    // for as long as the handler exists.
    mac::CancelHandler relay([&] {
        if (cancel) cancel(connection);
    });
    // Capturing by reference works because the coroutine waits here, with its locals alive, until
    // the sending is done.
    co_await mac::onWorker([&] { // a large request takes its time
        connection.send(
            std::string(selector), std::move(values),
            [outcome](mac::MessageValues reply) { outcome.give(std::move(reply)); },
            [outcome](const mac::MessageError& error) { outcome.give(std::unexpected(callError(error))); });
    });
    // give returns true only when no answer came before, so the log names only calls that were
    // really given up.
    const auto call = OpenCalls::shared().add([outcome] {
        if (outcome.give(std::unexpected(HelperCallError{"no answer before the app quit"})))
            Log::helper.error("Helper call given up: the app quits, and the helper ends its work by itself");
    });
    co_return co_await outcome;
}

mac::Task<HelperCallOutcome<HelperDataReply>> HelperCalls::callWithData(HelperAddress helper,
                                                                        HelperXPC::Selector selector,
                                                                        std::string request, CancelAction cancel) {
    // The request travels as the first value of the message.
    mac::MessageValues values{std::move(request)};
    auto reply = co_await callHelper(std::move(helper), selector, std::move(values), std::move(cancel));
    if (!reply) co_return std::unexpected(reply.error());
    co_return HelperDataReply::of(std::move(*reply));
}

mac::Task<HelperCallOutcome<std::string>> HelperCalls::callPing(HelperAddress helper) {
    // The helper is pinged twice: once by the start check, and once for the reply that is read
    // here.
    auto reply = co_await callHelper(std::move(helper), HelperXPC::ping);
    if (!reply) co_return std::unexpected(reply.error());
    // Fills a short reply with empty values, so the three indexes exist: a reply of just "0" reads
    // "uid=0 pid=?".
    reply->resize(3);
    co_return fmt::format("uid={} pid={} {}", (*reply)[0].value_or("?"), (*reply)[1].value_or("?"),
                          (*reply)[2].value_or(""));
}

mac::Task<HelperCallOutcome<std::string>> HelperCalls::callIdentity(HelperAddress helper) {
    auto reply = co_await callHelper(std::move(helper), HelperXPC::identity);
    if (!reply) co_return std::unexpected(reply.error());
    // A reply without a value counts as success with an empty text, so callers must expect one.
    co_return reply->empty() ? "" : reply->front().value_or("");
}

std::string HelperCalls::errorText(const mac::MessageError& error) {
    return fmt::format("{} {}: {}", error.domain, error.code, error.description);
}

const std::string& HelperCalls::notStartedText() {
    // Made at the first call and kept, so the reference stays valid.
    static const std::string text =
        mac::localized("Norvale's helper didn't start; turn Norvale off and on under Allow in the Background in System "
                       "Settings > General > Login Items & Extensions, then try again");
    return text;
}

std::string HelperCalls::elapsedText(Clock::time_point start) {
    return fmt::format("{} seconds", std::chrono::duration<double>(Clock::now() - start).count());
}

} // namespace norvale
