#include "AppDataLock.h"

#include "PathRules.h"

#include <Text/Compare.h>

namespace norvale {

std::optional<AppDataLock> appDataLock(std::string_view path) {
    std::string grandparent, parent;
    for (auto& name : pathComponents(path)) {
        bool isMedia = name == "Media.localized" || name == "Media";
        if (isMedia && (grandparent == "Music" || grandparent == "Movies")) {
            if (parent == "Music") return AppDataLock::music;
            if (parent == "TV") return AppDataLock::tv;
        }
        if (name == "iTunes Media" && parent == "iTunes") return AppDataLock::music;
        if (mac::lowercased(name).ends_with(".avd")) return AppDataLock::androidEmulator;
        if (name == "system-images") return AppDataLock::androidSystemImage;
        grandparent = std::move(parent);
        parent = std::move(name);
    }
    return std::nullopt;
}

} // namespace norvale
