#pragma once

#include <Tasks/ContinuousClock.h>
#include <mutex>

namespace norvale {

/// Lets one report through an interval, the first after one interval.
class ProgressGate {
public:
    explicit ProgressGate(mac::ContinuousClock::duration interval) :
        interval_(interval), nextAt_(mac::ContinuousClock::now() + interval) {}

    bool pass() {
        std::lock_guard lock(mutex_);
        auto now = mac::ContinuousClock::now();
        if (now < nextAt_) return false;
        nextAt_ = now + interval_;
        return true;
    }

private:
    const mac::ContinuousClock::duration interval_;
    std::mutex mutex_;
    mac::ContinuousClock::time_point nextAt_;
};

} // namespace norvale
