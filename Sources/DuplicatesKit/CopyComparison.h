#pragma once

#include "DuplicateFile.h"

#include <FileScanKit/ContentHasher.h>

#include <expected>
#include <string_view>
#include <utility>
#include <vector>

namespace norvale {

/// Why a copy isn't removed, as the journal has it. The user reads the translation.
namespace KeptReason {
inline constexpr std::string_view lastCopy = "the last copy is always kept",
                                  noLongerSame = "no longer the same as the copy to keep",
                                  copyChanged = "changed since the search", keeperChanged = "the copy to keep changed";
}

/// Copies that may be removed, because one that stays has the same content now.
struct CopyComparison {
    using Files = std::vector<const DuplicateFile*>;

    const DuplicateFile* keeper = nullptr; ///< null when no copy that stays has the content of any other
    Files verified;
    std::vector<std::pair<const DuplicateFile*, std::string_view>> refused; ///< with the reason

    /// Reads `targets` whole, and as many of the `keepers` as it takes to find one like them.
    static std::expected<CopyComparison, ContentHashError>
    of(const Files& targets, const Files& keepers, const ContentHasher& hasher, const HashProgressHandler& progress);
};

} // namespace norvale
