#pragma once

#include <set>
#include <string>
#include <vector>

namespace norvale {

/// A place that can be scanned as a whole.
struct ScanLocation {
    enum class Kind { startupDisk, home, volume, folder };

    Kind kind = Kind::folder;
    std::string url;  ///< its path, which is also its identity
    std::string name; ///< as shown to the user

    const std::string& id() const { return url; }
    bool operator==(const ScanLocation&) const = default;
};

/// The places that the user can choose from.
struct ScanLocations {
    /// The startup disk if asked for, the home folder, then every volume that may hold the user's own files. Never
    /// waits for a disk, so those of Time Machine are among them.
    static std::vector<ScanLocation> all(const std::string& home, bool includesStartupDisk);
    /// The paths of Time Machine's. Asks each disk, which may sleep: for workers.
    static std::set<std::string> backupDisks();
    static ScanLocation startupDisk();

    ScanLocations() = delete;
};

} // namespace norvale
