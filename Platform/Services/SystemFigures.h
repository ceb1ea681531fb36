#pragma once

#include <Data/Dates.h>

#include <chrono>
#include <cstdint>
#include <optional>

/// What the whole Mac has and does. The sample Mac has a memory of its own and says that it has been up for two weeks;
/// otherwise the machine's figures hold.
namespace mac {

struct MemoryFigures {
    std::int64_t total = 0;
    std::int64_t compressed = 0; ///< what compressed memory takes
    std::int64_t swapUsed = 0;
    /// How short of memory the system finds itself: 1 is normal, 2 a warning, 4 critical. Nothing where it can't tell.
    std::optional<int> pressure;
};

std::optional<MemoryFigures> memoryFigures();

/// In whole seconds.
std::optional<Date> bootDate();

/// Since it was started, without the time for which it slept.
std::chrono::duration<double> awakeTime();

} // namespace mac
