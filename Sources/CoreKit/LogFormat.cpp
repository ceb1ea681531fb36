/*
 * Turns durations and byte counts into text for log messages.
 */
#include "LogFormat.h"

#include <Text/Bytes.h>

#include <fmt/format.h>

namespace norvale::LogFormat {

std::string duration(std::chrono::nanoseconds duration) {
    // Seconds as a double keep the fraction: 1,500,000,000 ns give 1.5, shown as "1.50s".
    return fmt::format("{:.2f}s", std::chrono::duration<double>(duration).count());
}

std::string bytes(std::int64_t count) { return mac::byteCount(count); }

} // namespace norvale::LogFormat
