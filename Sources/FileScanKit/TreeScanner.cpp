/*
 * Walks a folder with several workers and builds a DiskTree from what they list. run() puts the
 * root into the queue; a worker takes a directory, writes its files, names and subdirectories into
 * its own TreeTally and queues the subdirectories that may be entered. Row numbers for directories
 * come from one atomic counter, so rows in different tallies never clash. After the workers have
 * returned, assemble() joins the tallies. A failure that rules out a tree goes through fail(),
 * which stops the whole walk.
 */
#include "TreeScanner.h"

#include "DirectoryLister.h"
#include "HardLinkSet.h"
#include "TreeTally.h"
#include "WalkProgress.h"
#include "WorkQueue.h"

#include <Data/Utf8.h>
#include <Files/ErrorCodes.h>
#include <Tasks/Cancellation.h>
#include <algorithm>
#include <atomic>
#include <cerrno>
#include <thread>

namespace norvale {
namespace {

/// A directory to list and its row.
struct TreeWork {
    std::string path;
    std::int32_t id;
};

// Holds a subdirectory back until its parent is listed to the end, because claimRows() needs their
// number to claim the rows in one block.
struct PendingDirectory {
    NameRange name;
    std::uint32_t flags;
    std::uint32_t mountStatus;
    DirectoryDecision decision;
};

class TreeScanJob {
public:
    TreeScanJob(const std::string& root, const TreeScanOptions& options, ScanProgressHandler progress) :
        root_(resolvedRoot(root)),
        options_(options),
        queue_(options.workerCount),
        progress_(options.progressInterval, std::move(progress)) {}

    TreeScanner::Result run() {
        std::vector<TreeTally> tallies;
        {
            mac::CancelHandler cancelHandler([this] { queue_.cancel(); });
            queue_.push({TreeWork{root_, DiskTree::root.index}});
            tallies = queue_.runWorkers([this] { return work(); });
        }
        // Asks the task and not the queue, since fail() cancels the queue as well and the two
        // cases need different errors.
        if (mac::isCancelled()) return std::unexpected(FileScanError{});
        if (failure_ != 0) return std::unexpected(FileScanError::cannotReadRoot(root_, failure_));
        tallies.push_back(rootTally());
        return assemble(std::move(tallies));
    }

private:
    /// The root's row, which no listing gives.
    TreeTally rootTally() const {
        TreeTally tally(options_.maxIssuesKept);
        // Its name is the full resolved path, where other rows hold just the entry's name.
        tally.directories.push_back({.id = DiskTree::root.index, .name = tally.addName(root_)});
        return tally;
    }

    TreeTally work() {
        TreeTally tally(options_.maxIssuesKept);
        DirectoryLister lister(sizeAttributes);
        while (auto directory = queue_.next()) {
            // Queued before the parent is finished, so that the queue can't look done while
            // subdirectories are still to come.
            queue_.push(list(*directory, lister, tally));
            queue_.finishItem();
        }
        return tally;
    }

    std::vector<TreeWork> list(const TreeWork& directory, DirectoryLister& lister, TreeTally& tally) {
        // A worker lists one directory at a time, so the files of a directory stand together in
        // its tally. With 120 files present this one starts at 120; if it adds 30, the next starts
        // at 150.
        DirectoryContent content{.id = directory.id, .fileStart = static_cast<std::int32_t>(tally.files.size())};
        std::vector<PendingDirectory> pending;
        auto listed = lister.list(directory.path, queue_, [&](const BulkEntry& entry) {
            // An entry with an error gets an issue but no row.
            if (entry.error != 0) {
                tally.issues.add(mac::joined(directory.path, entry.name), entry.error);
                return;
            }
            auto name = tally.addName(entry.name);
            // Entries of the root are also noted apart, before any rule is applied to them.
            if (directory.id == DiskTree::root.index)
                tally.rootEntries.push_back(
                    {mac::repairText(entry.name), entry.isDirectory(), entry.flags, entry.mountStatus});
            if (entry.isDirectory())
                pending.push_back({name, entry.flags, entry.mountStatus, entry.directoryDecision()});
            else
                addFile(entry, name, content, tally);
        });
        // Below the root a failed listing only marks the directory, which keeps what was read
        // before. For the root it ends the scan.
        if (!listed) {
            tally.issues.add(directory.path, listed.error());
            content.unreadable = true;
            if (directory.id == DiskTree::root.index) fail(listed.error());
        }
        // Checks this worker's own tally after each directory; the joined tallies are checked
        // again when assembleTree() returns.
        if (!fitsInTree(tally.names.size(), tally.files.size())) fail(mac::errorCode(EOVERFLOW));
        auto subdirectories = claimRows(directory, pending, content, tally);
        tally.contents.push_back(content);
        progress_.add(content.fileCount, 1, content.allocated);
        return subdirectories;
    }

    // A further name of a file already counted gets a row with both sizes 0, so that summing rows
    // gives its bytes once. It still raises the file count.
    void addFile(const BulkEntry& entry, NameRange name, DirectoryContent& content, TreeTally& tally) {
        auto state = fileState(entry);
        bool counts = !state.contains(FileState::countedElsewhere);
        auto allocated = counts ? entry.allocatedSize : 0;
        auto logical = counts ? entry.logicalSize : 0;
        tally.files.push_back({name, state, entry.flags, allocated, logical});
        ++content.fileCount;
        content.allocated += allocated;
        content.logical += logical;
        // Adds 1 for a placeholder, 0 otherwise.
        content.cloudFiles += state.contains(FileState::dataless);
    }

