#pragma once

#include <Data/Dates.h>
#include <Data/JsonForward.h>
#include <Data/Uuid.h>

#include <cstdint>
#include <expected>
#include <optional>
#include <set>
#include <string>
#include <vector>

namespace norvale {

struct TrashedItem {
    std::string original; ///< where it was
    std::string trashed;  ///< where it lies in the Trash
    std::int64_t bytes = 0;
    std::optional<std::int64_t> birth = {}; ///< see birthDate; older records have none

    auto operator<=>(const TrashedItem&) const = default;

    /// Asks the disk, as everything below that speaks of the Trash.
    bool hasLeftTrash() const;

    mac::Json toJson() const;
    static std::expected<TrashedItem, std::string> fromJson(const mac::Json& json);
};

/// One batch of files that a section moved to the Trash: an entry of its Recently Removed history.
struct TrashRecord {
    /// Whether the files can be put back.
    struct Availability {
        enum Kind : std::uint8_t {
            inTrash,
            partial, ///< some are no longer in the Trash
            gone,
            diskMissing,
        };

        Kind kind = inTrash;
        std::string disk; ///< the name of the one that isn't connected

        Availability(Kind state = inTrash, std::string missingDisk = {}) : kind(state), disk(std::move(missingDisk)) {}
        bool operator==(const Availability&) const = default;
    };

    mac::Uuid id;
    mac::Date date{};
    std::vector<TrashedItem> files;

    bool operator==(const TrashRecord&) const = default;

    std::int64_t totalBytes() const;
    /// Where the files were: "/", "/Volumes/Backup".
    std::set<std::string> disks() const;

    /// Asks the disk for every file: for workers.
    Availability availability() const;

    /// The record without these files; nothing when none is left.
    std::optional<TrashRecord> removing(const std::vector<TrashedItem>& items) const;

    /// The record without the files that lie in their old place again, as after a put back that was killed before it
    /// could be recorded. Nothing when none is left. For workers, too.
    std::optional<TrashRecord> removingReturned() const;

    mac::Json toJson() const;
    static std::expected<TrashRecord, std::string> fromJson(const mac::Json& json);
};

} // namespace norvale
