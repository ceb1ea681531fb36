#pragma once

#include <cstdint>
#include <optional>

namespace norvale {

/// The Mac's memory.
struct SystemMemory {
    /// How short of it the system finds itself, in the system's own numbers.
    enum class Pressure : std::uint8_t { normal = 1, warning = 2, critical = 4 };

    std::int64_t totalBytes = 0;
    std::int64_t compressedBytes = 0;
    std::int64_t swapUsedBytes = 0;
    std::optional<Pressure> pressure; ///< nothing when the system can't tell

    /// Nothing when the figures can't be read.
    static std::optional<SystemMemory> current();
    /// Nothing for a number that is no level.
    static std::optional<Pressure> pressureOf(int level);

    bool operator==(const SystemMemory&) const = default;
};

} // namespace norvale
