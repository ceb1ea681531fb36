#pragma once

#include <chrono>
#include <cstdint>
#include <optional>
#include <sys/types.h>

/// What running processes use. Asked of other users' processes, too, but in a sandbox only of the program itself.
namespace mac::ProcessList {

struct Usage {
    std::int64_t memoryBytes = 0; ///< what would be free without the process, compressed and swapped memory included
    std::chrono::duration<double> processorTime{};
    std::chrono::milliseconds startTime{}; ///< see ProcessList::startTime
};

/// Nothing for a process that has gone or is hidden.
std::optional<Usage> usage(pid_t pid);

} // namespace mac::ProcessList
