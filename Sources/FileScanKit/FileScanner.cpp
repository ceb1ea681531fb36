/*
 * Adds up file counts and bytes below a root, with one sum for each entry kept from the root's own
 * listing. ScanJob lists the root first, which fixes the items and their indexes; the directories
 * among them then go to a queue that several workers empty and refill. A worker keeps its sums in
 * a WorkerTally of its own under the item's index, so the items need no lock, and run() adds them
 * up after the workers have returned. The queue, the progress and the set of hard links are shared
 * between the workers.
 */
#include "FileScanner.h"

#include "CloneInfo.h"
#include "DirectoryLister.h"
#include "HardLinkSet.h"
#include "IssueTally.h"
#include "WalkProgress.h"
#include "WorkQueue.h"

#include <Files/Attributes.h>
#include <Tasks/Cancellation.h>
#include <algorithm>
#include <fnmatch.h>
#include <numeric>
#include <unordered_map>

namespace norvale {
namespace {

/// A directory to list, and the item of the root that it belongs to.
struct DirectoryWork {
    std::string path;
    std::size_t itemIndex;
};

struct ItemTally {
    SizeTotals totals;
    FreedSpace freed;

    void add(const ItemTally& other) {
        totals.add(other.totals);
        freed.merge(other.freed);
    }
};

struct WorkerTally {
    std::unordered_map<std::size_t, ItemTally> items; // by their index; most workers see only some
    IssueTally issues;
    std::int64_t skippedMountPoints = 0;
    std::int64_t skippedDataless = 0;

    /// Whether the directory is to be listed; counts it otherwise.
    bool decide(const BulkEntry& directory) {
        switch (directory.directoryDecision()) {
        case DirectoryDecision::descend: return true;
        case DirectoryDecision::mountPoint: ++skippedMountPoints; return false;
        case DirectoryDecision::dataless: ++skippedDataless; return false;
        }
        // For a value that no case names: such a directory stays closed and uncounted.
        return false;
    }
};

/// Bytes that go with this file alone, as far as it shares only some of its blocks with clones.
std::int64_t privateSize(const BulkEntry& file, const std::string& directory) {
    // Without the flag the whole size is the file's own, and the extra read is spared.
    if (!(file.extendedFlags & mac::ExtendedFlags::mayShareBlocks)) return file.allocatedSize;
    auto clone = CloneInfo::read(mac::joined(directory, file.name));
    // When the clone information can't be had, the full size is used.
    return clone ? clone->freedBytes(file.allocatedSize) : file.allocatedSize;
}

// Books a file as data with several owners or as private bytes. Hard links are asked about first,
// so a clone with several names counts by its names. If 2 of a file's 3 names lie below the item,
// addOwner runs twice, ownersHere is 2 of 3, and FreedSpace::bytes() leaves the data out.
void addFreedSpace(FreedSpace& freed, const BulkEntry& file, const std::string& directory) {
    auto device = static_cast<std::int32_t>(file.device);
    // A clone whose reference count is 1 has no other owner, so it goes the private way.
    bool isWholeClone =
        (file.extendedFlags & mac::ExtendedFlags::sharesAllBlocks) != 0 && file.cloneReferenceCount >= 2;
    if (file.linkCount > 1)
        freed.addOwner({device, false, file.fileID}, file.linkCount, privateSize(file, directory));
    else if (isWholeClone)
        freed.addOwner({device, true, file.cloneID}, file.cloneReferenceCount, file.allocatedSize);
    else
        freed.privateBytes += privateSize(file, directory);
}

// The extended attributes are asked for only when freed space is wanted; the functions above that
// read them run under the same option.
mac::BulkRequest request(const ScanOptions& options) {
    auto request = sizeAttributes;
    if (options.measuresFreedSpace)
        request.extended =
            mac::ExtendedAttribute::cloneID | mac::ExtendedAttribute::flags | mac::ExtendedAttribute::cloneCount;
    return request;
}

// Serves a single scan, as report() moves the items out.
class ScanJob {
public:
    ScanJob(const std::string& root, const ScanOptions& options, ScanProgressHandler progress) :
        root_(resolvedRoot(root)),
        options_(options),
        queue_(options.workerCount),
        progress_(options.progressInterval, std::move(progress)) {}

