/*
 * Decides from a path alone whether a file belongs to a media library or an Android emulator, and
 * gives the note that tells where to remove it instead. The disk isn't read.
 */
#include "AppDataLock.h"

#include "PathRules.h"

#include <Data/CaseNames.h>
#include <Text/Compare.h>
#include <Text/Localized.h>

namespace norvale {
namespace {

constexpr std::string_view notes[] = {
    "Managed by Music. Remove it in the Music app, or the song shows as missing there.",
    "Managed by the TV app. Remove it in the TV app, or it shows as missing there.",
    "Part of an Android emulator. Delete the device in Android Studio's Device Manager.",
    "Android emulator system image. Remove it in Android Studio's SDK Manager.",
};
// Catches a lock without a note, but not a wrong order: note() uses the enum value as index, so
// the notes must follow the enum's order.
static_assert(std::size(notes) == mac::allCases<AppDataLock>.size());

} // namespace

std::optional<AppDataLock> appDataLock(std::string_view path) {
    std::string grandparent, parent;
    for (auto& name : pathComponents(path)) {
        bool isMedia = name == "Media.localized" || name == "Media";
        // In "Movies/TV/Media", grandparent is "Movies" and parent "TV", which gives the TV lock.
        // A "Media" folder elsewhere doesn't count.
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

std::string note(AppDataLock lock) { return mac::localized(notes[static_cast<std::size_t>(lock)]); }

} // namespace norvale
