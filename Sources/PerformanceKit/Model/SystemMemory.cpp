/*
 * Reads the system's memory figures and translates its pressure number; an unknown number leaves
 * just the pressure empty, and the sizes stay usable.
 */
#include "SystemMemory.h"

#include <Services/SystemFigures.h>

namespace norvale {

// Compares instead of casting: 4 gives critical, but 3 gives nothing rather than a Pressure
// without a name.
std::optional<SystemMemory::Pressure> SystemMemory::pressureOf(int level) {
    for (Pressure each : {Pressure::normal, Pressure::warning, Pressure::critical})
        if (static_cast<int>(each) == level) return each;
    return {};
}

std::optional<SystemMemory> SystemMemory::current() {
    const auto figures = mac::memoryFigures();
    if (!figures) return {};
    return SystemMemory{.totalBytes = figures->total,
                        .compressedBytes = figures->compressed,
                        .swapUsedBytes = figures->swapUsed,
                        .pressure = figures->pressure.and_then(pressureOf)};
}

} // namespace norvale
