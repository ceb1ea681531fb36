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

/// What to do with one group.
struct Plan {
    const DuplicateGroup* group;
    CopyComparison::Files targets, keepers;

    /// One keeper is read with the targets.
    std::int64_t bytesToRead() const { return (std::ssize(targets) + 1) * group->size(); }
};

std::vector<Plan> makePlans(const std::set<std::string>& paths, const DuplicateScan& scan) {
    std::vector<Plan> plans;
    for (const DuplicateGroup& group : scan.groups) {
        Plan plan{.group = &group};
        for (const DuplicateFile* file : group.files())
            (!file->lock && paths.contains(file->path) ? plan.targets : plan.keepers).push_back(file);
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
        }
    }

    TrashRemoval run() {
        remover_.deleter.writeJournal(fmt::format("DUPLICATES {} files in {} groups from {}{}", requestedCount_,
                                                  plans_.size(), root_, dryRun_ ? " [DRY]" : ""));
        for (const Plan& plan : plans_) {
            if (auto done = remove(plan); !done) {
                noteStop(done.error());
                break;
            }
            finishedBytes_ += plan.bytesToRead();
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
        FileStamps stamps;
        for (const DuplicateFile* file : plan.group->files())
            stamps.take(file->path);
        HashProgressHandler report;
        if (progress_) report = [this](std::int64_t bytes) { progress_({finishedBytes_ + bytes, totalBytes_}); };
        const auto compared = CopyComparison::of(plan.targets, plan.keepers, remover_.hasher, report);
        if (!compared) return std::unexpected(compared.error());
        if (mac::isCancelled()) return std::unexpected(ContentHashError{});

        tally_.triedCount += std::ssize(plan.targets);
        for (const auto& [file, reason] : compared->refused)
            keep(*file, reason);
        if (!compared->verified.empty()) move(*compared, stamps, *plan.group);
        return {};
    }

    void move(const CopyComparison& compared, const FileStamps& stamps, const DuplicateGroup& group) {
        CopyComparison::Files copies;
        std::vector<TrashTally::File> files;
        for (const DuplicateFile* copy : compared.verified) {
            if (stamps.areOneFile(copy->path, compared.keeper->path)) {
                keep(*copy, KeptReason::lastCopy);
            } else if (!stamps.isUnchanged(copy->path)) {
                keep(*copy, KeptReason::copyChanged);
            } else {
                copies.push_back(copy);
                files.push_back({copy->path, copy->allocatedSize});
            }
        }
        // Once more before each move: moving many takes a while, and the copy to keep must outlast it.
        const auto mayMove = [&](std::size_t file, const mac::FileStatus& now) {
            const bool isKeeperUnchanged = stamps.isUnchanged(compared.keeper->path);
            if (isKeeperUnchanged && stamps.isUnchanged(files[file].path, now)) return true;
            keep(*copies[file], isKeeperUnchanged ? KeptReason::copyChanged : KeptReason::keeperChanged);
            return false;
        };
        const auto moved = tally_.moveToTrash(files, root_, dryRun_, remover_.deleter, mayMove);
        const auto all = group.files();
        tally_.freedBytes += group.freedBytes([&](std::size_t place) { return moved.contains(all[place]->path); });
    }

    void keep(const DuplicateFile& file, std::string_view reason) {
        tally_.addProblem(file.path, mac::localized(reason));
        remover_.deleter.writeJournal(fmt::format("DUPLICATE-KEPT ({}) {}", reason, file.path));
    }

    void noteStop(const ContentHashError& error) {
        if (error.isCancelled()) return Log::duplicates.info("Remove stopped by user");
        tally_.addProblem(mac::localized("Files"),
                          mac::localized("could not be compared safely, so nothing more was moved"));
        Log::duplicates.error(fmt::format("Remove stopped: access dates can't be preserved ({})", error.code));
    }

    const DuplicateRemover& remover_;
    const std::string& root_;
    const bool dryRun_;
    const std::function<void(const TrashRemovalProgress&)>& progress_;
    const std::vector<Plan> plans_;
    std::int64_t requestedCount_ = 0, totalBytes_ = 0, finishedBytes_ = 0;
    TrashTally tally_;
};

} // namespace

TrashRemoval DuplicateRemover::remove(const std::set<std::string>& paths, const DuplicateScan& scan, bool dryRun,
                                      const std::function<void(const TrashRemovalProgress&)>& progress) const {
    return RemovalJob(*this, paths, scan, dryRun, progress).run();
}

} // namespace norvale
