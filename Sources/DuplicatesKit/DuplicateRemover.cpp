/*
 * Turns the chosen paths into one plan per group and carries the plans out one after another. For
 * a plan it stamps the group's files, compares the contents of targets and keepers, and hands the
 * copies that still match to the tally, which moves them to the Trash. Every step adds to the
 * counts and to the tally that the job holds, so a job is built for one run and its result is read
 * at the end. A failed comparison or a cancel ends the whole run, but what earlier groups did
 * stays in the result.
 */
#include "DuplicateRemover.h"

#include "CopyComparison.h"
#include "Log.h"

#include <CoreKit/LogFormat.h>
#include <SafeDelete/FileStamps.h>
#include <Tasks/Cancellation.h>
#include <Text/Localized.h>

#include <fmt/format.h>

namespace norvale {
namespace {

/// Moving a file takes about as long as reading this much. With many small copies it is most of the work.
constexpr std::int64_t bytesPerMove = 1 << 20;

/// What to do with one group.
struct Plan {
    const DuplicateGroup* group;
    CopyComparison::Files targets, keepers;

    /// One keeper is read with the targets.
    std::int64_t bytesToRead() const { return (std::ssize(targets) + 1) * group->size(); }
    // Two targets of 3 MiB give (2 + 1) * 3 = 9 MiB to read, and with 1 MiB for each move 11 MiB
    // of work.
    std::int64_t work() const { return bytesToRead() + std::ssize(targets) * bytesPerMove; }
};

std::vector<Plan> makePlans(const std::set<std::string>& paths, const DuplicateScan& scan) {
    std::vector<Plan> plans;
    for (const DuplicateGroup& group : scan.groups) {
        // The plan points into the scan, so the scan must outlive the job.
        Plan plan{.group = &group};
        // A locked file becomes a keeper even when its path was asked for.
        for (const DuplicateFile* file : group.files())
            (!file->lock && paths.contains(file->path) ? plan.targets : plan.keepers).push_back(file);
        // Groups without a target are dropped here, so paths that are locked or in no group don't
        // enter the requested count.
        if (!plan.targets.empty()) plans.push_back(std::move(plan));
    }
    return plans;
}

class RemovalJob {
public:
    RemovalJob(const DuplicateRemover& remover, const std::set<std::string>& paths, const DuplicateScan& scan,
               bool dryRun, const std::function<void(const TrashRemovalProgress&)>& progress) :
        remover_(remover), root_(scan.root), dryRun_(dryRun), progress_(progress), plans_(makePlans(paths, scan)) {
        for (const Plan& plan : plans_) {
            requestedCount_ += std::ssize(plan.targets);
            totalBytes_ += plan.bytesToRead();
            totalWork_ += plan.work();
        }
    }

    TrashRemoval run() {
        remover_.deleter.writeJournal(fmt::format("DUPLICATES {} files in {} groups from {}{}", requestedCount_,
                                                  plans_.size(), root_, dryRun_ ? " [DRY]" : ""));
        for (const Plan& plan : plans_) {
            // An error stops the loop instead of skipping to the next group.
            if (auto done = remove(plan); !done) {
                noteStop(done.error());
                break;
            }
            // The full share of the group is added even when some of its copies were kept;
            // otherwise the progress could not reach its end.
            finishedWork_ += plan.work();
        }
        const TrashRemoval result = tally_.finish(dryRun_, requestedCount_);
        Log::duplicates.info(fmt::format("Remove done: dryRun={} requested={} handled={} frees={} problems={} "
                                         "notTried={}",
                                         dryRun_, requestedCount_, result.handledPaths.size(),
                                         LogFormat::bytes(result.freedBytes), result.problems.size(),
                                         result.notTriedCount));
        return result;
    }

private:
    std::expected<void, ContentHashError> remove(const Plan& plan) {
        if (mac::isCancelled()) return std::unexpected(ContentHashError{});
        // The stamps must come before the comparison. Taken afterwards, they would miss a change
        // made while the contents were read.
        FileStamps stamps;
        for (const DuplicateFile* file : plan.group->files())
            stamps.take(file->path, file->fileID);
        const auto compared = CopyComparison::of(plan.targets, plan.keepers, remover_.hasher,
                                                 [this](std::int64_t bytes) { report(bytes); });
        if (!compared) return std::unexpected(compared.error());
        if (mac::isCancelled()) return std::unexpected(ContentHashError{});

        // Counted only after the comparison went through, so the targets of a group that was
        // cancelled or failed don't count as tried. Refused ones do.
        tally_.triedCount += std::ssize(plan.targets);
        for (const auto& [file, reason] : compared->refused)
            keep(*file, reason);
        if (!compared->verified.empty()) move(*compared, stamps, plan);
        return {};
    }