    FileState fileState(const BulkEntry& entry) {
        FileState state;
        if (entry.linkCount > 1) {
            state.insert(FileState::hardLink);
            // The set is shared by the workers, so the name that is met first carries the bytes,
            // whichever directory it is in.
            if (!hardLinks_.insert(entry.device, entry.fileID)) state.insert(FileState::countedElsewhere);
        }
        if (entry.isDataless()) state.insert(FileState::dataless);
        if (entry.objectType == mac::ObjectType::link)
            state.insert(FileState::symbolicLink);
        else if (!entry.isFile())
            state.insert(FileState::special);
        return state;
    }

    /// Gives the subdirectories of one directory rows that stand together, behind its own, and returns those to list.
    std::vector<TreeWork> claimRows(const TreeWork& parent, const std::vector<PendingDirectory>& pending,
                                    DirectoryContent& content, TreeTally& tally) {
        std::vector<TreeWork> work;
        if (pending.empty()) return work;
        // One atomic step claims the whole block: with the counter at 10 and 3 subdirectories,
        // this call gets 10 to 12 and the next caller starts at 13.
        auto first = nextDirectoryID_.fetch_add(static_cast<std::int64_t>(pending.size()));
        // Tested while the number still has 64 bits, before the casts below narrow it to 32.
        if (!fitsInTree(0, static_cast<std::size_t>(first) + pending.size())) {
            fail(mac::errorCode(EOVERFLOW));
            return work;
        }
        content.firstChild = static_cast<std::int32_t>(first);
        content.childCount = static_cast<std::int32_t>(pending.size());
        auto id = content.firstChild;
        for (const auto& directory : pending) {
            auto path = mac::joined(parent.path, tally.name(directory.name));
            auto state = directoryState(directory, path, tally);
            // A directory that isn't entered gets a row too, with the reason as its state; the
            // claimed block would have a gap otherwise.
            tally.directories.push_back({id, parent.id, directory.name, directory.flags, state});
            if (state.isEmpty()) work.push_back({std::move(path), id});
            ++id;
        }
        return work;
    }

    /// Why the directory is not entered; empty when it is.
    DirectoryState directoryState(const PendingDirectory& directory, const std::string& path, TreeTally& tally) const {
        // The rules come before the privacy list, and both before the decision, so a mount point
        // on the skip list is reported as skipped by rule. Paths are compared as text with those
        // built from the resolved root, so the sets must spell them the same way.
        if (options_.skippedPaths.contains(path)) {
            tally.ruleSkips.push_back({path, directory.mountStatus});
            return DirectoryState::skippedByRule;
        }
        if (options_.privacyProtectedPaths.contains(path)) {
            tally.privacySkips.push_back(path);
            return DirectoryState::privacyProtected;
        }
        switch (directory.decision) {
        case DirectoryDecision::mountPoint: return DirectoryState::mountPoint;
        case DirectoryDecision::dataless: return DirectoryState::dataless;
        case DirectoryDecision::descend: return {};
        }
        return {};
    }

    /// Ends the scan without a tree.
    void fail(int code) {
        // Zero stands for no failure, so the code must not be 0. If several workers fail, the last
        // code stays.
        failure_ = code;
        queue_.cancel();
    }

    TreeScanner::Result assemble(std::vector<TreeTally> tallies) {
        DiskTree::Contents contents{
            .rootPath = root_, .walkDuration = progress_.elapsed(), .workerCount = queue_.workerCount()};
        // The limit holds again for the joined list: with a limit of 50, six workers may bring 300
        // issues, of which 50 stay.
        IssueTally issues(options_.maxIssuesKept);
        for (auto& tally : tallies) {
            issues.append(std::move(tally.issues));
            std::ranges::move(tally.ruleSkips, std::back_inserter(contents.ruleSkips));
            std::ranges::move(tally.privacySkips, std::back_inserter(contents.privacySkips));
            std::ranges::move(tally.rootEntries, std::back_inserter(contents.rootEntries));
        }
        contents.issues = std::move(issues.kept);
        contents.issueCount = issues.count;
        // Which worker met which path varies from run to run; sorting gives a steady order.
        std::ranges::sort(contents.privacySkips);
        // The counter now stands one past the last row that was claimed.
        auto tree = assembleTree(std::move(tallies), static_cast<std::size_t>(nextDirectoryID_), std::move(contents),
                                 progress_.startedAt());
        if (!tree) return std::unexpected(FileScanError::cannotReadRoot(root_, mac::errorCode(EOVERFLOW)));
        return tree;
    }

    const std::string root_;
    const TreeScanOptions& options_;
    WorkQueue<TreeWork> queue_;
    // Starts behind the root's own row.
    std::atomic<std::int64_t> nextDirectoryID_ = DiskTree::root.index + 1;
    std::atomic<int> failure_ = 0;
    HardLinkSet hardLinks_;
    WalkProgress progress_;
};

} // namespace

// hardware_concurrency() may return 0 when the number is unknown, which becomes 1 here; 16 becomes
// 6.
int TreeScanOptions::defaultWorkerCount() { return std::clamp(int(std::thread::hardware_concurrency()), 1, 6); }

TreeScanner::Result TreeScanner::scan(const std::string& root, ScanProgressHandler progress) const {
    return TreeScanJob(root, options, std::move(progress)).run();
}

} // namespace norvale
