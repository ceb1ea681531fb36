/*
 * Decides whether something stands against removing an item, and which reason the user is shown.
 * The path is standardized and matched to a root, the home folder or a volume; then the names
 * below that root are checked from the top down, and the item itself last, so the first obstacle
 * found is the one reported. Some checks go by name alone, others read the flags on disk. Removal
 * also needs a look at the real folder, because the lock judges the path as written and a link on
 * the way could lead elsewhere.
 */
#include "SpaceLensLock.h"

#include "AppDataLock.h"
#include "UserFileRules.h"

#include <Files/Attributes.h>
#include <Files/PackageTypes.h>
#include <Files/Path.h>
#include <Text/Compare.h>
#include <Text/Localized.h>

#include <algorithm>

namespace norvale {
namespace {

using enum SpaceLensLock;

constexpr std::string_view standardFolderNames[] = {"Desktop",  "Documents", "Downloads",    "Movies", "Music",
                                                    "Pictures", "Public",    "Applications", "Library"};
constexpr std::string_view libraryPackageExtensions[] = {"photoslibrary", "musiclibrary",        "tvlibrary",
                                                         "imovielibrary", "fcpbundle",           "photobooth",
                                                         "aplibrary",     "migratedphotolibrary"};
constexpr std::string_view backupBundleExtensions[] = {"backupbundle", "sparsebundle"};

template <std::size_t size>
bool isOneOf(const std::string_view (&names)[size], std::string_view name) {
    return std::ranges::count(names, name) > 0;
}

// Lowercased because the lists above are in lowercase: "Old.PhotosLibrary" has to match
// "photoslibrary".
std::string typeOf(const std::string& name) { return mac::lowercased(mac::extension(name)); }

// An item whose status can't be read counts as not having the flag.
bool hasFlag(const std::string& path, std::uint32_t flag) {
    auto status = mac::fileStatus(path);
    return status && (status->flags & flag) != 0;
}

// Picks the reason for a path without a request root, so it has an answer for whatever comes in.
// "/Volumes/Backup" has two components and is a diskRoot; "/Volumes" alone and "/usr/bin" are
// outsideUserArea.
SpaceLensLock lockOutsideUserAreas(const std::string& path, const std::string& home) {
    if (isSamePath(path, home)) return standardFolder;
    if (isSameOrInside(path, mac::joined(home, "Library"))) return library;
    auto components = pathComponents(path);
    return components.size() == 2 && components.front() == "Volumes" ? diskRoot : outsideUserArea;
}

/// For the name of the item and of every folder above it.
std::optional<SpaceLensLock> lockByName(const std::string& name) {
    // The dot is tested first, so ".old.sparsebundle" is reported as hidden and not as a backup.
    if (name.starts_with('.')) return hidden;
    if (name == "Backups.backupdb" || isOneOf(backupBundleExtensions, typeOf(name))) return timeMachine;
    return std::nullopt;
}

// For folders between the root and the item, not for the item itself: a package locks what is
// inside it, while the package as a whole is judged by lockOfItem.
std::optional<SpaceLensLock> lockOfFolderAbove(const std::string& folder) {
    if (isOneOf(libraryPackageExtensions, typeOf(folder)) || mac::isPackage(folder)) return insidePackage;
    if (hasFlag(folder, mac::FileFlags::hidden)) return hidden;
    return std::nullopt;
}

// The checks by type come before the status is read, so they also hold for a path where nothing
// exists yet. The order decides which reason wins: an item that is both dataless and hidden is
// reported as cloud. The database check is for files, so it doesn't lock a folder named
// "notes.db".
std::optional<SpaceLensLock> lockOfItem(const std::string& path) {
    auto type = typeOf(path);
    if (type == "app") return application;
    if (isOneOf(libraryPackageExtensions, type) || appDataLock(path)) return appLibrary;

    auto status = mac::fileStatus(path);
    if (!status) return std::nullopt; // a free place, to which an item may be put back whatever its name
    if (!status->isFile() && !status->isFolder()) return notRegular;
    if ((status->flags & mac::FileFlags::dataless) != 0) return cloud;
    if ((status->flags & mac::FileFlags::hidden) != 0) return hidden;
    if (status->isFile() && UserFileRules::isDatabaseFile(mac::lastComponent(path))) return database;
    return std::nullopt;
}

} // namespace

std::string message(SpaceLensLock lock) {
    // There is no default, so that a compiler can warn when a new case has no text. The text for
    // privacyProtected stands after the switch, which gives the function a return value on every
    // path.
    switch (lock) {
    case outsideUserArea: return mac::localized("Part of macOS or apps. Disk Anatomy only removes your own files.");
    case library:
        return mac::localized("App data and settings. Manage them in the app they belong to. For caches, logs and "
                              "leftovers, use Cleanup or Uninstaller.");
    case standardFolder: return mac::localized("A standard folder of your Mac. You can remove what is inside it.");
    case diskRoot: return mac::localized("The whole disk can't be removed.");
    case hidden: return mac::localized("Hidden item. It may hold settings or keys.");
    case application: return mac::localized("An app. Use Uninstaller to remove it with its files.");
    case appLibrary: return mac::localized("Managed by another app. Remove it in that app.");
    case insidePackage: return mac::localized("Part of a package; the package is one item.");
    case database: return mac::localized("A database file. Removing it can damage its app's data.");
    case timeMachine: return mac::localized("Time Machine backup.");
    case cloud: return mac::localized("Stored in the cloud. Removing it would delete it from all your devices.");
    case notRegular: return mac::localized("Not a file or folder (link or device).");
    case privacyProtected: break;
    }
    return mac::localized("Not scanned because macOS protects it. With Full Disk Access Norvale can measure it.");
}

std::optional<SpaceLensLock> SpaceLensLocks::lock(const std::string& item, const std::string& home) {
    auto path = standardizedPath(item), homePath = standardizedPath(home);
    auto root = SpaceLensRoots::requestRoot(path, homePath);
    if (!root) return lockOutsideUserAreas(path, homePath);
    // Removing a folder that holds the home folder would take the home folder with it. With home
    // at "/Volumes/Data/Users/ann", the item "/Volumes/Data/Users" has the root "/Volumes/Data"
    // and would otherwise get past the root check.
    if (isSameOrInside(homePath, path)) return standardFolder; // home may lie on another disk

    auto names = componentsBelow(*root, path);
    // Applies directly below the home folder: "/Users/ann/Music" is locked, but
    // "/Users/ann/Work/Music" and "/Volumes/Data/Music" are not locked here.
    if (names.size() == 1 && isSamePath(*root, homePath) && isOneOf(standardFolderNames, names.front()))
        return standardFolder;

    // `current` is the folder that holds `name`. For "/Users/ann/A/B.photoslibrary/C" the root
    // "/Users/ann" is skipped, then "A" passes, and at the name "C" the folder "B.photoslibrary"
    // gives insidePackage. Without the test against the root, a flag on the home folder or volume
    // would lock everything in it.
    auto current = *root;
    for (const auto& name : names) {
        if (current != *root)
            if (auto lock = lockOfFolderAbove(current)) return lock;
        if (auto lock = lockByName(name)) return lock;
        current = mac::joined(current, name);
    }
    return lockOfItem(path);
}

bool SpaceLensLocks::allowsRemoval(const std::string& item, const std::string& home) {
    if (lock(item, home) || !SpaceLensRoots::requestRoot(item, home)) return false;
    // Resolves the folder and not the item, so that an item which is a link is judged by where it
    // lies, not by its target. If the folder can't be resolved, removal is refused.
    auto folder = mac::realPath(mac::parent(standardizedPath(item)));
    return folder && UserFileRoots::isUserArea(*folder, home);
}

bool SpaceLensLocks::isProtected(const std::string& item, const std::string& home, const PathList& extraTrees) {
    return lock(item, home) || isInAnyTree(standardizedPath(item), extraTrees);
}

// Library has to be ruled out first, as areaOf would return the home folder for it and for
// everything inside it.
std::optional<std::string> SpaceLensRoots::requestRoot(const std::string& item, const std::string& home) {
    if (isSameOrInside(standardizedPath(item), mac::joined(standardizedPath(home), "Library"))) return std::nullopt;
    return UserFileRoots::areaOf(item, home);
}

} // namespace norvale
