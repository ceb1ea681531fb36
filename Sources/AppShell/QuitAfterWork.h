#pragma once

#include <SectionKit/RunningWork.h>

#include <functional>
#include <memory>

namespace norvale {

/// Lets removals come to their end before the app quits, so that none is left half done or without its records.
class QuitAfterWork {
public:
    explicit QuitAfterWork(std::function<void()> quit) : quit_(std::move(quit)) {}

    /// Whether the app may quit at once. Otherwise what runs is stopped, and `quit` is called when it has ended.
    bool mayQuitNow();

private:
    std::function<void()> quit_;
    std::shared_ptr<void> waiting_;
};

} // namespace norvale