    std::expected<ScanReport, FileScanError> run() {
        // Registered before the root is listed, so that a cancel during that listing reaches the
        // queue too.
        mac::CancelHandler cancelHandler([this] { queue_.cancel(); });
        if (auto listed = listRoot(); !listed)
            return std::unexpected(FileScanError::cannotReadRoot(root_, listed.error()));
        // A root without directories to enter needs no workers.
        if (!rootWork_.empty()) {
            queue_.push(std::move(rootWork_));
            for (auto& tally : queue_.runWorkers([this] { return work(); }))
                add(std::move(tally));
        }
        // After a cancel the sums are incomplete and are dropped; a default FileScanError means
        // cancelled.
        if (queue_.isCancelled()) return std::unexpected(FileScanError{});
        return report();
    }

private:
    std::expected<void, int> listRoot() {
        DirectoryLister lister(request(options_));
        // The order of the tests matters: a skipped name is counted even if isLeftOut would refuse
        // it too, and an unreadable entry that is skipped or left out raises no issue. decide()
        // comes last and counts the directories that it refuses.
        auto listed = lister.list(root_, queue_, [&](const BulkEntry& entry) {
            if (isSkipped(entry.name))
                ++skippedRootEntries_;
            else if (options_.isLeftOut && options_.isLeftOut(std::string(entry.name)))
                return;
            else if (entry.error != 0)
                tally_.issues.add(mac::joined(root_, entry.name), entry.error);
            else if (!entry.isDirectory() || tally_.decide(entry))
                addRootItem(entry);
        });
        // Workers report what they find further down, so the root's own entries go into the
        // progress here.
        SizeTotals sum;
        for (const auto& item : items_)
            sum.add(item.totals);
        progress_.add(sum.fileCount, sum.directoryCount, sum.allocatedBytes);
        return listed;
    }

    // With flags 0, case matters and a wildcard also matches a leading dot: "*.tmp" takes in
    // ".tmp".
    bool isSkipped(std::string_view name) const {
        return std::ranges::any_of(options_.skippedRootNames, [&](const std::string& pattern) {
            return ::fnmatch(pattern.c_str(), std::string(name).c_str(), 0) == 0;
        });
    }

    void addRootItem(const BulkEntry& entry) {
        auto path = mac::joined(root_, entry.name);
        ItemTally tally;
        if (entry.isDirectory()) {
            tally.totals.directoryCount = 1;
            // The size before push_back is the index that the item is about to get: with 2 items
            // present, the work carries index 2.
            rootWork_.push_back({path, items_.size()});
        } else {
            addFile(tally, entry, root_);
        }
        items_.push_back({std::move(path), entry.isDirectory(), tally.totals, entry.fileID});
        // Set even while it is still empty, because add() dereferences it later under the same
        // option.
        if (options_.measuresFreedSpace) items_.back().freedSpace = std::move(tally.freed);
    }

    /// Every name counts as a file; the bytes count with the first.
    void addFile(ItemTally& tally, const BulkEntry& file, const std::string& directory) {
        // Has to come before the early return below: freed space must see each name to count the
        // owners.
        if (options_.measuresFreedSpace) addFreedSpace(tally.freed, file, directory);
        ++tally.totals.fileCount;
        // Files with one name stay out of the shared set and its lock. A 4096-byte file with 3
        // names gives 3 files and 4096 bytes, which go to the item whose name is met first.
        if (file.linkCount > 1 && !hardLinks_.insert(file.device, file.fileID)) return;
        tally.totals.logicalBytes += file.logicalSize;
        tally.totals.allocatedBytes += file.allocatedSize;
    }

    WorkerTally work() {
        WorkerTally tally{.issues = IssueTally(options_.maxIssuesKept)};
        DirectoryLister lister(request(options_));
        while (auto directory = queue_.next()) {
            // Subdirectories go in before their parent is finished; the other way round the queue
            // could look done while work is still to come.
            queue_.push(list(*directory, lister, tally));
            queue_.finishItem();
        }
        return tally;
    }

