#include "QuitAfterWork.h"

#include <Tasks/Observed.h>

#include <algorithm>

namespace norvale {

bool mustWait(const std::vector<RunningWork*>& work) { return std::ranges::any_of(work, &RunningWork::mustFinish); }

bool QuitAfterWork::mayQuitNow() {
    if (!mustWait(work_)) return true;
    for (auto* each : work_)
        if (each->mustFinish()) each->stopEarly();
    if (!waiting_)
        waiting_ = mac::Observation::subscribe([this] {
            if (mustWait(work_)) return;
            waiting_.reset();
            quit_();
        });
    return false;
}

} // namespace norvale
