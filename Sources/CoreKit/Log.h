#pragma once

#include "LogLevel.h"

#include <string_view>

namespace norvale {

/// One area's way into the log. Every line goes to the system's log and to the program's log file. Never fails; any
/// thread.
struct LogChannel {
    std::string_view category;

    void log(LogLevel level, std::string_view message) const;
    void debug(std::string_view message) const { log(LogLevel::debug, message); }
    void info(std::string_view message) const { log(LogLevel::info, message); }
    void error(std::string_view message) const { log(LogLevel::error, message); }
};

/// Each module adds its own channels: `namespace Log { inline constexpr LogChannel access{"access"}; }`
namespace Log {

inline constexpr LogChannel app{"app"};
inline constexpr LogChannel ui{"ui"};

} // namespace Log

} // namespace norvale
