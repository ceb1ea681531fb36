#pragma once

#include "HelperCalls.h"

#include <optional>

namespace norvale {

/// Makes sure, once a launch, that the helper that runs is the one inside the app: an older one is asked to exit, and
/// the system then starts the new one. Every call awaits this first. Main thread.
class HelperUpdateGate {
public:
    static HelperUpdateGate& shared();

    /// Callers that come during the check wait for it too. An error, only that of a helper that doesn't start, means
    /// that the call can't go on; the next call then checks again.
    mac::Task<std::optional<HelperCallError>> checkOnce(HelperAddress helper);

private:
    using Check = mac::TaskHandle<std::optional<HelperCallError>>;

    bool isDone_ = false;
    std::optional<Check> running_;
};

} // namespace norvale
