#pragma once

#include "LargeFile.h"

#include <SafeDelete/SafeDeleter.h>
#include <SafeDelete/TrashTally.h>

namespace norvale {

struct LargeFileRemoval {
    DeletionReport report;
    std::optional<TrashRecord> record; ///< of the files that went to the Trash, if any did

    /// The files that stayed, and why, for the user.
    std::vector<TrashProblem> notMoved() const;
};

/// What emptying the Trash frees once the files at these paths have gone there: a file with several names counts once,
/// and only if all of them went.
std::int64_t freedBytes(const std::vector<LargeFile>& files, const std::set<std::string>& movedPaths);

/// Moves files that a search found to the Trash.
struct LargeFileRemover {
    SafeDeleter deleter;

    /// `root` is where the files were found: nothing outside of it is touched, and no locked file. Blocks until the
    /// end; when the task is cancelled, the files that are left stay.
    LargeFileRemoval remove(const std::vector<LargeFile>& files, const std::string& root, bool dryRun = false,
                            const std::function<void(std::size_t done, std::size_t total)>& progress = {}) const;
};

} // namespace norvale
