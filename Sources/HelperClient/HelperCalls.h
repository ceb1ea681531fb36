#pragma once

#include <HelperProtocol/HelperXPC.h>
#include <Messages/MessageConnection.h>
#include <Tasks/ContinuousClock.h>
#include <Tasks/Task.h>

#include <expected>
#include <functional>
#include <string>

namespace norvale {

/// Why a call to the helper came to nothing, as a sentence.
struct HelperCallError {
    std::string text;
    /// The helper is registered and allowed, but doesn't answer.
    bool isNotStarted = false;

    bool operator==(const HelperCallError&) const = default;
};

template <class T>
using HelperCallOutcome = std::expected<T, HelperCallError>;

/// Where the helper is reached, and what it must be.
struct HelperAddress {
    std::string service;
    std::string requirement;
};

/// One message to the helper, each on a connection of its own. Nothing is retried and nothing is thrown.
namespace HelperCalls {

/// Sends something on the connection of a call whose task was cancelled.
using CancelAction = std::function<void(mac::MessageConnection&)>;

/// Waits at most 10 seconds for the helper to start, and then as long as the helper works (but see OpenCalls).
/// Cancelling the task ends neither wait: it runs the action, and the helper still answers.
mac::Task<HelperCallOutcome<mac::MessageValues>> callHelper(HelperAddress helper, HelperXPC::Selector selector,
                                                            mac::MessageValues values = {}, CancelAction cancel = {});

/// For messages that carry work.
mac::Task<HelperCallOutcome<HelperDataReply>> callWithData(HelperAddress helper, HelperXPC::Selector selector,
                                                           std::string request, CancelAction cancel = {});

/// "uid=0 pid=123 version=…"
mac::Task<HelperCallOutcome<std::string>> callPing(HelperAddress helper);
/// The code hash of the helper that runs.
mac::Task<HelperCallOutcome<std::string>> callIdentity(HelperAddress helper);

/// "NSCocoaErrorDomain 4099: …"
std::string errorText(const mac::MessageError& error);

/// What the user reads about a helper that doesn't start.
const std::string& notStartedText();

/// "1.25 seconds", for log lines.
std::string elapsedText(mac::ContinuousClock::time_point start);

} // namespace HelperCalls

} // namespace norvale
