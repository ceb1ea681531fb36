#pragma once

#include <Data/Dates.h>

#include <chrono>
#include <cstdint>
#include <string>

namespace norvale {

namespace LogTimestamp {

/// "2025-03-09 07:05:01.042"
inline std::string string(mac::Date date) { return mac::logTimestamp(date); }

} // namespace LogTimestamp

/// How messages in the log show figures.
namespace LogFormat {

/// "1.50s"
std::string duration(std::chrono::nanoseconds duration);
/// "1.1 MB"
std::string bytes(std::int64_t count);

} // namespace LogFormat

} // namespace norvale
