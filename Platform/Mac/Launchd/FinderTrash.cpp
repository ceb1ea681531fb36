/*
 * Moves items to a person's Trash and puts them back, with a property list on disk that remembers
 * where each came from. A move is tried with the person's rights first and repeated as user 0 only
 * if those are refused. A record holds both paths, the file ID and the birth time, and counts only
 * while the item now at the trashed path matches it. Records are added after a successful move and
 * sifted on every write.
 */
#include "FinderTrash.h"

#include <Files/AtomicWrite.h>
#include <Files/Attributes.h>
#include <Files/ErrorCodes.h>
#include <Files/OpenedFolder.h>
#include <Files/Path.h>
#include <Files/PropertyListFile.h>
#include <Files/Trash.h>

#include <algorithm>
#include <array>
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

// Paths are kept as data, byte for byte. The file ID with the birth time tells an item from a
// later one that got the same path.
PropertyList::Dictionary recordOf(const FileStatus& item, const std::string& trashed, const std::string& original) {
    return {{"trashed", PropertyList::Data{trashed}},
            {"original", PropertyList::Data{original}},
            {"id", item.fileID},
            {"created", item.birth.time_since_epoch().count()}};
}

/// Another item may have its name after the Trash was emptied.
bool isOf(const PropertyList& record, const std::expected<FileStatus, int>& item) {
    // Rebuilds the record from the item and the record's own two paths, so that just the ID and
    // the birth time decide.
    return item && PropertyList(recordOf(*item, pathIn(record, "trashed"), pathIn(record, "original"))) == record;
}

bool isCurrent(const PropertyList& record) { return isOf(record, fileStatus(pathIn(record, "trashed"))); }

std::optional<PropertyList> recordFor(const std::string& trashed) {
    // An outdated record with the same path may still be in the list, so the search goes on until
    // one matches the item.
    for (const auto& record : records())
        if (pathIn(record, "trashed") == trashed && isCurrent(record)) return record;
    return {};
}

/// Forgets what has left the Trash, but not that of a disk that isn't plugged in.
void write(PropertyList::Array items) {
    // The record of an item that putBack() has moved out goes here too: its folder exists, but
    // nothing at the trashed path matches any more.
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
    // Groups first and the user last, since setting groups takes user 0's rights. Only the
    // effective user and group IDs change, which leaves the way back open.
    const bool isPerson =
        ::initgroups(person->pw_name, person->pw_gid) == 0 && ::setegid(person->pw_gid) == 0 && ::seteuid(user) == 0;
    auto result = isPerson ? work() : std::invoke_result_t<Work>(std::unexpected(errorCode()));
    // User 0 comes back first, because the other two calls need those rights.
    if (::seteuid(0) != 0 || ::setegid(0) != 0 || ::setgroups(0, nullptr) != 0) std::abort(); // never again user 0
    return result;
}

/// With the person's rights, unless the item or its folder is the system's.
template <class Move>
std::invoke_result_t<Move> moved(uid_t user, Move move) {
    // `move` may run twice, so a refused first try must leave nothing half done.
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

/// Without these the Mac and the open apps don't run, so that nothing could put them back.
bool isProtected(const std::string& path, const FileStatus& status) {
    // What lies directly in these folders is protected: "/Applications" and "/private/var/db" are
    // refused, while "/Applications/Example.app" passes this test.
    constexpr std::array<std::string_view, 3> systemFolders{"/", "/private", "/private/var"};
    const std::string folder = parent(path);
    const bool isPersonsLibrary = parent(folder) == "/Users" && lastComponent(path) == "Library";
    return status.isMountPoint || (status.flags & FileFlags::restricted) != 0 || path.starts_with("/System/") ||
           std::ranges::count(systemFolders, folder) > 0 || isPersonsLibrary;
}

} // namespace

std::expected<void, int> moveToTrash(const std::string& path, uid_t user) {
    // Only the folder is resolved; the last component is taken as it stands. The recorded original
    // is thus a path under the folder's real name.
    const auto realFolder = realPath(parent(path));
    const auto folder = realFolder ? OpenedFolder::open(*realFolder) : std::unexpected(realFolder.error());
    if (!folder) return std::unexpected(folder.error());
    const auto name = lastComponent(path), original = joined(*realFolder, name);
    const auto item = folder->hold(name); // names can be exchanged at any time
    const auto status = item ? fileStatus(folder->descriptor(), name) : std::unexpected(item.error());
    if (!status) return std::unexpected(status.error());
    // Refused before trashOf() can make a Trash folder.
    if (isProtected(original, *status)) return std::unexpected(ErrorCode::notPermitted);

    const auto trashPath = trashOf(user, original);
    const auto trash = trashPath ? OpenedFolder::open(*trashPath) : std::unexpected(trashPath.error());
    if (!trash) return std::unexpected(trash.error());
    const auto move = [&]() -> std::expected<PropertyList, int> {
        const auto newName = moveUnderFreeName({*folder, name, original, &*item}, *trash);
        if (!newName) return std::unexpected(newName.error());
        // A copy is another item (see CopyingMove.h), but user 0 copies nothing.
        const auto trashed = ::geteuid() == 0 ? status : fileStatus(trash->descriptor(), *newName);
        // The item has moved by now, so a failure to read its new status falls back on the earlier
        // one instead of losing the record.
        return recordOf(trashed.value_or(*status), joined(*trashPath, *newName), original);
    };
    auto record = moved(user, move);
    if (!record) return std::unexpected(record.error());
    auto items = records();
    items.push_back(*std::move(record));
    write(std::move(items));
    return {};
}

std::optional<std::string> originalPlace(const std::string& trashed) {
    const auto record = recordFor(trashed);
    return record ? std::optional(pathIn(*record, "original")) : std::nullopt;
}

std::expected<void, int> putBack(const std::string& trashed, uid_t user) {
    const auto record = recordFor(trashed);
    if (!record) return std::unexpected(ErrorCode::noSuchFile);
    const auto original = pathIn(*record, "original");
    const auto trash = OpenedFolder::open(parent(trashed)), folder = OpenedFolder::open(parent(original));
    if (!trash || !folder) return std::unexpected(trash ? folder.error() : trash.error());
    const auto name = lastComponent(trashed), newName = lastComponent(original);
    const auto item = trash->hold(name);
    // recordFor() looked at the path; this looks at the item now held, as the name may have passed
    // to another in between.
    if (!item || !isOf(*record, plainFileStatus(*item))) return std::unexpected(ErrorCode::noSuchFile);
    const auto result = moved(user, [&] { return moveExclusively(*trash, name, *folder, newName, &*item); });
    // Writing the same records again drops this one, as the item has left the Trash.
    if (result) write(records());
    return result;
}

} // namespace mac::launchd
