#include "TrashRecord.h"

#include "BirthDate.h"
#include "PathCoding.h"
#include "TrashDisk.h"

#include <Files/Attributes.h>

#include <algorithm>

namespace norvale {

bool TrashedItem::hasLeftTrash() const { return norvale::hasLeftTrash(trashed, birth); }

std::int64_t TrashRecord::totalBytes() const {
    std::int64_t total = 0;
    for (const auto& file : files)
        total += file.bytes;
    return total;
}

TrashRecord::Availability TrashRecord::availability() const {
    if (auto disk = missingDisk(files)) return Availability(Availability::diskMissing, *disk);
    auto gone = std::ranges::count_if(files, &TrashedItem::hasLeftTrash);
    if (gone == 0) return Availability::inTrash;
    return std::cmp_equal(gone, files.size()) ? Availability::gone : Availability::partial;
}

std::optional<TrashRecord> TrashRecord::removing(const std::vector<TrashedItem>& items) const {
    auto sorted = items;
    std::ranges::sort(sorted);
    auto rest = *this;
    std::erase_if(rest.files, [&](const TrashedItem& file) { return std::ranges::binary_search(sorted, file); });
    if (rest.files.empty()) return std::nullopt;
    return rest;
}

std::optional<TrashRecord> TrashRecord::removingReturned() const {
    std::vector<TrashedItem> returned;
    if (!missingDisk(files))
        std::ranges::copy_if(files, std::back_inserter(returned), [](const TrashedItem& file) {
            const auto there = mac::fileStatus(file.original);
            // There may be two disks of one name, with other files in the same places.
            const bool isOnlyDisk = !file.original.starts_with("/Volumes/");
            return there && (isOnlyDisk || (file.birth && birthDate(*there) == file.birth)) && file.hasLeftTrash();
        });
    return removing(returned);
}

mac::Json TrashedItem::toJson() const {
    mac::Json json{{"original", encodePath(original)}, {"trashed", encodePath(trashed)}, {"bytes", bytes}};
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
