#pragma once

#include <cstddef>
#include <cstdint>
#include <string>
#include <sys/types.h>

namespace norvale {

// Memory is what would be free without the process. Times are in seconds. A current processor figure is what is used in
// a second: 1 is one core.

/// What one process uses.
struct ProcessLoad {
    pid_t pid = 0;
    pid_t parent = 0; ///< 0 when nobody knows
    std::string path;
    std::int64_t memoryBytes = 0;
    double cpuSeconds = 0; ///< since it was started
    double currentCPU = 0;
    double awakeSeconds = 0; ///< how long it has run, without the time for which the Mac slept

    /// The file's name.
    std::string name() const;

    bool operator==(const ProcessLoad&) const = default;
};

/// What some processes use together.
struct Load {
    std::int64_t memoryBytes = 0;
    double cpuSeconds = 0;
    double currentCPU = 0;
    std::size_t processCount = 0;

    void add(const ProcessLoad& process);

    bool operator==(const Load&) const = default;
};

} // namespace norvale
