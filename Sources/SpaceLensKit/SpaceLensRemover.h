#pragma once

#include "SpaceSelection.h"

#include <SafeDelete/SafeDeleter.h>
#include <SafeDelete/TrashRecord.h>
#include <SafeDelete/TrashTally.h>
#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <vector>

namespace norvale {

struct SpaceRemovalTarget {
    SpaceSelection selection;
    std::string url;
    std::int64_t bytes = 0;
};

struct SpaceLensRemoval {
    DeletionReport report;               ///< one outcome for each target, in their order
    std::optional<TrashRecord> record;   ///< for put back, when anything reached the Trash
    std::vector<SpaceSelection> removed; ///< what reached the Trash

    /// For the user: what a stopped removal didn't come to is counted, all else that stayed has its reason.
    TrashRemoval summary() const;
};

/// Moves checked items to the Trash.
struct SpaceLensRemover {
    const SafeDeleter& deleter;
    std::string home;

    /// Blocks. Cancelled, it stops before the next item.
    SpaceLensRemoval remove(const std::vector<SpaceRemovalTarget>& targets, bool dryRun = false,
                            std::function<void(std::size_t done, std::size_t total)> progress = {}) const;
};

} // namespace norvale
