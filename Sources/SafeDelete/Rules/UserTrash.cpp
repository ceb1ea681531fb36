/*
 * Finds a user's Trash folder, moves items into it and decides what may be removed from it. `of`
 * and `holding` look for the folder by path and check its owner; moving opens it and checks the
 * owner again, because the folder at that path may have changed in between. Both forms of moveIn
 * end in a move between opened folders.
 */
#include "UserTrash.h"

#include <Files/Attributes.h>
#include <Files/ErrorCodes.h>
#include <Files/Path.h>
#include <Files/Trash.h>

#include <array>
#include <pwd.h>

namespace norvale {
namespace {

std::optional<std::string> homeOf(std::uint32_t uid) {
    std::array<char, 16384> buffer;
    passwd entry{}, *found = nullptr;
    // An unknown user is not an error for getpwuid_r: it returns 0 and leaves `found` null, so
    // both must be tested.
    if (::getpwuid_r(uid, &entry, buffer.data(), buffer.size(), &found) != 0 || !found) return std::nullopt;
    if (!found->pw_dir || found->pw_dir[0] != '/') return std::nullopt;
    // `pw_dir` points into the local buffer, so it is copied into the returned string before the
    // buffer goes away.
    return found->pw_dir;
}

bool isFolderOf(const std::string& path, std::uint32_t uid) {
    auto status = mac::fileStatus(path);
    return status && status->isFolder() && status->owner == uid;
}

/// "/Volumes/Backup/.Trashes/501"
bool isVolumeTrash(const std::string& folder, std::uint32_t uid) {
    auto names = pathComponents(folder);
    return names.size() == 4 && names[0] == "Volumes" && names[2] == ".Trashes" && names[3] == std::to_string(uid);
}

// Resolves the links above the folder but keeps its last name as written. Resolving the whole path
// would follow a link in the folder's place, and `open` could no longer notice it.
std::expected<mac::OpenedFolder, int> openWithoutLastLink(const std::string& path) {
    auto folder = mac::realPath(mac::parent(path));
    if (!folder) return std::unexpected(folder.error());
    return mac::OpenedFolder::open(mac::joined(*folder, mac::lastComponent(path)));
}

} // namespace

std::optional<UserTrash> UserTrash::of(std::uint32_t uid) {
    if (uid == 0) return std::nullopt;
    auto home = homeOf(uid);
    if (!home) return std::nullopt;
    auto directory = standardizedPath(mac::joined(*home, ".Trash"));
    if (!isFolderOf(directory, uid)) return std::nullopt;
    return UserTrash{directory, uid};
}

std::optional<UserTrash> UserTrash::holding(const std::string& item, const std::string& home, std::uint32_t uid) {
    auto folder = mac::parent(standardizedPath(item));
    // The path must fit one of two shapes, and the owner is checked after that. A volume's Trash
    // has to carry the number of this user: "/Volumes/Backup/.Trashes/502" doesn't count for 501.
    bool isTrash = isSamePath(folder, mac::joined(standardizedPath(home), ".Trash")) || isVolumeTrash(folder, uid);
    if (!isTrash || !isFolderOf(folder, uid)) return std::nullopt;
    return UserTrash{folder, uid};
}

bool UserTrash::holds(const std::string& item) const {
    auto trash = mac::realPath(standardizedPath(directory));
    // The folder of the item is resolved, not the item, so a link in the Trash counts as lying
    // there wherever it points.
    auto folder = mac::realPath(mac::parent(standardizedPath(item)));
    return trash && folder && *trash == *folder;
}

std::expected<mac::OpenedFolder, int> UserTrash::open() const {
    auto folder = openWithoutLastLink(standardizedPath(directory));
    if (!folder) return folder;
    auto status = folder->status();
    if (!status) return std::unexpected(status.error());
    // The owner is read from the opened folder and not from its path, so swapping the folder after
    // it was opened can't change the answer. Without an `owner` this check is left out.
    if (owner && status->owner != *owner) return std::unexpected(mac::ErrorCode::notPermitted);
    return folder;
}

std::expected<std::string, int> UserTrash::moveIn(const std::string& item) const {
    auto path = standardizedPath(item);
    auto folder = mac::realPath(mac::parent(path));
    if (!folder) return std::unexpected(folder.error());
    // The folder is opened by its real path while the item's name stays unresolved, so a link is
    // handed on as itself and not as its target.
    auto opened = mac::OpenedFolder::open(*folder);
    if (!opened) return std::unexpected(opened.error());
    return moveIn(mac::OpenedItem{*opened, mac::lastComponent(path), path});
}

std::expected<std::string, int> UserTrash::moveIn(const mac::OpenedItem& item) const {
    auto trash = open();
    if (!trash) return std::unexpected(trash.error());
    auto name = mac::moveUnderFreeName(item, *trash);
    if (!name) return name;
    // Built from `directory` and not from the resolved path, so the result stays below the folder
    // as the record names it.
    return mac::joined(standardizedPath(directory), *name);
}

std::vector<std::string> UserTrash::candidateNames(const std::string& item) {
    return mac::namesInTrash(mac::lastComponent(item));
}

bool UserTrashRoots::isPlainName(std::string_view name) {
    // A string_view can hold a zero byte, at which a system call would end the name and so mean
    // another entry.
    return !name.empty() && name != "." && name != ".." && name.find('/') == name.npos && name.find('\0') == name.npos;
}

bool UserTrashRoots::isProtected(const std::string& item, const std::string& directory, const PathList& extraTrees) {
    auto path = standardizedPath(item), trash = standardizedPath(directory);
    // The name is taken from the item as given, so one that ends in ".." is refused whatever
    // standardizing makes of it.
    return isSamePath(path, trash) || !isSamePath(mac::parent(path), trash) || !isPlainName(mac::lastComponent(item)) ||
           isInAnyTree(path, extraTrees);
}

} // namespace norvale
