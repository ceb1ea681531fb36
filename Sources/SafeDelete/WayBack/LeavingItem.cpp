/*
 * Recognises items in the Trash by file ID and birth date, since the Trash may rename them. An
 * item has to be described by LeavingItem::at while it is still in its old place. Later,
 * findInTrash works out which Trash folders may hold the items, lists them and matches each entry
 * against the descriptions. Whatever can't be read makes the answer incomplete rather than wrong.
 */
#include "LeavingItem.h"

#include "BirthDate.h"
#include "PathCoding.h"
#include "PathRules.h"

#include <Files/ErrorCodes.h>
#include <Files/Listing.h>
#include <Files/Path.h>
#include <Files/Trash.h>
#include <Services/Users.h>

#include <set>
#include <unordered_map>

namespace norvale {
namespace {

/// Where the items may lie: in the home folder's Trash, or in the one of their own disk.
std::set<std::string> trashFolders(const std::vector<LeavingItem>& items) {
    std::set<std::string> folders;
    if (!items.empty()) folders.insert(mac::joined(mac::homeFolder(), ".Trash"));
    for (const auto& item : items) {
        auto names = pathComponents(item.original);
        // "/Volumes/Backup/a" has three names and adds the Trash of "/Volumes/Backup". The disk's
        // own path has just two and adds nothing.
        if (names.size() > 2 && names[0] == "Volumes") folders.insert(mac::volumeTrash("/Volumes/" + names[1]));
    }
    return folders;
}

/// Also whether these are all. A disk that isn't connected has its Trash with it.
std::pair<std::vector<mac::FolderEntry>, bool> entriesOf(const std::string& trash) {
    const auto names = mac::namesInFolder(trash);
    if (!names) {
        // A missing Trash counts as an empty one only if the folder two levels above it exists.
        // Otherwise the items may be on a disk that is away.
        bool isNone = names.error() == mac::ErrorCode::noSuchFile && mac::fileExists(mac::parent(mac::parent(trash)));
        return {{}, isNone};
    }
    std::pair<std::vector<mac::FolderEntry>, bool> found{{}, true};
    for (const std::string& name : *names) {
        auto status = mac::fileStatus(mac::joined(trash, name));
        if (status) found.first.push_back({name, *status});
        // An entry that vanished after the listing is no gap; any other error may hide an item.
        if (!status && status.error() != mac::ErrorCode::noSuchFile) found.second = false;
    }
    return found;
}

} // namespace

std::optional<LeavingItem> LeavingItem::at(const std::string& path, std::optional<std::int64_t> bytes) {
    auto status = mac::fileStatus(path);
    auto birth = status ? birthDate(*status) : std::nullopt;
    // A file ID can be used again once its file is deleted, so without a date it proves nothing.
    if (!birth) return std::nullopt;
    return LeavingItem{path, bytes.value_or(status->allocatedSize), status->fileID, *birth};
}

// Looks at the path anew and compares both marks, as another item may have taken the same path
// since.
bool LeavingItem::isInPlace() const {
    const auto now = at(original);
    return now && now->fileID == fileID && now->birth == birth;
}

std::vector<TrashedItem> LeavingItem::findInTrash(const std::vector<LeavingItem>& items, bool* isWhole) {
    std::unordered_map<std::uint64_t, const LeavingItem*> byFile;
    for (const auto& item : items)
        byFile[item.fileID] = &item;
    std::vector<TrashedItem> found;
    for (const auto& folder : trashFolders(items)) {
        const auto [entries, areAll] = entriesOf(folder);
        // It is never set to true here: the caller has to do that before the call.
        if (isWhole && !areAll) *isWhole = false;
        for (const auto& [name, status] : entries) {
            auto item = byFile.find(status.fileID);
            // The ID finds the candidate and the date confirms it. The name in the Trash plays no
            // part.
            if (item == byFile.end() || birthDate(status) != item->second->birth) continue;
            const auto& [original, bytes, fileID, birth] = *item->second;
            found.push_back({original, mac::joined(folder, name), bytes, birth});
        }
    }
    return found;
}

mac::Json LeavingItem::toJson() const {
    return {{"original", encodePath(original)}, {"bytes", bytes}, {"fileID", fileID}, {"birth", birth}};
}

std::expected<LeavingItem, std::string> LeavingItem::fromJson(const mac::Json& json) {
    mac::JsonFields fields(json);
    return fields.result(LeavingItem{
        .original = requiredPath(fields, "original"),
        .bytes = fields.required<std::int64_t>("bytes"),
        .fileID = fields.required<std::uint64_t>("fileID"),
        .birth = fields.required<std::int64_t>("birth"),
    });
}

} // namespace norvale
