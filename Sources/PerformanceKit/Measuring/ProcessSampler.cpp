/*
 * Reads the counters of processes and tells current processor use from two readings. sample is to
 * be called before and after a wait; currentCPU then compares them.
 */
#include "ProcessSampler.h"

#include <Services/ProcessFigures.h>
#include <Tasks/ContinuousClock.h>

#include <algorithm>

namespace norvale::ProcessSampler {

using Seconds = std::chrono::duration<double>;

Sample sample(const std::vector<pid_t>& pids) {
    Sample sample;
    for (pid_t pid : pids)
        if (auto usage = mac::ProcessList::usage(pid))
            sample[pid] = {.memoryBytes = usage->memoryBytes,
                           .cpuSeconds = usage->processorTime.count(),
                           .start = Seconds(usage->startTime).count(),
                           .time = Seconds(mac::ContinuousClock::now().time_since_epoch()).count()};
    return sample;
}

double currentCPU(const Sample& before, pid_t pid, const Counters& after) {
    const auto found = before.find(pid);
    // A different start time means that the number was given again. The last test rules out a
    // division by zero.
    if (found == before.end() || found->second.start != after.start || after.time <= found->second.time) return 0;
    // From 3.0 to 4.5 processor seconds within 3 seconds gives 0.5, half a core.
    return std::max(after.cpuSeconds - found->second.cpuSeconds, 0.0) / (after.time - found->second.time);
}

} // namespace norvale::ProcessSampler
