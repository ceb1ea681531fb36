#pragma once

#include <Messages/MessageConnection.h>
#include <Tasks/Task.h>

#include <chrono>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

namespace norvale {

/// Whether the helper that runs is the one inside the app, told by their code hashes.
namespace HelperUpdateCheck {

enum class Verdict : std::uint8_t { current, outdated, unknown };

/// Sent by a helper that can't tell its own hash.
inline constexpr std::string_view unknownCode = "-";

Verdict verdict(const std::optional<std::string>& runningCode, const std::optional<std::string>& bundleCode);

/// For log lines: the first 16 characters, or "-".
std::string shortCode(const std::optional<std::string>& code);

} // namespace HelperUpdateCheck

/// What came of asking the helper to exit.
enum class HelperExitOutcome : std::uint8_t {
    disconnected, ///< it has gone
    busy,         ///< it refused, as it has work or wasn't replaced
    timedOut,
};

/// Resumes the connection, which the caller invalidates afterwards.
mac::Task<HelperExitOutcome> askToExit(mac::MessageConnection& connection, std::chrono::nanoseconds limit);

} // namespace norvale
