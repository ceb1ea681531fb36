/*
 * Searches a folder and everything below it for files that pass a minimum size and a set of rules.
 * The root is listed first on the calling thread; its subdirectories then fill a queue from which
 * workers take directories and to which they add the ones they find. Each worker gathers results
 * in a tally of its own, and these are merged once the workers are done. Shared between them are
 * the queue, the progress gate and the atomic counters. A cancelled search returns an error and no
 * partial result.
 */
#include "FileFinder.h"

#include "DirectoryLister.h"
#include "IssueTally.h"
#include "ProgressGate.h"
#include "WorkQueue.h"

#include <Tasks/Cancellation.h>
#include <Tasks/ContinuousClock.h>
#include <Text/Lists.h>
#include <algorithm>
#include <atomic>
#include <iterator>

namespace norvale {
namespace {

// The four dates are asked for on top of the size attributes because every `FoundFile` carries
// them.
constexpr mac::BulkRequest requested{
    .common = sizeAttributes.common | mac::CommonAttribute::created | mac::CommonAttribute::modified |
              mac::CommonAttribute::accessed | mac::CommonAttribute::added,
    .directory = sizeAttributes.directory,
    .file = sizeAttributes.file,
};

// Belongs to one thread while the search runs, so that adding to it needs no lock.
struct FindTally {
    std::vector<FoundFile> files;
    std::int64_t excludedDirectories = 0;
    std::int64_t excludedFiles = 0;
    std::int64_t skippedDatalessFiles = 0;
    std::int64_t skippedMountPoints = 0;
    std::int64_t skippedDatalessDirectories = 0;
    std::vector<std::string> privacySkips;
    IssueTally issues;

    void append(FindTally other) {
        std::ranges::move(other.files, std::back_inserter(files));
        excludedDirectories += other.excludedDirectories;
        excludedFiles += other.excludedFiles;
        skippedDatalessFiles += other.skippedDatalessFiles;
        skippedMountPoints += other.skippedMountPoints;
        skippedDatalessDirectories += other.skippedDatalessDirectories;
        std::ranges::move(other.privacySkips, std::back_inserter(privacySkips));
        issues.append(std::move(other.issues));
    }
};

FoundFile foundFile(std::string path, const BulkEntry& entry) {
    return {.path = std::move(path),
            .logicalSize = entry.logicalSize,
            .allocatedSize = entry.allocatedSize,
            .linkCount = entry.linkCount,
            .fileID = entry.fileID,
            .flags = entry.flags,
            .creationDate = entry.created,
            .modificationDate = entry.modified,
            .accessDate = entry.accessed,
            .addedDate = entry.added};
}

class FindJob {
public:
    // The options and rules are held by reference, so the finder must outlive the job. `options_`
    // must also stay declared before `queue_` and `gate_`, which are built from it.
    FindJob(const std::string& root, const FileFinder& finder, FindProgressHandler progress) :
        root_(resolvedRoot(root)),
        options_(finder.options),
        rules_(*finder.rules),
        queue_(options_.workerCount),
        gate_(options_.progressInterval),
        progress_(std::move(progress)) {}

    std::expected<FindReport, FileScanError> run() {
        // Cancelling reaches the search through the queue, which the workers draw from and which
        // is also passed to each listing.
        mac::CancelHandler cancelHandler([this] { queue_.cancel(); });
        auto tally = emptyTally();
        {
            DirectoryLister lister(requested);
            std::vector<std::string> subdirectories;
            // Only a root that can't be read ends the search with its error. Further down, a
            // failed listing becomes an issue and the search goes on.
            if (auto listed = list(root_, lister, tally, subdirectories); !listed)
                return std::unexpected(FileScanError::cannotReadRoot(root_, listed.error()));
            // A root without subdirectories is finished at this point, and no workers are started.
            if (!subdirectories.empty()) {
                queue_.push(std::move(subdirectories));
                for (auto& other : queue_.runWorkers([this] { return work(); }))
                    tally.append(std::move(other));
            }
        }
        if (queue_.isCancelled()) return std::unexpected(FileScanError{});
        return report(std::move(tally));
    }

private:
    FindTally emptyTally() const { return {.issues = IssueTally(options_.maxIssuesKept)}; }

    FindTally work() {
        auto tally = emptyTally();
        DirectoryLister lister(requested);
        while (auto directory = queue_.next()) {
            std::vector<std::string> subdirectories;
            if (auto listed = list(*directory, lister, tally, subdirectories); !listed)
                tally.issues.add(*directory, listed.error());
            // Subdirectories seen before a listing failed are still searched. They are queued
            // before this item is finished, so there is no moment when it counts as done while its
            // children are not yet waiting.
            queue_.push(std::move(subdirectories));
            queue_.finishItem();
        }
        return tally;
    }

