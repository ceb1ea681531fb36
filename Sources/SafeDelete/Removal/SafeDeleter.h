#pragma once

#include "DeletionJournal.h"
#include "DeletionReport.h"
#include "DeletionScope.h"
#include "RunningAppInfo.h"

#include <Files/OpenedFolder.h>
#include <Tasks/Cancellation.h>

#include <cstddef>
#include <cstdint>
#include <expected>
#include <functional>
#include <optional>
#include <string>
#include <vector>

namespace norvale {

/// How a list of requests is handled.
struct DeletionRun {
    bool dryRun = false;                          ///< check everything, change nothing
    std::vector<RunningAppInfo> runningApps = {}; ///< items of these are left alone
    bool logs = true;                             ///< whether the log gets a line for the start and the end
    std::function<void(std::size_t done, std::size_t total)> progress = {};
    /// Whether the item at a place in the list is still the one that is meant, going by its status (which lacks `flags`
    /// and `added`). Asked right before its own removal: another may have taken its name while earlier ones were
    /// removed. Then it is skipped as changed.
    std::function<bool(std::size_t place, const mac::FileStatus& now)> isStillMeant = [](auto, auto&) { return true; };
};

/// The one way in which anything is removed from a disk.
///
/// Each item is checked just before it is touched, and exactly what was checked is removed or moved: the item and its
/// folder are held open, so that swapping a folder for a link meanwhile leads nowhere, and what takes the item's name
/// isn't moved in its place. A plain value, made for each use; it may be used from several threads at once.
struct SafeDeleter {
    using MountPoints = std::optional<std::vector<std::string>>;
    /// Moves one item to a Trash and gives its new path, when known, or an error number.
    using TrashFunction = std::function<std::expected<std::optional<std::string>, int>(const mac::OpenedItem&)>;

    DeletionScope scope;
    PathList extraTrees; ///< never touched, whatever the scope allows
    std::optional<std::string> journalURL;
    TrashFunction trash = defaultTrash;
    std::function<MountPoints()> mountPoints = mountedVolumePaths;
    std::function<bool()> isCancelled = mac::isCancelled;
    std::function<void(const DeletionOutcome&)> onOutcome = [](auto&) {}; ///< told of each as it comes
    bool keepsFolders; ///< folders are emptied, at every depth, and stay; by default in the system's scope only

    SafeDeleter(DeletionScope scope, PathList extraTrees, std::optional<std::string> journalURL,
                TrashFunction trash = defaultTrash);

    /// Handles the requests one after another and answers each, also after a cancellation. Blocks; never throws.
    DeletionReport deleteItems(const std::vector<DeletionRequest>& requests, const DeletionRun& run = {}) const;

    /// Why deleteItems would skip the item; it changes nothing.
    std::optional<SkipReason> skipReason(const DeletionRequest& request,
                                         const std::vector<RunningAppInfo>& runningApps) const;

    /// The checks of one request but for open apps.
    std::optional<SkipReason> validate(const DeletionRequest& request, const MountPoints& mounts) const;

    /// Free bytes of the volume that holds the path.
    static std::optional<std::int64_t> freeBytes(const std::string& path);

    /// For outcomes and notes of the caller's own; nothing happens without a journal.
    void writeOutcome(const DeletionOutcome& outcome, bool dryRun) const;
    void writeJournal(std::string_view line) const;

    static std::expected<std::optional<std::string>, int> defaultTrash(const mac::OpenedItem& item);
    static MountPoints mountedVolumePaths();
    static bool containsMountPoint(const std::string& path, const std::vector<std::string>& mounts);
};

} // namespace norvale