    /// `work` is what was done for the group at hand.
    void report(std::int64_t work) const {
        if (!progress_) return;
        // Work includes the moves, but the handler is told bytes to read, so the share is scaled.
        // With 9 MiB to read and 11 MiB of work, having read everything shows as 9 / 11 * 9, about
        // 7.4 MiB. The divisor isn't zero: a plan has at least one target and so at least one
        // move.
        const double share = double(finishedWork_ + work) / double(totalWork_);
        progress_({std::int64_t(share * double(totalBytes_)), totalBytes_});
    }

    void move(const CopyComparison& compared, const FileStamps& stamps, const Plan& plan) {
        CopyComparison::Files copies;
        std::vector<TrashTally::File> files;
        for (const DuplicateFile* copy : compared.verified) {
            // Equal contents prove nothing when both paths lead to one file, so this is tested
            // before the stamps.
            if (stamps.areOneFile(copy->path, compared.keeper->path)) {
                keep(*copy, KeptReason::lastCopy);
            } else if (!stamps.isUnchanged(copy->path)) {
                keep(*copy, KeptReason::copyChanged);
            } else {
                // Both lists grow together, so that the index given to mayMove fits either.
                copies.push_back(copy);
                files.push_back({copy->path, copy->allocatedSize});
            }
        }
        // Once more before each move: moving many takes a while, and the copy to keep must outlast it.
        const auto mayMove = [&](std::size_t file, const mac::FileStatus& now) {
            report(plan.bytesToRead() + std::int64_t(file + 1) * bytesPerMove);
            // The keeper's state decides the reason: when both files changed, the keeper is named.
            // As long as it differs from its stamp, the remaining copies of the group stay too.
            const bool isKeeperUnchanged = stamps.isUnchanged(compared.keeper->path);
            if (isKeeperUnchanged && stamps.isUnchanged(files[file].path, now)) return true;
            keep(*copies[file], isKeeperUnchanged ? KeptReason::copyChanged : KeptReason::keeperChanged);
            return false;
        };
        const auto moved = tally_.moveToTrash(files, root_, dryRun_, remover_.deleter, mayMove);
        const auto all = plan.group->files();
        // The group works out the space, because clones that share storage would be counted too
        // often if sizes were added up. The place is an index into the group's files, the same
        // order as in `all`.
        tally_.freedBytes +=
            plan.group->freedBytes([&](std::size_t place) { return moved.contains(all[place]->path); });
    }

    // The result gets the reason in the user's language, the journal gets the key as it is.
    void keep(const DuplicateFile& file, std::string_view reason) {
        tally_.addProblem(file.path, mac::localized(reason));
        remover_.deleter.writeJournal(fmt::format("DUPLICATE-KEPT ({}) {}", reason, file.path));
    }

    void noteStop(const ContentHashError& error) {
        // A cancel is the user's own wish, so it is logged but not listed as a problem.
        if (error.isCancelled()) return Log::duplicates.info("Remove stopped by user");
        tally_.addProblem(mac::localized("Files"),
                          mac::localized("could not be compared safely, so nothing more was moved"));
        Log::duplicates.error(fmt::format("Remove stopped: access dates can't be preserved ({})", error.code));
    }

    // The references point to the caller's arguments, so the job must not outlive the call that
    // made it.
    const DuplicateRemover& remover_;
    const std::string& root_;
    const bool dryRun_;
    const std::function<void(const TrashRemovalProgress&)>& progress_;
    const std::vector<Plan> plans_;
    std::int64_t requestedCount_ = 0, totalBytes_ = 0, totalWork_ = 0, finishedWork_ = 0;
    TrashTally tally_;
};

} // namespace

TrashRemoval DuplicateRemover::remove(const std::set<std::string>& paths, const DuplicateScan& scan, bool dryRun,
                                      const std::function<void(const TrashRemovalProgress&)>& progress) const {
    return RemovalJob(*this, paths, scan, dryRun, progress).run();
}

} // namespace norvale
