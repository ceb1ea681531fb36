/*
 * Makes and resolves data that finds a folder again, and counts the accesses that are held to
 * folders. A bookmark is a binary property list with the folder's real path, file ID and time of
 * creation. Resolving tries the path, then the folder's neighbours, and last takes whatever folder
 * now has the path. The accesses share one table, guarded by a mutex: making one counts up,
 * destroying it counts down, and a move hands the entry on without a change.
 */
#include "FolderBookmark.h"

#include "SandboxAccess.h"

#include <Data/PropertyList.h>
#include <Files/Attributes.h>
#include <Files/Covers.h>
#include <Files/ErrorCodes.h>
#include <Files/Listing.h>
#include <Files/Path.h>

#include <map>
#include <mutex>
#include <utility>

namespace mac {

namespace {

std::mutex mutex;
// How many accesses last for each path. A path goes from the map with its last access.
std::map<std::string, int> accesses;

/// Which folder it is. The number alone may pass to another one after a folder was removed.
struct FolderIdentity {
    std::uint64_t id = 0;
    std::optional<std::int64_t> created; ///< in nanoseconds; older bookmarks have none

    // The time only counts when both sides have it: ID 7 without a time is the same as ID 7 with
    // one, but ID 7 created at 100 isn't ID 7 created at 200.
    bool isSame(const std::optional<FolderIdentity>& other) const {
        return other && id == other->id && (!created || !other->created || created == other->created);
    }
};

std::optional<FolderIdentity> folderIdentity(const std::string& path) {
    auto status = fileStatus(uncovered(path));
    if (!status || !status->isFolder()) return {};
    return FolderIdentity{status->fileID, status->birth.time_since_epoch().count()};
}

std::optional<std::string> renamedFolder(const std::string& path, const FolderIdentity& identity) {
    // Looks only among the neighbours: "/a/Old" is found again as "/a/New", but not as "/b/Old".
    const std::string folder = parent(path);
    for (const std::string& name : namesInFolder(uncovered(folder)).value_or(std::vector<std::string>()))
        if (auto item = joined(folder, name); identity.isSame(folderIdentity(item))) return item;
    return {};
}

} // namespace

std::expected<std::string, std::string> makeBookmark(const std::string& path) {
    auto resolved = realPath(path);
    if (!resolved) return std::unexpected(errorText(resolved.error()));
    auto identity = folderIdentity(*resolved);
    if (!identity) return std::unexpected("“" + lastComponent(path) + "” is not a folder.");
    // The path is stored as data, not as text, since file names on Linux may hold bytes that are
    // no valid UTF-8.
    return PropertyList(PropertyList::Dictionary{{"path", PropertyList::Data{*resolved}},
                                                 {"id", identity->id},
                                                 {"created", *identity->created}})
        .binary();
}

std::expected<ResolvedBookmark, std::string> resolveBookmark(std::string_view bookmark) {
    auto values = PropertyList::parse(bookmark);
    auto path = values ? values->find("path") : nullptr;
    auto id = values ? values->find("id") : nullptr;
    if (!path || !path->data() || !id || !id->unsignedInteger())
        return std::unexpected("The data is not in the correct format.");

    auto created = values->find("created");
    FolderIdentity identity{*id->unsignedInteger(), created ? created->integer() : std::nullopt};
    const auto& known = path->data()->bytes;
    auto now = folderIdentity(known);
    if (identity.isSame(now)) return ResolvedBookmark{known, false};
    if (auto renamed = renamedFolder(known, identity)) return ResolvedBookmark{*renamed, true};
    // Another folder has taken the path, and the old one isn't beside it. The path is still
    // accepted, but as stale.
    if (now) return ResolvedBookmark{known, true};
    return std::unexpected("The folder “" + lastComponent(known) + "” doesn’t exist.");
}

FolderAccess::FolderAccess(const std::string& path) {
    // Leaves the path empty, which stands for no access, and counts nothing.
    if (!openToProgram(path) || !folderExists(path)) return;
    path_ = path;
    std::lock_guard lock(mutex);
    ++accesses[path_];
}

FolderAccess::FolderAccess(FolderAccess&& other) noexcept : path_(std::exchange(other.path_, {})) {}

FolderAccess& FolderAccess::operator=(FolderAccess&& other) noexcept {
    // Takes over the access held so far, which ends when this local value is destroyed on return.
    FolderAccess ended(std::move(*this));
    path_ = std::exchange(other.path_, {});
    return *this;
}

FolderAccess::~FolderAccess() {
    // A value that was moved from has an empty path, so its access isn't counted down twice.
    if (path_.empty()) return;
    std::lock_guard lock(mutex);
    if (--accesses[path_] == 0) accesses.erase(path_);
}

int FolderAccess::count(const std::string& path) {
    std::lock_guard lock(mutex);
    auto found = accesses.find(path);
    return found == accesses.end() ? 0 : found->second;
}

} // namespace mac
