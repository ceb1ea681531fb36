#include "ScanLocations.h"

#include <Files/Attributes.h>
#include <Files/Mounts.h>
#include <Files/Path.h>

namespace norvale {
namespace {

/// A volume whose files are the user's own to clean up: not a network volume, a disk image that can't be changed or a
/// part of the system.
bool isWorthScanning(const mac::Volume& volume) {
    return volume.isLocal && !volume.isReadOnly && volume.isBrowsable && !volume.isRoot && volume.path != "/" &&
           !volume.path.starts_with("/System/Volumes/");
}

} // namespace

ScanLocation ScanLocations::startupDisk() {
    auto volume = mac::volumeOf("/");
    auto name = volume ? volume->name : std::nullopt;
    return {ScanLocation::Kind::startupDisk, "/", name.value_or("Macintosh HD")};
}

std::vector<ScanLocation> ScanLocations::all(const std::string& home, bool includesStartupDisk) {
    std::vector<ScanLocation> locations;
    if (includesStartupDisk) locations.push_back(startupDisk());
    locations.push_back({ScanLocation::Kind::home, home, mac::lastComponent(home)});
    for (const auto& volume : mac::mountedVolumes()) {
        if (!isWorthScanning(volume)) continue;
        auto name = volume.name.value_or(mac::lastComponent(volume.path));
        locations.push_back({ScanLocation::Kind::volume, volume.path, name});
    }
    return locations;
}

std::set<std::string> ScanLocations::backupDisks() {
    std::set<std::string> disks;
    for (const auto& volume : mac::mountedVolumes())
        if (isWorthScanning(volume) && mac::fileExists(mac::joined(volume.path, "Backups.backupdb")))
            disks.insert(volume.path);
    return disks;
}

} // namespace norvale
