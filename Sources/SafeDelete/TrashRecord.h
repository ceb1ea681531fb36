#pragma once

#include <Data/Dates.h>
#include <Data/JsonForward.h>
#include <Data/Uuid.h>

#include <cstdint>
#include <expected>
#include <optional>
#include <string>
#include <vector>

namespace norvale {

struct TrashedItem {
    std::string original; ///< where it was
    std::string trashed;  ///< where it lies in the Trash
    std::int64_t bytes = 0;

    bool operator==(const TrashedItem&) const = default;

    mac::Json toJson() const;
    static std::expected<TrashedItem, std::string> fromJson(const mac::Json& json);
};

/// One batch of files that a section moved to the Trash: an entry of its Recently Removed history.
struct TrashRecord {
    enum class Availability : std::uint8_t { inTrash, partial, gone };

    mac::Uuid id;
    mac::Date date{};
    std::vector<TrashedItem> files;

    bool operator==(const TrashRecord&) const = default;

    std::int64_t totalBytes() const;

    /// Whether the files are still in the Trash. Reads the disk.
    Availability availability() const;

    /// The record without these files; nothing when none is left.
    std::optional<TrashRecord> removing(const std::vector<TrashedItem>& items) const;

    mac::Json toJson() const;
    static std::expected<TrashRecord, std::string> fromJson(const mac::Json& json);
};

} // namespace norvale
