/*
 * Decides which of the user's files may be removed, and to which places one may be put back.
 * isProtected judges an item against the roots of a search, by its path, the folders on the way
 * and its state on disk. canRemove asks the same question with the item's own folder as the root,
 * and adds checks of the real folder and of packages above it. The functions of UserFileRoots work
 * out the area that confines a removal.
 */
#include "UserFileRules.h"

#include "AppDataLock.h"

#include <Files/Attributes.h>
#include <Files/Mounts.h>
#include <Files/PackageTypes.h>
#include <Files/Path.h>
#include <Text/Compare.h>

#include <algorithm>

namespace norvale {
namespace {

bool isInLibrary(std::string_view path, const std::string& home) {
    return isSameOrInside(path, mac::joined(home, "Library"));
}

/// "Volumes" and a name at least.
bool isBelowVolumes(std::string_view path) {
    auto components = pathComponents(path);
    return components.size() >= 2 && components.front() == "Volumes";
}

// Judges the path as written, without resolving links; isUserArea does the same for a real path
// and asks for the volume too.
bool isUserAreaByName(const std::string& root, const std::string& home) {
    return (isSameOrInside(root, home) && !isInLibrary(root, home)) || isBelowVolumes(root);
}

bool isHidden(const std::string& path) {
    auto status = mac::fileStatus(path);
    return status && (status->flags & mac::FileFlags::hidden) != 0;
}

/// Whether a folder on the way from the root to the item keeps everything inside it, or a name is hidden.
bool isInProtectedFolder(const std::string& path, const std::string& root) {
    auto names = componentsBelow(root, path);
    auto folder = root;
    for (std::size_t index = 0; index < names.size(); ++index) {
        const auto& name = names[index];
        if (name.starts_with('.')) return true;
        // The last name is the item itself. It is checked for a dot above, but the checks below
        // are for folders that hold it. For "Work/node_modules/a.js", "Work" passes and
        // "node_modules" ends the search with true.
        if (index + 1 == names.size()) break;
        folder = mac::joined(folder, name);
        if (std::ranges::count(UserFileRules::skippedFolderNames(), name) > 0) return true;
        if (mac::isPackage(name) || isHidden(folder)) return true;
    }
    return false;
}

/// Whether the item is there and is anything but an ordinary file whose content is on the disk.
bool isSpecial(const std::string& path) {
    auto status = mac::fileStatus(path);
    if (!status) return false; // reported as not found
    return !status->isFile() || (status->flags & (mac::FileFlags::hidden | mac::FileFlags::dataless)) != 0;
}

} // namespace

const PathList& UserFileRules::skippedFolderNames() {
    static const PathList names = {"node_modules", "Backups.backupdb"};
    return names;
}

bool UserFileRules::isDatabaseFile(std::string_view name) {
    constexpr std::string_view suffixes[] = {"-wal", "-shm", "-journal"};
    constexpr std::string_view extensions[] = {"db", "sqlite", "sqlite3", "sqlitedb", "db3"};
    auto lowercased = mac::lowercased(name);
    // The suffixes are compared with the whole name, because in "notes.sqlite-wal" the ending is
    // not an extension from the list.
    return std::ranges::any_of(suffixes, [&](std::string_view suffix) { return lowercased.ends_with(suffix); }) ||
           std::ranges::count(extensions, mac::extension(lowercased)) > 0;
}

bool UserFileRules::isProtected(const std::string& item, const PathList& roots, const std::string& home,
                                const PathList& extraTrees) {
    auto path = standardizedPath(item), homePath = standardizedPath(home);
    // Strictly inside, so a root itself stays protected. If roots are nested, the first match in
    // the list decides which folders on the way are checked.
    auto found = std::ranges::find_if(
        roots, [&](const std::string& root) { return isStrictlyInside(path, standardizedPath(root)); });
    if (found == roots.end()) return true;
    auto root = standardizedPath(*found);
    // The root must itself be a user area: with "/" as the root everything is protected, which is
    // why removalRoot narrows such a search to the home folder.
    return !isUserAreaByName(root, homePath) || isInLibrary(path, homePath) || isInProtectedFolder(path, root) ||
           isDatabaseFile(mac::lastComponent(path)) || appDataLock(path) || isSpecial(path) ||
           isInAnyTree(path, extraTrees);
}

bool UserFileRules::canRemove(const std::string& item, const std::string& home) {
    auto area = UserFileRoots::areaOf(item, home);
    // Taking the parent as the root leaves hidden folders above the item out of the check: for
    // "/Users/ann/.work/a.txt" just "a.txt" is examined. Packages above are therefore looked for
    // separately, from the area down to this folder.
    auto root = mac::parent(standardizedPath(item));
    auto folder = mac::realPath(root);
    return area && folder && UserFileRoots::isUserArea(*folder, home) && !isProtected(item, {root}, home, {}) &&
           std::ranges::none_of(componentsBelow(*area, root), mac::isPackage);
}

bool UserFileRoots::isUserArea(const std::string& realFolder, const std::string& home) {
    auto realHome = mac::realPath(standardizedPath(home));
    // The home folder is tested before the volumes, so that the Library of a home folder on
    // another disk is refused and doesn't pass as a folder of that disk.
    if (realHome && isSameOrInside(realFolder, *realHome)) return !isInLibrary(realFolder, *realHome);
    if (!isBelowVolumes(realFolder)) return false;
    auto volume = mac::volumeOf(realFolder);
    // A plain folder in "/Volumes" lies on the startup disk.
    return volume && volume->path != "/" && !volume->path.starts_with("/System/Volumes");
}

std::optional<std::string> UserFileRoots::areaOf(const std::string& item, const std::string& home) {
    auto path = standardizedPath(item), homePath = standardizedPath(home);
    // Home goes first, so that items in a home folder on another disk are confined to it and not
    // to the whole volume. Otherwise "/Volumes/Data/a.txt" has three components and gives
    // "/Volumes/Data", while "/Volumes/Data" itself has two and gives nothing.
    if (isStrictlyInside(path, homePath)) return homePath;
    auto components = pathComponents(path);
    if (components.size() < 3 || components.front() != "Volumes") return std::nullopt;
    return "/Volumes/" + components[1];
}

std::string UserFileRoots::removalRoot(const std::string& searched, const std::string& home) {
    // With home at "/Users/ann", a search of "/Users" gives "/Users/ann", while searches of
    // "/Users/ann" and "/Users/ann/Work" keep their own folder.
    return isStrictlyInside(standardizedPath(home), standardizedPath(searched)) ? home : searched;
}

} // namespace norvale
