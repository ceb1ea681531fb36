/*
 * Answers which apps and files an uninstall would take, from two stored things: the paths of the
 * marked apps and the user's choices per file path. Both are read through UninstallRules with a
 * context built from the current access and helper state, so a stored mark or choice counts only
 * while the rules allow it. The totals start from appsToUninstall() and go on to the related items
 * of those apps. Methods that loop build the context before the loop instead of once per app or
 * file.
 */
#include "UninstallerSession.h"

#include <Services/Bundle.h>
#include <Text/Localized.h>

#include <algorithm>
#include <unordered_set>

namespace norvale {

UninstallContext UninstallerSession::uninstallContext() const {
    UninstallContext context{.home = access.homeDirectory,
                             .isSandboxed = access.needsFolderGrants(),
                             .fullDiskAccessDenied = access.fullDiskAccess() == FullDiskAccessState::denied,
                             .ownBundle = mac::Bundle::main().path()};
    // Outside the sandbox this is true whatever the grant says; inside it, only a granted state
    // counts.
    context.hasApplicationsAccess = !context.isSandboxed || access.applicationsAccess() == HomeAccessState::granted;
    if (helper) context.helper = helper->isHelperReady() ? HelperOption::ready : HelperOption::notReady;
    return context;
}

std::optional<AppLock> UninstallerSession::appLock(const InstalledApp& app) const {
    return UninstallRules::appLock(app, uninstallContext());
}

std::optional<ItemLock> UninstallerSession::itemLock(const RelatedItem& item) const {
    return UninstallRules::itemLock(item, markedApps_, uninstallContext());
}

bool UninstallerSession::isAppMarked(const InstalledApp& app) const {
    // The mark alone isn't enough: a path can stay in the set after its app stopped being
    // removable, and counts again once the rules allow it.
    return markedApps_->contains(app.path()) && UninstallRules::allowsFileRemoval(app, uninstallContext());
}

void UninstallerSession::setAppMarked(const InstalledApp& app, bool isMarked) {
    if (!UninstallRules::allowsFileRemoval(app, uninstallContext())) return;
    auto marked = markedApps_.get();
    // insert and erase return different types, so both are cast to void to fit one conditional
    // expression.
    isMarked ? void(marked.insert(app.path())) : void(marked.erase(app.path()));
    markedApps_ = std::move(marked);
}

bool UninstallerSession::isItemChoosable(const RelatedItem& item) const {
    return UninstallRules::isItemRemovable(item, markedApps_, uninstallContext());
}

bool UninstallerSession::isLeftForFinder(const RelatedItem& item) const {
    return UninstallRules::leavesForFinder(itemLock(item), uninstallContext());
}

bool UninstallerSession::isItemChosen(const RelatedItem& item) const { return isItemChosen(item, uninstallContext()); }

/// What other apps use, too, stays unless the user says otherwise.
bool UninstallerSession::isItemChosen(const RelatedItem& item, const UninstallContext& context) const {
    if (!UninstallRules::isItemRemovable(item, markedApps_, context)) return false;
    const auto choice = itemChoices_->find(item.path());
    // Without an entry the default decides: a file of one app is chosen, a shared one isn't. An
    // entry wins both ways.
    return choice == itemChoices_->end() ? item.isUnshared() : choice->second;
}

void UninstallerSession::setItemChosen(const RelatedItem& item, bool isChosen) {
    // Stores false as well instead of erasing the entry, since an unshared file without an entry
    // would count as chosen again.
    if (isItemChoosable(item)) itemChoices_.edit([&](auto& choices) { choices[item.path()] = isChosen; });
}

std::string UninstallerSession::finderStepText() {
    return mac::localized("Norvale can't move this file. After uninstalling, you move it to the Trash in Finder.");
}

std::string UninstallerSession::itemChoiceHelp(const RelatedItem& item) const {
    // Comes before the lock's own explanation, because a file left for Finder can have a lock,
    // too.
    if (isLeftForFinder(item)) return finderStepText();
    const auto lock = itemLock(item);
    return lock ? lock->explanation() : mac::localized("Remove this file together with the app");
}

std::vector<InstalledApp> UninstallerSession::appsToUninstall() const {
    const UninstallContext context = uninstallContext();
    std::vector<InstalledApp> chosen;
    std::ranges::copy_if(apps(), std::back_inserter(chosen), [&](const InstalledApp& app) {
        return markedApps_->contains(app.path()) && UninstallRules::allowsFileRemoval(app, context);
    });
    return chosen;
}

// Adds up what would really go. Two marked apps of 100 and 50 bytes that share one chosen file of
// 30 give 180, not 210, because a path counts once.
std::int64_t UninstallerSession::selectedUninstallBytes() const {
    const UninstallContext context = uninstallContext();
    std::unordered_set<std::string> counted;
    std::int64_t bytes = 0;
    for (const InstalledApp& app : appsToUninstall()) {
        const auto size = findings().appSizes.find(app.path());
        // An app can be locked and still allow the removal of its files; then its bundle adds
        // nothing, but its files do.
        const bool stays = UninstallRules::appLock(app, context).has_value();
        if (size != findings().appSizes.end() && !stays) bytes += size->second;
        for (const RelatedItem& item : relatedItems(app))
            if (isItemChosen(item, context) && !UninstallRules::itemLock(item, markedApps_, context) &&
                counted.insert(item.path()).second)
                bytes += findings().itemBytes(item);
    }
    return bytes;
}

// Counts the files that the rules hold back, not those the user unchecked. A path listed under
// several apps counts once.
int UninstallerSession::stayingItemCount() const {
    const UninstallContext context = uninstallContext();
    std::unordered_set<std::string> staying;
    for (const InstalledApp& app : appsToUninstall())
        for (const RelatedItem& item : relatedItems(app))
            if (!UninstallRules::isItemRemovable(item, markedApps_, context)) staying.insert(item.path());
    return static_cast<int>(staying.size());
}

} // namespace norvale
