#pragma once

#include <string_view>

namespace norvale {

enum class LogLevel { debug, info, error };

/// The level as a log line shows it.
constexpr std::string_view word(LogLevel level) {
    switch (level) {
    case LogLevel::debug: return "DEBUG";
    case LogLevel::info: return "INFO";
    case LogLevel::error: break;
    }
    return "ERROR";
}

} // namespace norvale
