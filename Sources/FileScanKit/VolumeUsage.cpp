/*
 * Reads the capacity and name of the volume that holds a path and derives used and purgeable space
 * from them.
 */
#include "VolumeUsage.h"

#include <Files/Mounts.h>
#include <algorithm>
#include <utility>

namespace norvale {

// Raising the third figure to at least `available` keeps purgeable() from going negative: 120
// available and 100 reported gives 120 and thus 0 purgeable.
VolumeUsage::VolumeUsage(std::int64_t total_, std::int64_t available_, std::int64_t availableForImportantUsage_,
                         std::optional<std::string> name_) :
    total(total_),
    available(available_),
    availableForImportantUsage(std::max(available_, availableForImportantUsage_)),
    name(std::move(name_)) {}

std::optional<VolumeUsage> VolumeUsage::of(const std::string& path) {
    auto capacity = mac::volumeCapacity(path);
    auto volume = mac::volumeOf(path);
    if (!capacity || !volume) return {};
    return VolumeUsage(capacity->total, capacity->available, capacity->availableForImportantUsage, volume->name);
}

// Zero if more is available than the total.
std::int64_t VolumeUsage::used() const { return std::max<std::int64_t>(0, total - available); }

std::int64_t VolumeUsage::purgeable() const { return availableForImportantUsage - available; }

} // namespace norvale
