/*
 * Holds the lists of what stays in a home folder and tests an item against them. Locations protect
 * just the folder itself, trees protect their contents as well, and both are joined to the home
 * folder before they are compared. Whatever isn't strictly inside the home folder is protected
 * without a look at the lists.
 */
#include "ProtectedPaths.h"

#include "SystemItemRoots.h"

#include <Files/Path.h>

#include <algorithm>

namespace norvale::ProtectedPaths {
namespace {

/// Every folder on the way to the Library folders in which apps leave their files: "Library/Audio",
/// "Library/Audio/Plug-Ins", "Library/Audio/Plug-Ins/HAL".
PathList libraryFolderPrefixes() {
    PathList prefixes;
    for (const auto& name : SystemItemRoots::libraryFolderNames()) {
        std::string prefix = "Library";
        for (const auto& component : pathComponents(name)) {
            prefix = mac::joined(prefix, component);
            // Names can share their first folders, so each prefix is added once. The folders on
            // the way are needed too, because removing one of them would take the listed folder
            // along.
            if (std::ranges::find(prefixes, prefix) == prefixes.end()) prefixes.push_back(prefix);
        }
    }
    return prefixes;
}

} // namespace

// Keep this complete upwards: the folders above an entry, here or in `protectedTrees`, must be
// listed as well. The test doesn't ask whether an item contains a protected folder, so without
// "Library/Logs" that folder could go together with "Library/Logs/DiagnosticReports".
const PathList& protectedLocations() {
    // Built at the first call and kept until the program ends, so the returned reference stays
    // valid.
    static const PathList locations = [] {
        PathList paths = {
            "", // the home folder itself
            "Library",
            "Library/Caches",
            "Library/Logs",
            "Library/Application Support",
            "Library/Containers",
            "Library/Group Containers",
            "Library/Preferences",
            "Library/Developer",
            "Library/Developer/Xcode",
            ".cache",
            ".config",
            ".Trash",
            "Library/Preferences/ByHost",
            "Library/LaunchAgents",
            "Library/HTTPStorages",
            "Library/WebKit",
            "Library/Cookies",
            "Library/Application Scripts",
            "Library/Saved Application State",
            "Library/Logs/DiagnosticReports",
            "Library/Application Support/CrashReporter",
            "Library/Application Support/com.apple.sharedfilelist",
            "Library/Application Support/com.apple.sharedfilelist/"
            "com.apple.LSSharedFileList.ApplicationRecentDocuments",
        };
        auto prefixes = libraryFolderPrefixes();
        paths.insert(paths.end(), prefixes.begin(), prefixes.end());
        return paths;
    }();
    return locations;
}

const PathList& protectedTrees() {
    static const PathList trees = {
        "Documents",
        "Desktop",
        "Downloads",
        "Pictures",
        "Movies",
        "Music",
        "Public",
        "Applications",
        "Library/Keychains",
        "Library/Mobile Documents",
        "Library/CloudStorage",
        "Library/Mail",
        "Library/Messages",
        "Library/Accounts",
        "Library/Application Support/MobileSync",
        "Library/Application Support/com.apple.TCC",
        ".ssh",
        ".gnupg",
    };
    return trees;
}

bool isProtected(const std::string& item, const std::string& home, const PathList& extraTrees) {
    auto path = standardizedPath(item), homePath = standardizedPath(home);
    // Refuses the home folder itself and everything outside it, so the tests below only see items
    // within.
    if (!isStrictlyInside(path, homePath)) return true;
    bool isLocation = std::ranges::any_of(protectedLocations(), [&](const std::string& location) {
        return isSamePath(path, mac::joined(homePath, location));
    });
    bool isInTree = std::ranges::any_of(
        protectedTrees(), [&](const std::string& tree) { return isSameOrInside(path, mac::joined(homePath, tree)); });
    // "Library/Caches" stays but "Library/Caches/x" may go, while "Documents/x" stays because
    // "Documents" is a tree. The extra trees are full paths, not relative to the home folder.
    return isLocation || isInTree || isInAnyTree(path, extraTrees);
}

} // namespace norvale::ProtectedPaths
