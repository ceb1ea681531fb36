#pragma once

#include <DuplicatesKit/DuplicateLock.h>
#include <FileScanKit/ContentReader.h>

#include <cstdint>
#include <optional>
#include <span>
#include <string>

namespace norvale {

/// A photo file as the search found it.
struct SimilarImageFile {
    /// All clones of one file.
    struct CloneSet {
        std::uint64_t id = 0;
        std::int64_t count = 0;
        bool operator==(const CloneSet&) const = default;
    };

    std::string path;
    std::uint64_t fileID = 0;
    std::int64_t logicalSize = 0;
    std::int64_t allocatedSize = 0;
    std::int64_t freedAlone = 0; ///< what removing this one file frees
    std::optional<CloneSet> cloneSet;
    std::optional<mac::Date> modificationDate;
    std::optional<mac::Date> addedDate;
    std::optional<DuplicateLock> lock; ///< why it must stay
    bool hasCompanion = false;         ///< a video or RAW file of the same name lies beside it

    /// All others are never checked, counted or removed.
    bool isRemovable() const { return !lock && !hasCompanion; }
    HashRequest readRequest() const { return {path, fileID, logicalSize}; }

    /// What removing all of these together frees: blocks that clones share count when all clones go.
    static std::int64_t freedBytes(std::span<const SimilarImageFile> files);

    bool operator==(const SimilarImageFile&) const = default;
};

} // namespace norvale
