#pragma once

#include "DuplicateFile.h"

#include <FileScanKit/CloneInfo.h>

#include <cstdint>
#include <optional>
#include <string>
#include <tuple>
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

    /// Whether one of its files must stay.
    bool isLocked() const;

    /// Of several streams, the one with the smallest key is the best to keep: one outside of Downloads, then the one
    /// that frees least, then the one that was added to its folder first.
    using KeeperKey = std::tuple<bool, std::int64_t, mac::Date, std::size_t, std::string>;
    KeeperKey keeperKey() const;

    bool operator==(const DuplicateStream&) const = default;
};

} // namespace norvale
