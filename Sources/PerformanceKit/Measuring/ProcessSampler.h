#pragma once

#include "Load.h"

#include <unordered_map>
#include <vector>

/// Looks at processes twice, so that what they use now can be told from what they have used.
namespace norvale::ProcessSampler {

/// One look at one process. Times are in seconds since the machine's start.
struct Counters {
    std::int64_t memoryBytes = 0;
    double cpuSeconds = 0;
    double start = 0; ///< when the process was started
    double time = 0;  ///< when it was looked at

    bool operator==(const Counters&) const = default;
};

using Sample = std::unordered_map<pid_t, Counters>;

/// Processes that have gone are left out.
Sample sample(const std::vector<pid_t>& pids);

/// What a process uses in a second. 0 for one that wasn't there before, also when another had its number.
double currentCPU(const Sample& before, pid_t pid, const Counters& after);

} // namespace norvale::ProcessSampler
