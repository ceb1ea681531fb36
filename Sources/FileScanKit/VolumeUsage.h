#pragma once

#include <cstdint>
#include <optional>
#include <string>

namespace norvale {

/// How full a volume is.
struct VolumeUsage {
    std::int64_t total = 0;
    std::int64_t available = 0;
    /// Also counts what the system would clear; never less than `available`.
    std::int64_t availableForImportantUsage = 0;
    std::optional<std::string> name;

    VolumeUsage() = default;
    VolumeUsage(std::int64_t total, std::int64_t available, std::int64_t availableForImportantUsage,
                std::optional<std::string> name);

    /// The volume that holds the item; nothing when its figures can't be had.
    static std::optional<VolumeUsage> of(const std::string& path);

    std::int64_t used() const;
    std::int64_t purgeable() const;

    bool operator==(const VolumeUsage&) const = default;
};

} // namespace norvale