    std::vector<DirectoryWork> list(const DirectoryWork& directory, DirectoryLister& lister, WorkerTally& tally) {
        std::vector<DirectoryWork> subdirectories;
        ItemTally found;
        auto listed = lister.list(directory.path, queue_, [&](const BulkEntry& entry) {
            if (entry.error != 0) {
                tally.issues.add(mac::joined(directory.path, entry.name), entry.error);
            } else if (!entry.isDirectory()) {
                addFile(found, entry, directory.path);
            } else if (tally.decide(entry)) {
                // Counted on sight, so a directory that later can't be listed is in the totals
                // too.
                ++found.totals.directoryCount;
                subdirectories.push_back({mac::joined(directory.path, entry.name), directory.itemIndex});
            }
        });
        // A failure is only noted; what was found before it still counts.
        if (!listed) tally.issues.add(directory.path, listed.error());
        tally.items[directory.itemIndex].add(found);
        progress_.add(found.totals.fileCount, found.totals.directoryCount, found.totals.allocatedBytes);
        return subdirectories;
    }

    /// Adds what a worker found to the root's own.
    void add(WorkerTally worker) {
        for (auto& [index, tally] : worker.items) {
            items_[index].totals.add(tally.totals);
            if (options_.measuresFreedSpace) items_[index].freedSpace->merge(tally.freed);
        }
        // The root's issues are in the list already; those of the workers fill the room that is
        // left.
        tally_.issues.append(std::move(worker.issues));
        tally_.skippedMountPoints += worker.skippedMountPoints;
        tally_.skippedDataless += worker.skippedDataless;
    }

    ScanReport report() {
        ScanReport report{.root = root_,
                          .issues = std::move(tally_.issues.kept),
                          .issueCount = tally_.issues.count,
                          .skippedMountPoints = tally_.skippedMountPoints,
                          .skippedDatalessDirectories = tally_.skippedDataless,
                          .skippedRootEntries = skippedRootEntries_,
                          .workerCount = queue_.workerCount()};
        // Makes the value present even for a root without items.
        if (options_.measuresFreedSpace) report.freedSpace.emplace();
        report.items.reserve(items_.size());
        for (auto index : largestFirst()) {
            auto& item = report.items.emplace_back(std::move(items_[index]));
            report.totals.add(item.totals);
            // Merging joins owners across items: a file with 2 names in two items is freed by
            // neither alone, but its bytes count in the report's total.
            if (item.freedSpace) report.freedSpace->merge(*item.freedSpace);
        }
        report.duration = progress_.elapsed();
        return report;
    }

    // The size is negated to sort downwards, and the index settles ties: sizes 5, 9, 5 give the
    // order 1, 0, 2.
    std::vector<std::size_t> largestFirst() const {
        std::vector<std::size_t> order(items_.size());
        std::iota(order.begin(), order.end(), 0);
        std::ranges::sort(order, {},
                          [&](auto index) { return std::pair(-items_[index].totals.allocatedBytes, index); });
        return order;
    }

    const std::string root_;
    const ScanOptions& options_;
    WorkQueue<DirectoryWork> queue_;
    HardLinkSet hardLinks_;
    WalkProgress progress_;

    // What the root's own listing gave; what the workers found is added at the end.
    std::vector<ScanItem> items_;
    std::vector<DirectoryWork> rootWork_;
    // Takes its limit from options_, so it must be declared after it.
    WorkerTally tally_{.issues = IssueTally(options_.maxIssuesKept)};
    std::int64_t skippedRootEntries_ = 0;
};

} // namespace

void SizeTotals::add(const SizeTotals& other) {
    fileCount += other.fileCount;
    directoryCount += other.directoryCount;
    logicalBytes += other.logicalBytes;
    allocatedBytes += other.allocatedBytes;
}

// The job keeps a reference to the options, which stay valid because it lives within this one
// call.
std::expected<ScanReport, FileScanError> FileScanner::scan(const std::string& root,
                                                           ScanProgressHandler progress) const {
    return ScanJob(root, options, std::move(progress)).run();
}

} // namespace norvale
