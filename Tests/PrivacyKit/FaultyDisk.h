#pragma once

#include <string>

/// What SQLite writes in this process goes wrong on purpose, from a certain step on. A step is a write, a change of a
/// file's size, or a removal. For a process that ends soon: it can't be taken back.
namespace FaultyDisk {

struct Faults {
    int fullFrom = 0;         ///< from this step on, no file gets larger
    int endsAt = 0;           ///< the process ends in the middle of this step
    std::string damaged = {}; ///< the next write to this file after `damagedFrom` arrives as zeros
    int damagedFrom = 0;
};

void begin(Faults faults);
/// Whether the step came that anything was to go wrong at.
bool hasBegun();

} // namespace FaultyDisk
