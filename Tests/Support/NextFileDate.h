#pragma once

#include <chrono>
#include <thread>

/// Linux before 6.13 dates files by ticks of up to 10 ms: one that is made anew within a tick looks the same.
inline void waitForNextFileDate() { std::this_thread::sleep_for(std::chrono::milliseconds(10)); }
