#include "HelperActivity.h"

#include <algorithm>

namespace norvale {

bool HelperActivity::begin() {
    std::lock_guard lock(mutex_);
    if (isClosing_) return false;
    ++running_;
    return true;
}

void HelperActivity::end() {
    std::lock_guard lock(mutex_);
    running_ = std::max(0, running_ - 1);
    changed_.notify_all();
}

int HelperActivity::runningCount() const {
    std::lock_guard lock(mutex_);
    return running_;
}

bool HelperActivity::closeIfIdle() {
    std::lock_guard lock(mutex_);
    if (running_ != 0) return false;
    isClosing_ = true;
    return true;
}

void HelperActivity::close() {
    std::lock_guard lock(mutex_);
    isClosing_ = true;
}

void HelperActivity::beginReply() {
    std::lock_guard lock(mutex_);
    ++replies_;
}

void HelperActivity::endReply() {
    std::lock_guard lock(mutex_);
    --replies_;
    changed_.notify_all();
}

bool HelperActivity::waitUntilIdle(std::chrono::nanoseconds limit) {
    std::unique_lock lock(mutex_);
    return changed_.wait_for(lock, limit, [&] { return running_ == 0 && replies_ == 0; });
}

} // namespace norvale