    // Fills `subdirectories` as entries arrive, so it can hold some even when an error is
    // returned. The directory counts as scanned in either case. Entries that are neither files nor
    // directories are passed over.
    std::expected<void, int> list(const std::string& directory, DirectoryLister& lister, FindTally& tally,
                                  std::vector<std::string>& subdirectories) {
        std::int64_t files = 0;
        auto listed = lister.list(directory, queue_, [&](const BulkEntry& entry) {
            if (entry.error != 0) {
                tally.issues.add(mac::joined(directory, entry.name), entry.error);
            } else if (entry.isFile()) {
                // Counted before any test, so the number of files scanned includes small, excluded
                // and cloud files.
                ++files;
                addFile(entry, directory, tally);
            } else if (entry.isDirectory()) {
                auto path = mac::joined(directory, entry.name);
                if (shouldEnter(entry, path, tally)) subdirectories.push_back(std::move(path));
            }
        });
        record(files);
        return listed;
    }

    void addFile(const BulkEntry& entry, const std::string& directory, FindTally& tally) {
        if (entry.isDataless()) {
            // Adds 1 or 0. A placeholder is measured by its logical size, while other files are
            // measured by their allocated size.
            tally.skippedDatalessFiles += entry.logicalSize >= options_.minimumAllocatedSize;
            return;
        }
        // This cheap test comes before the path is built and the rules are asked. Files below the
        // minimum therefore don't appear among the excluded ones; a file of exactly the minimum
        // goes on to the rules.
        if (entry.allocatedSize < options_.minimumAllocatedSize) return;
        auto path = mac::joined(directory, entry.name);
        if (rules_.shouldInclude(entry.name, path, entry.flags)) {
            tally.files.push_back(foundFile(std::move(path), entry));
            ++foundCount_;
        } else {
            ++tally.excludedFiles;
        }
    }

    // The tests run in a fixed order and the first refusal ends them, so a directory is never
    // counted under two reasons. A mount point that the rules would also refuse adds to
    // `skippedMountPoints` alone. The root doesn't pass through here and is listed whatever these
    // tests would say.
    bool shouldEnter(const BulkEntry& entry, const std::string& path, FindTally& tally) const {
        auto decision = entry.directoryDecision();
        tally.skippedMountPoints += decision == DirectoryDecision::mountPoint;
        tally.skippedDatalessDirectories += decision == DirectoryDecision::dataless;
        if (decision != DirectoryDecision::descend) return false;
        // Comparing whole paths is enough: a directory that isn't entered never yields the ones
        // below it.
        if (options_.privacyProtectedPaths.contains(path)) {
            tally.privacySkips.push_back(path);
            return false;
        }
        bool isAccepted = rules_.shouldDescend(entry.name, path, entry.flags);
        tally.excludedDirectories += !isAccepted;
        return isAccepted;
    }

    /// Counts one finished directory.
    void record(std::int64_t files) {
        filesScanned_ += files;
        ++directoriesScanned_;
        // The handler runs on whichever thread finished the directory, so it must not assume the
        // caller's. The counters are read one after another while other workers go on, so the
        // numbers may belong to slightly different moments.
        if (progress_ && gate_.pass()) progress_({filesScanned_, directoriesScanned_, foundCount_, elapsed()});
    }

    Duration elapsed() const { return mac::ContinuousClock::now() - startedAt_; }

    FindReport report(FindTally tally) const {
        // The order in which workers met these paths varies from run to run; sorting makes it
        // steady. The found files are not sorted and have no fixed order.
        std::ranges::sort(tally.privacySkips);
        return {.root = root_,
                .files = std::move(tally.files),
                .filesScanned = filesScanned_,
                .directoriesScanned = directoriesScanned_,
                .excludedDirectories = tally.excludedDirectories,
                .excludedFiles = tally.excludedFiles,
                .skippedDatalessFiles = tally.skippedDatalessFiles,
                .skippedMountPoints = tally.skippedMountPoints,
                .skippedDatalessDirectories = tally.skippedDatalessDirectories,
                .privacySkips = std::move(tally.privacySkips),
                .issues = std::move(tally.issues.kept),
                .issueCount = tally.issues.count,
                .workerCount = queue_.workerCount(),
                .duration = elapsed()};
    }

    // Declared first so that the duration also covers resolving the root.
    const mac::ContinuousClock::time_point startedAt_ = mac::ContinuousClock::now();
    const std::string root_;
    const FindOptions& options_;
    const FindRules& rules_;
    WorkQueue<std::string> queue_;
    std::atomic<std::int64_t> filesScanned_ = 0;
    std::atomic<std::int64_t> directoriesScanned_ = 0;
    std::atomic<std::int64_t> foundCount_ = 0;
    ProgressGate gate_;
    FindProgressHandler progress_;
};

} // namespace

std::optional<std::string> FindReport::privacyNote() const {
    if (privacySkips.empty()) return {};
    return "Not searched (macOS privacy, no Full Disk Access): " + mac::joinedTexts(privacySkips, ", ");
}

std::expected<FindReport, FileScanError> FileFinder::find(const std::string& root, FindProgressHandler progress) const {
    // The job lives only for this call, which returns when the search has ended.
    return FindJob(root, *this, std::move(progress)).run();
}

} // namespace norvale
