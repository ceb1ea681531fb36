#pragma once

#include <CommonUI/RunningWork.h>

#include <functional>
#include <memory>
#include <vector>

namespace norvale {

/// Whether something runs that must not be cut off.
bool mustWait(const std::vector<RunningWork*>& work);

/// Lets removals come to their end before the app quits, so that none is left half done or without its records.
class QuitAfterWork {
public:
    QuitAfterWork(const std::vector<RunningWork*>& work, std::function<void()> quit) :
        work_(work), quit_(std::move(quit)) {}

    /// Whether the app may quit at once. Otherwise what runs is stopped, and `quit` is called when it has ended.
    bool mayQuitNow();

private:
    const std::vector<RunningWork*>& work_;
    std::function<void()> quit_;
    std::shared_ptr<void> waiting_;
};

} // namespace norvale
