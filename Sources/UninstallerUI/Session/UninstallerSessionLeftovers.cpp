/*
 * Lets the user mark leftover groups, checks them once more and removes them. markedLeftovers_
 * holds only group ids, and each use filters them again by what the rules allow at that moment.
 * beginLeftoverRemoval searches the disks for apps that came back, then leftoverStage_ goes from
 * confirming to running to finished, and each step refuses to run from another stage.
 * removeLeftovers stores the report and the history record, and closing the result starts a new
 * scan if something was handled or is left for Finder.
 */
#include "UninstallerSession.h"

#include <SectionKit/DeletionServices.h>
#include <Text/Lists.h>
#include <Text/Localized.h>
#include <UninstallerKit/LeftoverFinder.h>
#include <UninstallerKit/LeftoverRemover.h>
#include <UninstallerKit/Log.h>

#include <algorithm>

namespace norvale {
namespace {

// The rules ask for the paths of the item's app. Leftovers are judged without one, so an empty
// value is passed.
const UninstallRules::AppPaths noApps;

bool isRemovable(const RelatedItem& item, const UninstallContext& context) {
    return UninstallRules::isItemRemovable(item, noApps, context);
}

// One removable item is enough. A group of 4 items with 3 that must stay can be marked, and
// stayingLeftoverItemCount counts those 3.
bool canRemove(const LeftoverGroup& group, const UninstallContext& context) {
    return std::ranges::any_of(group.items, [&](const RelatedItem& item) { return isRemovable(item, context); });
}

/// The groups whose app has come back since the scan.
std::vector<std::string> installedAgain(const std::vector<LeftoverGroup>& groups, const AppWhereabouts& whereabouts) {
    // One app found under an identifier is enough for it to count as installed.
    const auto isInstalled = [&](const std::string& identifier) { return !whereabouts.apps(identifier).empty(); };
    std::vector<std::string> found;
    for (const LeftoverGroup& group : groups)
        if (LeftoverFinder::isInstalledAgain(group, isInstalled)) found.push_back(group.id);
    return found;
}

} // namespace

// Null when nothing or more than one group is selected, and also when findings no longer has the
// selected id.
const LeftoverGroup* UninstallerSession::selectedLeftoverGroup() const {
    return leftoverSelection->size() == 1 ? findings().leftover(*leftoverSelection->begin()) : nullptr;
}

std::optional<ItemLock> UninstallerSession::leftoverItemLock(const RelatedItem& item) const {
    return UninstallRules::itemLock(item, noApps, uninstallContext());
}

bool UninstallerSession::isLeftoverItemRemovable(const RelatedItem& item) const {
    return isRemovable(item, uninstallContext());
}

bool UninstallerSession::canRemoveLeftoverGroup(const LeftoverGroup& group) const {
    return canRemove(group, uninstallContext());
}

// A marked id alone isn't enough: when the rules no longer allow the group, it shows as unmarked
// although its id stays in the set.
bool UninstallerSession::isLeftoverMarked(const LeftoverGroup& group) const {
    return markedLeftovers_->contains(group.id) && canRemoveLeftoverGroup(group);
}

void UninstallerSession::setLeftoverMarked(const LeftoverGroup& group, bool isMarked) {
    // Applies to taking a mark away as well: a group that can't be removed keeps its id in the
    // set, where the filters leave it out.
    if (!canRemoveLeftoverGroup(group)) return;
    // Changed as a copy and assigned whole, so the marks are replaced in one step.
    Paths marked = markedLeftovers_;
    isMarked ? void(marked.insert(group.id)) : void(marked.erase(group.id));
    markedLeftovers_ = std::move(marked);
    leftoverNotice_ = std::nullopt;
}

// Everything that counts, confirms or removes leftovers goes through this list and not through
// markedLeftovers_ itself. The context is made once, so all groups are judged by the same state.
std::vector<LeftoverGroup> UninstallerSession::markedLeftoverGroups() const {
    const UninstallContext context = uninstallContext();
    std::vector<LeftoverGroup> marked;
    std::ranges::copy_if(leftovers(), std::back_inserter(marked), [&](const LeftoverGroup& group) {
        return markedLeftovers_->contains(group.id) && canRemove(group, context);
    });
    return marked;
}

// Counts only items without a lock. A marked group with a free item of 300 bytes and a locked one
// of 200 adds 300.
std::int64_t UninstallerSession::markedLeftoverBytes() const {
    const UninstallContext context = uninstallContext();
    std::int64_t bytes = 0;
    for (const LeftoverGroup& group : markedLeftoverGroups())
        for (const RelatedItem& item : group.items)
            if (!UninstallRules::itemLock(item, noApps, context)) bytes += findings().itemBytes(item);
    return bytes;
}

int UninstallerSession::finderLeftoverItemCount() const {
    return static_cast<int>(LeftoverRemover::finderURLs(markedLeftoverGroups(), uninstallContext()).size());
}

// Counts the items inside marked groups that will not be removed. Groups that can't be removed at
// all aren't in the list and add nothing.
int UninstallerSession::stayingLeftoverItemCount() const {
    const UninstallContext context = uninstallContext();
    int count = 0;
    for (const LeftoverGroup& group : markedLeftoverGroups())
        count += static_cast<int>(
            std::ranges::count_if(group.items, [&](const RelatedItem& item) { return !isRemovable(item, context); }));
    return count;
}

void UninstallerSession::beginLeftoverRemoval() {
    // Waits for the scan to finish with the leftovers, as the groups and their sizes still change
    // until then.
    if (leftoverStage() != LeftoverStage::none || isCheckingLeftovers() || isAnalyzing() || isMeasuringLeftovers())
        return;
    if (markedLeftoverGroups().empty()) return;
    // Set before the task starts, so a second click during the search is refused above.
    isCheckingLeftovers_ = true;
    mac::start([this]() -> mac::Task<> {
        // Searches the disks afresh. The scan's own whereabouts may be old by now, and an app
        // installed since would lose its files.
        const AppWhereabouts whereabouts{co_await mac::onWorker(findKnownApps), access.homeDirectory};
        // Cleared before the checks below, so that no early return leaves it set.
        isCheckingLeftovers_ = false;
        // The user may have gone elsewhere meanwhile, where the question can't be seen.
        const bool isElsewhere = isHistoryPresented || mode != UninstallerMode::leftovers;
        // A scan, an uninstall or a put back may have started during the search. In that case no
        // question is asked, and the marks stay.
        if (isElsewhere || !isFreshnessCheckDue() || !leftoversReady()) co_return;
        // Others may have been marked while the disks were searched.
        const auto again = installedAgain(markedLeftoverGroups(), whereabouts);
        if (!again.empty()) deselect(again);
        // Asked again because deselect may have taken the last mark. Then there is nothing to
        // confirm, and deselect has already told the user.
        if (!markedLeftoverGroups().empty()) leftoverStage_ = LeftoverStage::confirming;
    });
}

void UninstallerSession::deselect(const std::vector<std::string>& installedAgain) {
    Paths marked = markedLeftovers_;
    for (const std::string& id : installedAgain)
        marked.erase(id);
    markedLeftovers_ = std::move(marked);
    const std::string names = mac::joinedTexts(installedAgain, ", ");
    const std::string notice = mac::localized("%@ now belongs to an installed app and was deselected.", names);
    leftoverNotice_ = notice;
    Log::uninstaller.info("Leftovers: now installed, deselected: " + names);
    // With some groups still marked, the notice in the list is enough, and the confirmation
    // follows. Only when none are left does the user get a separate message that nothing was
    // removed.
    if (markedLeftoverGroups().empty())
        attentionNotice =
            ModuleNoticeText{.title = mac::localized("Nothing was removed"),
                             .message = mac::localized("%@ Select other leftovers, then try again.", notice)};
}

void UninstallerSession::dismissLeftoverConfirmation() {
    if (leftoverStage() == LeftoverStage::confirming) leftoverStage_ = LeftoverStage::none;
}

// The stage changes before the task starts, so a second confirmation does nothing. The groups are
// handed over as a copy, and later changes to the marks don't reach this run.
void UninstallerSession::confirmLeftoverRemoval(bool dryRun) {
    if (leftoverStage() != LeftoverStage::confirming) return;
    leftoverStage_ = LeftoverStage::running;
    mac::start(removeLeftovers(markedLeftoverGroups(), dryRun));
}

mac::Task<> UninstallerSession::removeLeftovers(std::vector<LeftoverGroup> groups, bool dryRun) {
    const UninstallContext context = uninstallContext();
    // A dry run gets no recorder, so nothing of it is written to the history. In a real run the
    // recorder has the planned record before the first item is removed.
    const auto recorder =
        dryRun ? nullptr
               : std::make_shared<UninstallRecorder>(historyStore_, LeftoverRemover::historyRecord(groups, context));
    const LeftoverRemover remover{.homeDeleter =
                                      DeletionServices::makeDeleter(DeletionScope::Home{access.homeDirectory}),
                                  .helper = helper ? helper->makeOperations() : nullptr,
                                  .services = serviceStopper(),
                                  .recorder = recorder};
    // The remover needs bytes only, so the measured sizes are reduced to a plain map, which is
    // then moved into the run.
    LeftoverRemover::Sizes sizes;
    for (const auto& [path, size] : findings().itemSizes)
        sizes[path] = size.bytes;

    const auto date = mac::now();
    LeftoverReport report =
        co_await remover.run(std::move(groups), context, std::move(sizes), dryRun, DeletionServices::runningApps());
    const auto record = report.historyRecord(date);
    // The recorder is null in a dry run, so this relies on such a report giving no record.
    if (record) history_ = recorder->finish(*record);
    // Cleared when there is no record, so that it doesn't point to an earlier removal.
    lastLeftoverRecordID_ = record ? std::optional(recorder->id()) : std::nullopt;
    leftoverReport_ = std::move(report);
    // Set last, when the report and the record id are in place for the result.
    leftoverStage_ = LeftoverStage::finished;
}

void UninstallerSession::dismissLeftoverResult() {
    if (leftoverStage() != LeftoverStage::finished || isRestoring()) return;
    leftoverStage_ = LeftoverStage::none;
    const auto& report = leftoverReport();
    // After a dry run, or when nothing was handled and nothing is left for Finder, the marks stay
    // for another try. Otherwise the findings are out of date: the marks are emptied and a scan
    // follows.
    if (!report || report->dryRun || (report->handledCount() == 0 && report->finderURLs.empty())) return;
    markedLeftovers_ = Paths();
    scan();
}

} // namespace norvale
