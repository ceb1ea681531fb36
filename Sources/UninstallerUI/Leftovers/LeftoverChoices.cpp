/*
 * Keeps the ids of marked leftover groups and tests them against the current context and scan
 * whenever someone asks. groups() is the hub: it lets a marked group through if the scan still
 * lists it and at least one of its items can go, and the byte count, the item counts and the check
 * for reinstalled apps start from its result. A mark can thus stay in the set while it counts for
 * nothing.
 */
#include "LeftoverChoices.h"

#include <Text/Lists.h>
#include <Text/Localized.h>
#include <UninstallerKit/LeftoverFinder.h>
#include <UninstallerKit/LeftoverRemover.h>
#include <UninstallerKit/Log.h>
#include <UninstallerKit/UninstallRules.h>

#include <algorithm>

namespace norvale {
namespace {

const UninstallRules::AppPaths noApps;

bool canGo(const RelatedItem& item, const UninstallContext& context) {
    return UninstallRules::isItemRemovable(item, noApps, context);
}

// One item that can go is enough, so a group of three files with two locked ones can still be
// chosen. A group without items can't, as any_of is false for an empty range.
bool canGo(const LeftoverGroup& group, const UninstallContext& context) {
    return std::ranges::any_of(group.items, [&](const RelatedItem& item) { return canGo(item, context); });
}

} // namespace

std::optional<ItemLock> LeftoverChoices::lock(const RelatedItem& item) const {
    return UninstallRules::itemLock(item, noApps, environment_.context());
}

bool LeftoverChoices::canRemove(const RelatedItem& item) const { return canGo(item, environment_.context()); }
bool LeftoverChoices::canRemove(const LeftoverGroup& group) const { return canGo(group, environment_.context()); }

bool LeftoverChoices::isMarked(const LeftoverGroup& group) const {
    return marked_->contains(group.id) && canRemove(group);
}

void LeftoverChoices::setMarked(const LeftoverGroup& group, bool isMarked) {
    // Returns before the notice is cleared, so an ignored call leaves it standing.
    if (!canRemove(group)) return;
    Ids marked = marked_;
    isMarked ? void(marked.insert(group.id)) : void(marked.erase(group.id));
    marked_ = std::move(marked);
    notice_ = std::nullopt;
}

std::vector<LeftoverGroup> LeftoverChoices::groups() const {
    const UninstallContext context = environment_.context();
    std::vector<LeftoverGroup> chosen;
    std::ranges::copy_if(scan_.findings().leftovers, std::back_inserter(chosen), [&](const LeftoverGroup& group) {
        return marked_->contains(group.id) && canGo(group, context);
    });
    return chosen;
}

std::int64_t LeftoverChoices::bytes() const {
    const UninstallContext context = environment_.context();
    std::int64_t bytes = 0;
    // Asks for a lock item by item: a marked group with 30 MB unlocked and 10 MB locked adds 30
    // MB, not 40.
    for (const LeftoverGroup& group : groups())
        for (const RelatedItem& item : group.items)
            if (!UninstallRules::itemLock(item, noApps, context)) bytes += scan_.findings().itemBytes(item);
    return bytes;
}

int LeftoverChoices::finderItemCount() const {
    return static_cast<int>(LeftoverRemover::finderURLs(groups(), environment_.context()).size());
}

// Looks into chosen groups alone. A marked group of five files with two that can't go adds 2; a
// group where nothing can go isn't in groups() and adds 0.
int LeftoverChoices::stayingItemCount() const {
    const UninstallContext context = environment_.context();
    int count = 0;
    for (const LeftoverGroup& group : groups())
        count += static_cast<int>(
            std::ranges::count_if(group.items, [&](const RelatedItem& item) { return !canGo(item, context); }));
    return count;
}

void LeftoverChoices::forgetMissing() {
    Ids marked = marked_;
    // Compares with the scan and not with the locks: a group that is merely locked keeps its mark
    // and counts again once the lock is gone.
    std::erase_if(marked, [&](const std::string& id) { return !scan_.findings().leftover(id); });
    marked_ = std::move(marked);
}

void LeftoverChoices::deselectInstalled(const AppWhereabouts& whereabouts) {
    const auto isInstalled = [&](const std::string& identifier) { return !whereabouts.apps(identifier).empty(); };
    std::vector<std::string> installed;
    // Collects first and erases later, as groups() reads the very marks that are about to change.
    for (const LeftoverGroup& group : groups())
        if (LeftoverFinder::isInstalledAgain(group, isInstalled)) installed.push_back(group.id);
    if (installed.empty()) return;

    Ids marked = marked_;
    for (const std::string& id : installed)
        marked.erase(id);
    marked_ = std::move(marked);
    const std::string names = mac::joinedTexts(installed, ", ");
    notice_ = mac::localized("%@ now belongs to an installed app and was deselected.", names);
    Log::uninstaller.info("Leftovers: now installed, deselected: " + names);
}

} // namespace norvale
