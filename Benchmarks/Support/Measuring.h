#pragma once

#include <cstdint>
#include <functional>
#include <vector>

namespace norvale {

double seconds(const std::function<void()>& work);

/// The figure in the middle: half of the others are smaller. There must be one.
double median(std::vector<double> figures);

/// Runs the works in turns, so that other work on the machine slows all of them, and answers the median time of each.
std::vector<double> medianTimes(const std::vector<std::function<void()>>& works, int rounds = 5);

/// The memory that the program holds now, in bytes. What was freed and not yet given back counts as well.
std::int64_t memoryInUse();

/// How much more memory the work takes at its peak than was in use before.
std::int64_t peakMemory(const std::function<void()>& work);

/// Ends the program unless the work did what it should: else its time would mean nothing.
void require(bool isTrue, const char* what);

} // namespace norvale
