#include "FinderTrash.h"

#include <Files/AtomicWrite.h>
#include <Files/Attributes.h>
#include <Files/ErrorCodes.h>
#include <Files/OpenedFolder.h>
#include <Files/Path.h>
#include <Files/PropertyListFile.h>
#include <Files/Trash.h>

#include <algorithm>
#include <grp.h>
#include <pwd.h>
#include <unistd.h>

namespace mac::launchd {
namespace {

constexpr auto recordsFile = "/private/var/db/com.apple.xpc.launchd/trashed.plist";

PropertyList::Array records() {
    const auto list = readPropertyList(recordsFile);
    const auto* items = list.find("items");
    return items && items->array() ? *items->array() : PropertyList::Array();
}

std::string pathIn(const PropertyList& record, const char* key) {
    const auto* path = record.find(key);
    return path && path->data() ? path->data()->bytes : "";
}

/// Of the item as it is now: another may have its name after the Trash was emptied.
PropertyList::Dictionary recordOf(const std::string& trashed, const std::string& original) {
    const auto status = fileStatus(trashed).value_or(FileStatus());
    return {{"trashed", PropertyList::Data{trashed}},
            {"original", PropertyList::Data{original}},
            {"id", status.fileID},
            {"created", status.birth.time_since_epoch().count()}};
}

bool isCurrent(const PropertyList& record) {
    const auto trashed = pathIn(record, "trashed");
    return fileStatus(trashed) && PropertyList(recordOf(trashed, pathIn(record, "original"))) == record;
}

/// Forgets what has left the Trash, but not that of a disk that isn't plugged in.
void write(PropertyList::Array items) {
    std::erase_if(items, [](const PropertyList& record) {
        return folderExists(parent(pathIn(record, "trashed"))) && !isCurrent(record);
    });
    const PropertyList list(PropertyList::Dictionary{{"items", std::move(items)}});
    (void)replaceFile(recordsFile, list.binary()); // the item is in the Trash either way
}

/// With the person's rights, which for "/Applications" come from a group.
template <class Work>
std::invoke_result_t<Work> as(uid_t user, Work work) {
    const passwd* person = ::getpwuid(user);
    if (!person) return std::unexpected(ErrorCode::notPermitted);
    const bool isPerson =
        ::initgroups(person->pw_name, person->pw_gid) == 0 && ::setegid(person->pw_gid) == 0 && ::seteuid(user) == 0;
    auto result = isPerson ? work() : std::invoke_result_t<Work>(std::unexpected(errorCode()));
    if (::seteuid(0) != 0 || ::setegid(0) != 0 || ::setgroups(0, nullptr) != 0) std::abort(); // never again user 0
    return result;
}

/// With the person's rights, unless the item or its folder is the system's.
template <class Move>
std::invoke_result_t<Move> moved(uid_t user, Move move) {
    auto result = as(user, move);
    const bool isSystems =
        !result && (result.error() == ErrorCode::notPermitted || result.error() == ErrorCode::accessDenied);
    return isSystems ? move() : result;
}

/// The person's own, which is made if it is missing.
std::expected<std::string, int> trashOf(uid_t user, const std::string& path) {
    const passwd* person = ::getpwuid(user);
    if (!person) return std::unexpected(ErrorCode::notPermitted);
    return as(user, [&] { return trashFor(path, person->pw_dir); });
}

bool isProtected(const std::string& path, const FileStatus& status) {
    return status.isMountPoint || (status.flags & FileFlags::restricted) != 0 || path.starts_with("/System/");
}

} // namespace

std::expected<void, int> moveToTrash(const std::string& path, uid_t user) {
    const auto realFolder = realPath(parent(path));
    const auto folder = realFolder ? OpenedFolder::open(*realFolder) : std::unexpected(realFolder.error());
    if (!folder) return std::unexpected(folder.error());
    const auto name = lastComponent(path), original = joined(*realFolder, name);
    const auto status = fileStatus(folder->descriptor(), name);
    if (!status) return std::unexpected(status.error());
    if (isProtected(original, *status)) return std::unexpected(ErrorCode::notPermitted);

    const auto trashPath = trashOf(user, original);
    const auto trash = trashPath ? OpenedFolder::open(*trashPath) : std::unexpected(trashPath.error());
    if (!trash) return std::unexpected(trash.error());
    const auto newName = moved(user, [&] { return moveUnderFreeName({*folder, name, original}, *trash); });
    if (!newName) return std::unexpected(newName.error());
    auto items = records();
    items.emplace_back(recordOf(joined(*trashPath, *newName), original));
    write(std::move(items));
    return {};
}

std::optional<std::string> originalPlace(const std::string& trashed) {
    for (const auto& record : records())
        if (pathIn(record, "trashed") == trashed && isCurrent(record)) return pathIn(record, "original");
    return {};
}

std::expected<void, int> putBack(const std::string& trashed, uid_t user) {
    const auto original = originalPlace(trashed);
    if (!original) return std::unexpected(ErrorCode::noSuchFile);
    const auto trash = OpenedFolder::open(parent(trashed)), folder = OpenedFolder::open(parent(*original));
    if (!trash || !folder) return std::unexpected(trash ? folder.error() : trash.error());
    const auto name = lastComponent(trashed), newName = lastComponent(*original);
    const auto result = moved(user, [&] { return moveExclusively(*trash, name, *folder, newName); });
    if (result) write(records());
    return result;
}

} // namespace mac::launchd
