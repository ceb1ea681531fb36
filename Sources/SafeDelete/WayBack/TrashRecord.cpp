/*
 * Judges from the disk what has become of a batch in the Trash, and takes out of its record what
 * has been put back. Both availability and removingReturned first ask for a missing disk, because
 * items on it would otherwise look gone. Records aren't changed in place: the removing methods
 * answer a copy, or nothing once no file is left.
 */
#include "TrashRecord.h"

#include "BirthDate.h"
#include "PathCoding.h"
#include "PathRules.h"
#include "TrashDisk.h"

#include <Files/Listing.h>
#include <Files/Path.h>

#include <algorithm>

namespace norvale {
namespace {

/// As sections measure an item: what its files take, without the folders.
std::int64_t bytesOf(const std::string& path, const mac::FileStatus& status) {
    // A folder's own size isn't counted: files of 4096 and 8192 bytes in it make 12288. A folder
    // that can't be listed adds nothing.
    if (!status.isFolder()) return status.allocatedSize;
    std::int64_t bytes = 0;
    for (const auto& [name, inside] : mac::listFolder(path).value_or(std::vector<mac::FolderEntry>()))
        bytes += bytesOf(mac::joined(path, name), inside);
    return bytes;
}

/// Whether an item that has left the Trash lies in its old place.
bool isBack(const TrashedItem& file, bool isRestInTrash) {
    const auto there = mac::fileStatus(file.original);
    if (!there) return false;
    // Outside "/Volumes/" whatever lies in the old place counts as the item, without a look at its
    // date.
    if (!file.original.starts_with("/Volumes/")) return true;
    // There may be two disks of one name, with other files in the same places.
    const auto birth = birthDate(*there);
    // A date on one side only counts as a difference, so the item isn't taken for returned.
    if (birth || file.birth) return birth == file.birth;
    // Without dates the size tells. The other disk may hold copies of the same files, but not the rest in its Trash.
    return isRestInTrash && bytesOf(file.original, *there) == file.bytes;
}

} // namespace

bool TrashedItem::hasLeftTrash() const { return norvale::hasLeftTrash(trashed, birth); }

std::int64_t TrashRecord::totalBytes() const {
    std::int64_t total = 0;
    for (const auto& file : files)
        total += file.bytes;
    return total;
}

std::set<std::string> TrashRecord::disks() const {
    std::set<std::string> disks;
    for (const auto& file : files) {
        const auto names = pathComponents(file.original);
        // "/Volumes/Backup/a" gives "/Volumes/Backup", and whatever lies elsewhere gives "/".
        disks.insert(names.size() > 1 && names[0] == "Volumes" ? "/Volumes/" + names[1] : "/");
    }
    return disks;
}

TrashRecord::Availability TrashRecord::availability() const {
    if (auto disk = missingDisk(files)) return Availability(Availability::diskMissing, *disk);
    auto gone = std::ranges::count_if(files, &TrashedItem::hasLeftTrash);
    // A record without files ends here, too: none of them is gone.
    if (gone == 0) return Availability::inTrash;
    return std::cmp_equal(gone, files.size()) ? Availability::gone : Availability::partial;
}

std::optional<TrashRecord> TrashRecord::removing(const std::vector<TrashedItem>& items) const {
    // Sorted for the binary search below; the caller's list keeps its order.
    auto sorted = items;
    std::ranges::sort(sorted);
    auto rest = *this;
    std::erase_if(rest.files, [&](const TrashedItem& file) { return std::ranges::binary_search(sorted, file); });
    if (rest.files.empty()) return std::nullopt;
    return rest;
}

std::optional<TrashRecord> TrashRecord::removingReturned() const {
    // The record stays whole while one of its disks is away, even for files on other disks.
    if (missingDisk(files)) return *this;
    auto returned = files;
    std::erase_if(returned, [](const TrashedItem& file) { return !file.hasLeftTrash(); });
    // Has to be worked out before the next step shortens the list: if 3 of 5 files have left, the
    // other 2 are the rest, even if just one of the 3 is back.
    const bool isRestInTrash = returned.size() < files.size();
    // What has left the Trash without lying in its old place stays in the record, so that
    // availability can report it as gone.
    std::erase_if(returned, [&](const TrashedItem& file) { return !isBack(file, isRestInTrash); });
    return removing(returned);
}

mac::Json TrashedItem::toJson() const {
    mac::Json json{{"original", encodePath(original)}, {"trashed", encodePath(trashed)}, {"bytes", bytes}};
    // The date may be missing, on disks that keep none, so reading it back treats it as optional,
    // too.
    mac::putOptional(json, "birth", birth);
    return json;
}

std::expected<TrashedItem, std::string> TrashedItem::fromJson(const mac::Json& json) {
    mac::JsonFields fields(json);
    return fields.result(TrashedItem{
        .original = requiredPath(fields, "original"),
        .trashed = requiredPath(fields, "trashed"),
        .bytes = fields.required<std::int64_t>("bytes"),
        .birth = fields.optional<std::int64_t>("birth"),
    });
}

mac::Json TrashRecord::toJson() const {
    return {{"id", mac::toJson(id)}, {"date", mac::toJson(date)}, {"files", mac::toJson(files)}};
}

std::expected<TrashRecord, std::string> TrashRecord::fromJson(const mac::Json& json) {
    mac::JsonFields fields(json);
    return fields.result(TrashRecord{
        .id = fields.required<mac::Uuid>("id"),
        .date = fields.required<mac::Date>("date"),
        .files = fields.required<std::vector<TrashedItem>>("files"),
    });
}

} // namespace norvale
