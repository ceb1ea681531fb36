#pragma once

#include <chrono>

#include <Tasks/MainQueue.h>

/// Lets the main queue work for that long.
inline void runFor(std::chrono::milliseconds time) {
    bool isOver = false;
    mac::MainQueue::postAfter(time, [&] { isOver = true; });
    mac::MainQueue::runUntil([&] { return isOver; });
}
