#pragma once

#include <cstdint>
#include <expected>
#include <optional>
#include <string>
#include <vector>

/// Mounted volumes. Errors are macOS's numbers (see ErrorCodes.h).
namespace mac {

struct Volume {
    std::string path;                ///< where it is mounted: "/", "/Volumes/Backup"
    std::optional<std::string> name; ///< "Macintosh HD"
    std::optional<std::string> uuid; ///< as in "5C2F0A51-0C3B-4A8E-9E0C-7B6F1D2E3A40"; only `volumeOf` asks for it
    bool isLocal = true;
    bool isReadOnly = false;
    bool isBrowsable = true; ///< false for volumes that are hidden from the user
    bool isRoot = false;
};

struct VolumeCapacity {
    std::int64_t total = 0;
    std::int64_t available = 0;
    std::int64_t availableForImportantUsage = 0; ///< counts what the system would clear for it
};

/// The startup disk, then what is mounted in "/Volumes". Never waits for a disk that sleeps, or whose server is gone.
std::vector<Volume> mountedVolumes();

/// The volume that holds the item.
std::expected<Volume, int> volumeOf(const std::string& path);
std::expected<VolumeCapacity, int> volumeCapacity(const std::string& path);

/// Every folder on which something is mounted, "/" included, in the system's order. Nothing when the system doesn't
/// say.
std::optional<std::vector<std::string>> mountPoints();

/// Whether something is mounted exactly on this folder. Cheap: asks for this folder only.
bool isMountPoint(const std::string& path);

} // namespace mac
