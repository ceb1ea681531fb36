/*
 * Adds up what the threads of a walk report and passes the totals on when the gate lets a report
 * through. The clock starts when the object is built.
 */
#pragma once

#include "ProgressGate.h"
#include "ScanIssue.h"

#include <atomic>
#include <cstdint>
#include <utility>

namespace norvale {

/// The running totals of a walk and their reports. Any thread.
class WalkProgress {
public:
    WalkProgress(Duration interval, ScanProgressHandler report) : gate_(interval), report_(std::move(report)) {}

    void add(std::int64_t files, std::int64_t directories, std::int64_t allocatedBytes) {
        auto filesNow = files_ += files;
        auto directoriesNow = directories_ += directories;
        auto bytesNow = allocatedBytes_ += allocatedBytes;
        // The handler runs on the thread that called add. Each counter is atomic by itself, so one
        // report can pair a file total with a directory total that already includes another
        // thread's later add.
        if (report_ && gate_.pass()) report_({filesNow, directoriesNow, bytesNow, elapsed()});
    }

    mac::ContinuousClock::time_point startedAt() const { return startedAt_; }
    Duration elapsed() const { return mac::ContinuousClock::now() - startedAt_; }

private:
    const mac::ContinuousClock::time_point startedAt_ = mac::ContinuousClock::now();
    std::atomic<std::int64_t> files_ = 0;
    std::atomic<std::int64_t> directories_ = 0;
    std::atomic<std::int64_t> allocatedBytes_ = 0;
    ProgressGate gate_;
    ScanProgressHandler report_;
};

} // namespace norvale
