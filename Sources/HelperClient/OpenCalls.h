#pragma once

#include <chrono>
#include <functional>
#include <list>
#include <memory>
#include <optional>

namespace norvale {

/// The calls that wait for an answer of the helper. It may work as long as it needs, and it ends and records its work
/// without the app; so an app that is to quit doesn't wait for it for ever. Main thread.
class OpenCalls {
public:
    static OpenCalls& shared();

    /// `giveUp` is called when the app can't wait any longer, unless the returned value has gone by then.
    [[nodiscard]] std::shared_ptr<void> add(std::function<void()> giveUp);
    /// From now on each call, also those still to come, waits no longer than this.
    void limitWaits(std::chrono::nanoseconds limit);

private:
    using GiveUp = std::function<void()>;
    void limitWait(const std::weak_ptr<GiveUp>& call) const;

    std::list<std::weak_ptr<GiveUp>> calls_;
    std::optional<std::chrono::nanoseconds> limit_;
};

} // namespace norvale
