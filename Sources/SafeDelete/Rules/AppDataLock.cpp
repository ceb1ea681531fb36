/*
 * Recognises by folder names alone, without asking the disk, files that belong to media libraries
 * or Android emulators, and words the notice for each kind; the names are walked from the top down
 * and the first rule that fits decides.
 */
#include "AppDataLock.h"

#include "PathRules.h"

#include <Text/Compare.h>
#include <Text/Localized.h>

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
        // Shifts the window of two names. In "/Users/ann/Music/Music/Media/x" both remembered
        // names are "Music" when "Media" comes up, so the music rule fits. The moves are fine
        // because the list is a temporary of this loop.
        grandparent = std::move(parent);
        parent = std::move(name);
    }
    return std::nullopt;
}

std::string note(AppDataLock lock) {
    switch (lock) {
    case AppDataLock::music:
        return mac::localized("Managed by Music. Remove it in the Music app, or the song shows as missing there.");
    case AppDataLock::tv:
        return mac::localized("Managed by the TV app. Remove it in the TV app, or it shows as missing there.");
    case AppDataLock::androidEmulator:
        return mac::localized("Part of an Android emulator. Delete the device in Android Studio's Device Manager.");
    // Leaves the switch for the last return, so that the function ends with a text on every path.
    case AppDataLock::androidSystemImage: break;
    }
    return mac::localized("Android emulator system image. Remove it in Android Studio's SDK Manager.");
}

} // namespace norvale
