#pragma once

#include "DuplicateScan.h"

#include <FileScanKit/ContentHasher.h>
#include <SafeDelete/SafeDeleter.h>
#include <SafeDelete/TrashTally.h>

#include <functional>
#include <set>
#include <string>

namespace norvale {

/// Moves copies to the Trash, and sees to it that one of each always stays: a copy goes only if its whole content is
/// still the same as that of one that stays, and only as long as neither has changed since.
struct DuplicateRemover {
    SafeDeleter deleter;
    ContentHasher hasher = {};

    /// Takes the copies at `paths` from the groups of a search; locked ones stay. Blocks until the end or until the
    /// current task is cancelled; the result tells what was done by then.
    TrashRemoval remove(const std::set<std::string>& paths, const DuplicateScan& scan, bool dryRun = false,
                        const std::function<void(const TrashRemovalProgress&)>& progress = {}) const;
};

} // namespace norvale
