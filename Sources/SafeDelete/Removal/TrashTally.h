#pragma once

#include "SafeDeleter.h"
#include "TrashRecord.h"

#include <cstdint>
#include <optional>
#include <set>
#include <string>
#include <vector>

namespace norvale {

struct TrashProblem {
    std::string name;
    std::string reason; ///< for the user
    bool operator==(const TrashProblem&) const = default;
};

/// The result of moving a section's files to the Trash.
struct TrashRemoval {
    bool dryRun = false;
    std::set<std::string> handledPaths;
    std::int64_t freedBytes = 0;
    std::optional<TrashRecord> record; ///< when at least one file was moved
    std::vector<TrashProblem> problems;
    std::int64_t notTriedCount = 0; ///< left over when the removal was cancelled
};

/// What the report of a single run says of it: the way back, and what stayed.
std::optional<TrashRecord> trashRecord(const DeletionReport& report);
std::vector<TrashProblem> trashProblems(const DeletionReport& report);
TrashRemoval trashRemoval(const DeletionReport& report, const std::optional<TrashRecord>& record);

/// How far a removal has come: in bytes, or in items.
struct TrashRemovalProgress {
    std::int64_t done = 0, total = 0;
    bool operator==(const TrashRemovalProgress&) const = default;
};

/// What has been moved so far while a section removes files in batches. The section adds to `triedCount` before each
/// batch and to `freedBytes` after it.
struct TrashTally {
    struct File {
        std::string path;
        std::int64_t bytes = 0;
    };
    /// Asked right before each file's own move, with its place in the list and what lies there now. Whoever refuses one
    /// adds the problem.
    using LastLook = std::function<bool(std::size_t file, const mac::FileStatus& now)>;

    std::set<std::string> handled;
    std::int64_t freedBytes = 0;
    std::vector<TrashedItem> trashed;
    std::vector<TrashProblem> problems;
    std::int64_t triedCount = 0;

    void addProblem(const std::string& path, std::string reason);

    /// Moves the files, all below `root`, and returns the paths of those it handled. Blocks.
    std::set<std::string> moveToTrash(const std::vector<File>& files, const std::string& root, bool dryRun,
                                      const SafeDeleter& deleter, const LastLook& mayMove = {});

    /// `requested` is the number of files that the user asked to remove.
    TrashRemoval finish(bool dryRun, std::int64_t requested) const;
};

} // namespace norvale
