/*
 * Supplies the clock, the median, the memory figures and the check that the benchmarks share.
 * medianTimes collects figures from seconds and reduces them with median; peakMemory and
 * memoryInUse both read what Linux reports about the process. Nothing is kept between calls.
 */
#include "Measuring.h"

#include <algorithm>
#include <chrono>
#include <cstdio>
#include <cstdlib>
#include <fstream>
#include <malloc.h>
#include <string>

namespace norvale {
namespace {

/// One of the figures in /proc/self/status, in bytes.
std::int64_t memory(const std::string& figure) {
    // A line looks like "VmRSS:   1234 kB": atoll starts after the colon, skips the blanks and
    // stops at the unit, and 1234 becomes 1,263,616 bytes. An absent figure gives 0.
    std::ifstream status("/proc/self/status");
    for (std::string line; std::getline(status, line);)
        if (line.starts_with(figure + ":")) return std::atoll(line.c_str() + figure.size() + 1) * 1024;
    return 0;
}

} // namespace

double seconds(const std::function<void()>& work) {
    auto start = std::chrono::steady_clock::now();
    work();
    return std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
}

// Takes a copy because nth_element reorders it. Of an even number it answers the upper middle: the
// third smallest of four.
double median(std::vector<double> figures) {
    const auto middle = figures.begin() + std::ssize(figures) / 2;
    std::ranges::nth_element(figures, middle);
    return *middle;
}

std::vector<double> medianTimes(const std::vector<std::function<void()>>& works, int rounds) {
    std::vector<std::vector<double>> times(works.size());
    // One round runs every work once, in the given order, so a work may use what the one before it
    // left. There must be at least one round, as median needs a figure.
    for (int round = 0; round < rounds; ++round)
        for (std::size_t i = 0; i < works.size(); ++i)
            times[i].push_back(seconds(works[i]));
    std::vector<double> medians;
    std::ranges::transform(times, std::back_inserter(medians), median);
    return medians;
}

std::int64_t memoryInUse() { return memory("VmRSS"); }

std::int64_t peakMemory(const std::function<void()>& work) {
    ::malloc_trim(0);                              // what earlier scans left would hide what this one takes
    // The temporary stream closes at the end of this statement, so the kernel has the 5 before the
    // work begins.
    std::ofstream("/proc/self/clear_refs") << "5"; // the peak counts from now on
    auto before = memoryInUse();
    work();
    return memory("VmHWM") - before;
}

void require(bool isTrue, const char* what) {
    if (isTrue) return;
    std::fprintf(stderr, "%s failed\n", what);
    // Ends the process without unwinding: destructors of the callers' local objects don't run.
    std::exit(1);
}

} // namespace norvale
