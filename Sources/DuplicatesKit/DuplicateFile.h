#pragma once

#include "DuplicateLock.h"

#include <FileScanKit/FileFinder.h>

#include <cstdint>
#include <optional>
#include <string>

namespace norvale {

/// One copy of a content that exists more than once.
struct DuplicateFile {
    std::string path;
    std::uint64_t fileID = 0;
    std::int64_t logicalSize = 0;
    std::int64_t allocatedSize = 0;
    std::int64_t linkCount = 1;
    std::optional<mac::Date> creationDate;
    std::optional<mac::Date> modificationDate;
    std::optional<mac::Date> addedDate;
    std::optional<DuplicateLock> lock; ///< why this copy must stay

    DuplicateFile() = default;
    explicit DuplicateFile(const FoundFile& file);

    bool isHardLinked() const { return linkCount > 1; }

    bool operator==(const DuplicateFile&) const = default;
};

} // namespace norvale
