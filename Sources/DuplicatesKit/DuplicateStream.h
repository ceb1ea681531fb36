#pragma once

#include "DuplicateFile.h"

#include <FileScanKit/CloneInfo.h>

#include <cstdint>
#include <optional>
#include <vector>

namespace norvale {

/// Copies that share their storage: removing some of them frees nothing as long as another one stays.
struct DuplicateStream {
    std::vector<DuplicateFile> files; ///< one file, or all found clones of one, by path
    std::int64_t freedBytes = 0;      ///< when all of them go

    /// What removing these files together frees. `clone` is that of the first one; there is at least one.
    static std::int64_t bytesFreed(const std::vector<DuplicateFile>& files, const std::optional<CloneInfo>& clone);
    /// What removing this file alone frees. Asks the disk.
    static std::int64_t freedAlone(const FoundFile& file);

    bool operator==(const DuplicateStream&) const = default;
};

} // namespace norvale
