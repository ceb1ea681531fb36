#pragma once

#include <array>
#include <string_view>

namespace norvale {

enum class LogLevel { debug, info, error };

inline constexpr std::array<std::string_view, 3> logLevelWords{"DEBUG", "INFO", "ERROR"};

/// The level as a log line shows it.
constexpr std::string_view word(LogLevel level) { return logLevelWords[static_cast<std::size_t>(level)]; }

} // namespace norvale
