/*
 * Caps the list of problems but not their number, so that workers can fill tallies of their own
 * and have them joined.
 */
#pragma once

#include "ScanIssue.h"

#include <algorithm>
#include <cstdint>
#include <utility>
#include <vector>

namespace norvale {

/// Counts every problem and keeps the first ones.
struct IssueTally {
    std::size_t mostKept = 0;
    std::vector<ScanIssue> kept;
    std::int64_t count = 0;

    // A negative limit becomes 0; cast directly it would turn into a huge one.
    explicit IssueTally(int mostKept) : mostKept(static_cast<std::size_t>(std::max(0, mostKept))) {}

    void add(std::string path, int code) {
        ++count;
        if (kept.size() < mostKept) kept.push_back({std::move(path), code});
    }

    void append(IssueTally other) {
        // Added as a number, since the other tally may have counted more than it kept.
        count += other.count;
        for (auto& issue : other.kept)
            if (kept.size() < mostKept) kept.push_back(std::move(issue));
    }
};

} // namespace norvale
