#pragma once

#include "PerformanceSnapshot.h"

#include <variant>

namespace norvale {

/// Why an app counts as heavy.
struct HeavyReason {
    enum class Kind : std::uint8_t {
        grownHelper, ///< a part of the app has run for long and uses much memory by itself
        memory,
        constantCPU,
    };
    Kind kind{};
    ProcessLoad helper = {}; ///< the grown one

    bool operator==(const HeavyReason&) const = default;
};

struct HeavyApp {
    AppLoad app;
    std::vector<HeavyReason> reasons; ///< at least one

    const std::string& id() const { return app.id; }
    bool operator==(const HeavyApp&) const = default;
};

// What is wrong with the Mac as a whole.
struct MemoryPressure {
    SystemMemory::Pressure level{};
    bool operator==(const MemoryPressure&) const = default;
};
struct LowDiskSpace {
    std::int64_t freeBytes = 0;
    bool operator==(const LowDiskSpace&) const = default;
};
struct LongUptime {
    std::int64_t days = 0;
    bool operator==(const LongUptime&) const = default;
};
struct KeepsAwake {
    std::vector<std::string> names; ///< of programs, each once
    bool operator==(const KeepsAwake&) const = default;
};
using PerformanceWarning = std::variant<MemoryPressure, LowDiskSpace, LongUptime, KeepsAwake>;

} // namespace norvale
