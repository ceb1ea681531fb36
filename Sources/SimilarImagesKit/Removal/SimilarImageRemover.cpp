/*
 * Moves marked photos to the trash, provided that a photo that stays in the group still has the
 * content that was analysed. All groups are planned first, which gives the total for the progress;
 * then one Run carries out the plans in turn and collects everything in its tally. For each group
 * the files are stamped, then read, and the stamps are compared again just before each move. A
 * file that changed or can't be read stays and is reported, while an error of the hasher as a
 * whole ends the removal and leaves the remaining groups untouched.
 */
#include "SimilarImageRemover.h"

#include "Log.h"

#include <CoreKit/LogFormat.h>
#include <SafeDelete/FileStamps.h>
#include <Tasks/Cancellation.h>
#include <Text/Localized.h>

#include <algorithm>
#include <numeric>

#include <fmt/format.h>

namespace norvale {
namespace {

/// Why a photo stays: the journal has these texts in English, the user in his language.
constexpr std::string_view noneWouldStay = "one photo in each group always stays";
constexpr std::string_view keeperChanged = "the photo to keep changed or could not be read";
constexpr std::string_view photoChanged = "changed since the search or could not be read";

} // namespace

std::int64_t SimilarImageRemover::Plan::bytesToCheck() const {
    // Counts the first keeper only, as the others are read just when it fails. Targets of 3 and 4
    // MB with keepers of 5 and 6 MB make 12 MB.
    const std::int64_t keeper = keepers.empty() ? 0 : keepers.front().file.logicalSize;
    return std::accumulate(targets.begin(), targets.end(), keeper,
                           [](std::int64_t bytes, const Item& item) { return bytes + item.file.logicalSize; });
}

std::optional<SimilarImageRemover::Plan> SimilarImageRemover::plan(const SimilarImageGroup& group,
                                                                   const PathSet& marked, bool removesCopies) {
    Plan plan;
    for (const auto& image : group.images()) {
        // A marked photo whose main file must stay becomes a keeper, and none of its copies are
        // removed either.
        if (!marked.contains(image->id()) || !image->file.isRemovable()) {
            plan.keepers.push_back({image->file, image->digest});
            continue;
        }
        // Copies that stay behind aren't entered as keepers. If all photos of a group are marked
        // and removable, the plan has no keeper, and carryOut then moves nothing.
        for (SimilarImageFile& file : image->removableFiles(removesCopies))
            plan.targets.push_back({std::move(file), image->digest});
    }
    if (plan.targets.empty()) return {};
    return plan;
}

/// One removal. A failed read of a single file keeps that file; an error here ends it all.
struct SimilarImageRemover::Run {
    using Result = std::expected<void, ContentHashError>;

    // These refer to the caller's objects, so a Run must not outlive the call of remove.
    const SimilarImageRemover& remover;
    const std::string& root;
    const bool dryRun;
    TrashTally tally = {};

    /// The paths of the items that still hold what was analysed.
    std::expected<PathSet, ContentHashError> intact(std::span<const Item> items) const {
        std::vector<HashRequest> requests;
        for (const Item& item : items)
            requests.push_back(item.file.readRequest());
        const auto outcomes = remover.hasher.hash(requests, HashScope::whole);
        if (!outcomes) return std::unexpected(outcomes.error());
        PathSet paths;
        // Outcomes are matched with items by their place. A file that couldn't be read has no
        // digest and is left out, just like one with other content.
        for (std::size_t i = 0; i < outcomes->size(); ++i)
            if (const auto* digest = (*outcomes)[i].digest(); digest && *digest == items[i].digest)
                paths.insert(items[i].file.path);
        return paths;
    }

    /// Null when no photo that stays is intact. Usually only the first one is read.
    std::expected<const Item*, ContentHashError> intactKeeper(const Plan& plan) const {
        for (const Item& keeper : plan.keepers) {
            const auto paths = intact({&keeper, 1});
            if (!paths) return std::unexpected(paths.error());
            if (!paths->empty()) return &keeper;
        }
        return nullptr;
    }

    void keep(const Item& item, std::string_view reason) {
        tally.addProblem(item.file.path, mac::localized(reason));
        remover.deleter.writeJournal(fmt::format("SIMILAR-KEPT ({}) {}", reason, item.file.path));
    }

