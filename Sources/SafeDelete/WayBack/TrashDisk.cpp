/*
 * Finds the first disk under "/Volumes" that the files' places in the Trash name but that isn't
 * mounted.
 */
#include "TrashDisk.h"

#include "PathRules.h"

#include <Files/Mounts.h>
#include <Text/Localized.h>

#include <set>

namespace norvale {

std::optional<std::string> missingDisk(const std::vector<TrashedItem>& files) {
    constexpr std::string_view volumes = "/Volumes/";
    std::set<std::string, std::less<>> connected;
    for (const auto& file : files) {
        if (!file.trashed.starts_with(volumes)) continue; // the startup disk is always there
        auto name = std::string_view(file.trashed).substr(volumes.size());
        // "/Volumes/Backup/x" gives "Backup"; without a further slash the whole rest is the name.
        name = name.substr(0, name.find('/'));
        if (connected.contains(name)) continue;
        // A plain folder of that name may exist without the disk, so its existence alone wouldn't
        // do.
        if (!mac::isMountPoint(std::string(volumes) + std::string(name))) return std::string(name);
        connected.emplace(name);
    }
    return std::nullopt;
}

std::string missingDiskText(const std::string& name) { return mac::localized("The disk “%@” isn't connected.", name); }

} // namespace norvale
