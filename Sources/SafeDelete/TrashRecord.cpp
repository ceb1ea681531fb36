/*
 * Keeps account of what one removal put in the Trash, file by file with the old and new place. The
 * state is worked out from the disk at each call and isn't stored, so it follows what happens to
 * the Trash meanwhile. The JSON functions come in pairs whose keys must stay the same.
 */
#include "TrashRecord.h"

#include "PathCoding.h"

#include <Files/Attributes.h>

#include <algorithm>

namespace norvale {

std::int64_t TrashRecord::totalBytes() const {
    std::int64_t total = 0;
    for (const auto& file : files)
        total += file.bytes;
    return total;
}

TrashRecord::Availability TrashRecord::availability() const {
    auto present =
        std::ranges::count_if(files, [](const TrashedItem& file) { return mac::fileStatus(file.trashed).has_value(); });
    // The count is signed and the size is not, hence std::cmp_equal. With 2 of 3 files present the
    // answer is partial; a record without files counts as inTrash, since 0 equals 0.
    if (std::cmp_equal(present, files.size())) return Availability::inTrash;
    return present == 0 ? Availability::gone : Availability::partial;
}

// Works on a copy and leaves this record as it is. An entry is dropped when it equals one of the
// items as a whole, and items that aren't in the record have no effect. When no file is left there
// is no record either.
std::optional<TrashRecord> TrashRecord::removing(const std::vector<TrashedItem>& items) const {
    auto rest = *this;
    std::erase_if(rest.files, [&](const TrashedItem& file) { return std::ranges::count(items, file) > 0; });
    if (rest.files.empty()) return std::nullopt;
    return rest;
}

mac::Json TrashedItem::toJson() const {
    // Paths go through encodePath, so they must be read back with requiredPath and not as plain
    // strings.
    return {{"original", encodePath(original)}, {"trashed", encodePath(trashed)}, {"bytes", bytes}};
}

std::expected<TrashedItem, std::string> TrashedItem::fromJson(const mac::Json& json) {
    mac::JsonFields fields(json);
    return fields.result(TrashedItem{
        .original = requiredPath(fields, "original"),
        .trashed = requiredPath(fields, "trashed"),
        .bytes = fields.required<std::int64_t>("bytes"),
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