    /// Looks at the photo to keep before each move: moving many takes a while, and it must outlast it.
    void move(std::span<const Item> items, const Item& keeper, const FileStamps& stamps) {
        // Has the order of the items, because mayMove gets a place in this list and uses it for
        // both.
        std::vector<TrashTally::File> files;
        for (const Item& item : items)
            files.push_back({item.file.path, item.file.allocatedSize});
        const auto mayMove = [&](std::size_t file, const mac::FileStatus& now) {
            // The keeper is looked at even when the target is fine. If both changed, the keeper is
            // given as the reason.
            const bool isKeeperIntact = stamps.isUnchanged(keeper.file.path);
            if (isKeeperIntact && stamps.isUnchanged(files[file].path, now)) return true;
            keep(items[file], isKeeperIntact ? photoChanged : keeperChanged);
            return false;
        };
        const auto moved = tally.moveToTrash(files, root, dryRun, remover.deleter, mayMove);
        std::vector<SimilarImageFile> gone;
        for (const Item& item : items)
            if (moved.contains(item.file.path)) gone.push_back(item.file);
        // Counts only what was really reported as moved, and all of it in one call, so that clones
        // within the group are recognised as a complete set.
        tally.freedBytes += SimilarImageFile::freedBytes(gone);
    }

    Result carryOut(const Plan& plan) {
        FileStamps stamps;
        // Stamps must be taken before the files are read. Taken afterwards, they would hide a
        // change made between the reading and the stamping.
        for (const auto* items : {&plan.targets, &plan.keepers})
            for (const Item& item : *items)
                stamps.take(item.file.path, item.file.fileID);
        const auto intactTargets = intact(plan.targets);
        if (!intactTargets) return std::unexpected(intactTargets.error());
        const auto keeper = intactKeeper(plan);
        if (!keeper) return std::unexpected(keeper.error());
        // Reading can take long, so a stop is noticed here once more before anything of this group
        // is moved.
        if (mac::isCancelled()) return std::unexpected(ContentHashError{});

        // Counted only after the reading succeeded: targets of a group that was stopped earlier
        // show up as not tried.
        tally.triedCount += std::ssize(plan.targets);
        std::vector<Item> movable;
        for (const Item& target : plan.targets) {
            // Without an intact keeper every target stays, whatever its own state. The reason
            // tells whether all photos were marked or the ones to keep failed the check.
            if (!*keeper)
                keep(target, plan.keepers.empty() ? noneWouldStay : keeperChanged);
            else if (!intactTargets->contains(target.file.path) || !stamps.isUnchanged(target.file.path))
                keep(target, photoChanged);
            else
                movable.push_back(target);
        }
        // The keeper can't be null here, as targets become movable only when there is one.
        if (!movable.empty()) move(movable, **keeper, stamps);
        return {};
    }
};

TrashRemoval SimilarImageRemover::remove(const PathSet& marked, const SimilarGroups& groups, const std::string& root,
                                         bool removesCopies, bool dryRun,
                                         const std::function<void(const TrashRemovalProgress&)>& progress) const {
    std::vector<Plan> plans;
    std::int64_t requested = 0;
    TrashRemovalProgress read;
    for (const auto& group : groups) {
        auto planned = plan(*group, marked, removesCopies);
        // A group without anything to remove counts neither as requested nor in the progress.
        if (!planned) continue;
        requested += std::ssize(planned->targets);
        read.total += planned->bytesToCheck();
        plans.push_back(std::move(*planned));
    }
    // Written before the first move, so the journal shows what was asked for even if the removal
    // ends early.
    deleter.writeJournal(fmt::format("SIMILAR-IMAGES {} files in {} groups from {}{}", requested, plans.size(), root,
                                     dryRun ? " [DRY]" : ""));

    Run run{*this, root, dryRun};
    for (const Plan& planned : plans) {
        const auto result = mac::isCancelled() ? std::unexpected(ContentHashError{}) : run.carryOut(planned);
        // A stop by the user is told apart from a failure: it is logged but not listed as a
        // problem.
        if (!result && result.error().isCancelled()) {
            Log::similarImages.info("Remove stopped by user");
            break;
        }
        if (!result) {
            run.tally.problems.push_back(
                {mac::localized("Photos"), mac::localized("could not be checked safely, so nothing more was moved")});
            Log::similarImages.error(
                fmt::format("Remove stopped: access dates can't be kept ({})", result.error().code));
            // Leaves the loop, not the method, so that files already moved still get into the
            // result.
            break;
        }
        // Adds the planned bytes, not those really read. So the progress ends exactly at the total
        // even if several keepers had to be read.
        read.done += planned.bytesToCheck();
        if (progress) progress(read);
    }
    const TrashTally& tally = run.tally;
    Log::similarImages.info(fmt::format(
        "Remove done: dryRun={} requested={} handled={} frees={} problems={} notTried={}", dryRun, requested,
        tally.handled.size(), LogFormat::bytes(tally.freedBytes), tally.problems.size(), requested - tally.triedCount));
    return tally.finish(dryRun, requested);
}

} // namespace norvale
