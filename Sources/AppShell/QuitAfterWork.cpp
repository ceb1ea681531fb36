/*
 * Holds a quit back while work is under way, asking what must finish to stop early.
 */
#include "QuitAfterWork.h"

#include <Tasks/Observed.h>

namespace norvale {

bool QuitAfterWork::mayQuitNow() {
    if (!RunningWork::isUnderWay()) return true;
    for (auto* each : RunningWork::all())
        if (each->mustFinish()) each->stopEarly();
    // Further requests to quit keep the one subscription, so they don't add another call of
    // `quit_`.
    if (!waiting_)
        waiting_ = mac::Observation::subscribe([this] {
            if (RunningWork::isUnderWay()) return;
            waiting_.reset();
            quit_();
        });
    return false;
}

} // namespace norvale
