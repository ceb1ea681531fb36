/*
 * Appends lines to the system's log file, which is opened at the first call and stays open for as
 * long as the program runs.
 */
#include "UnifiedLog.h"

#include <Data/Dates.h>

#include <fcntl.h>
#include <fmt/format.h>
#include <unistd.h>

namespace mac {

void writeToSystemLog(std::string_view subsystem, std::string_view category, SystemLogType type,
                      std::string_view message) {
    static const int file = open("/private/var/log/system.log", O_WRONLY | O_APPEND | O_CLOEXEC | O_NOFOLLOW);
    if (file < 0 || type == SystemLogType::debug) return;
    // The line is built whole and handed over in one write, so that lines of several threads don't
    // mix.
    auto line = fmt::format("{} {} {} [{}:{}] {}\n", logTimestamp(now()), getpid(),
                            type == SystemLogType::error ? "Error" : "Info", subsystem, category, message);
    [[maybe_unused]] auto written = write(file, line.data(), line.size()); // nobody is left to tell
}

} // namespace mac
