#include "AppChoices.h"

#include <algorithm>
#include <unordered_set>

namespace norvale {

std::optional<AppLock> AppChoices::lock(const InstalledApp& app) const {
    return UninstallRules::appLock(app, environment_.context());
}

bool AppChoices::isMarked(const InstalledApp& app) const {
    return marked_->contains(app.path()) && UninstallRules::allowsFileRemoval(app, environment_.context());
}

void AppChoices::setMarked(const InstalledApp& app, bool isMarked) {
    if (!UninstallRules::allowsFileRemoval(app, environment_.context())) return;
    auto marked = marked_.get();
    isMarked ? void(marked.insert(app.path())) : void(marked.erase(app.path()));
    marked_ = std::move(marked);
}

std::optional<ItemLock> AppChoices::lock(const RelatedItem& item) const {
    return UninstallRules::itemLock(item, marked_, environment_.context());
}

bool AppChoices::canChoose(const RelatedItem& item) const {
    return UninstallRules::isItemRemovable(item, marked_, environment_.context());
}

bool AppChoices::isChosen(const RelatedItem& item) const { return isChosen(item, environment_.context()); }

/// What other apps use, too, stays unless the user says otherwise.
bool AppChoices::isChosen(const RelatedItem& item, const UninstallContext& context) const {
    if (!UninstallRules::isItemRemovable(item, marked_, context)) return false;
    const auto choice = itemChoices_->find(item.path());
    return choice == itemChoices_->end() ? item.isUnshared() : choice->second;
}

void AppChoices::setChosen(const RelatedItem& item, bool isChosen) {
    if (canChoose(item)) itemChoices_.edit([&](auto& choices) { choices[item.path()] = isChosen; });
}

bool AppChoices::isLeftForFinder(const RelatedItem& item) const {
    return UninstallRules::leavesForFinder(lock(item), environment_.context());
}

std::vector<InstalledApp> AppChoices::apps() const {
    const UninstallContext context = environment_.context();
    std::vector<InstalledApp> chosen;
    std::ranges::copy_if(scan_.findings().apps, std::back_inserter(chosen), [&](const InstalledApp& app) {
        return marked_->contains(app.path()) && UninstallRules::allowsFileRemoval(app, context);
    });
    return chosen;
}

std::int64_t AppChoices::bytes() const {
    const UninstallContext context = environment_.context();
    const AppFindings& findings = scan_.findings();
    std::unordered_set<std::string> counted;
    std::int64_t bytes = 0;
    for (const InstalledApp& app : apps()) {
        if (!UninstallRules::appLock(app, context)) bytes += findings.appBytes(app).value_or(0);
        for (const RelatedItem& item : findings.relatedItems(app))
            if (isChosen(item, context) && !UninstallRules::itemLock(item, marked_, context) &&
                counted.insert(item.path()).second)
                bytes += findings.itemBytes(item);
    }
    return bytes;
}

int AppChoices::stayingItemCount() const {
    const UninstallContext context = environment_.context();
    std::unordered_set<std::string> staying;
    for (const InstalledApp& app : apps())
        for (const RelatedItem& item : scan_.findings().relatedItems(app))
            if (!UninstallRules::isItemRemovable(item, marked_, context)) staying.insert(item.path());
    return static_cast<int>(staying.size());
}

UninstallPlan AppChoices::plan() const {
    const UninstallContext context = environment_.context();
    std::vector<UninstallPlanner::Selection> selections;
    for (const InstalledApp& app : apps())
        selections.push_back(selection(app, context));
    UninstallPlan plan = UninstallPlanner::plan(selections, context);
    for (const InstalledApp& app : scan_.findings().apps) {
        const bool stays = std::ranges::find(plan.jobs, app, &UninstallJob::app) == plan.jobs.end();
        if (stays && app.bundleIdentifier) plan.keptIdentifiers.push_back(*app.bundleIdentifier);
    }
    return plan;
}

UninstallPlanner::Selection AppChoices::selection(const InstalledApp& app, const UninstallContext& context) const {
    const AppFindings& findings = scan_.findings();
    UninstallPlanner::Selection chosen{.app = app, .appBytes = findings.appBytes(app).value_or(0)};
    if (const auto found = findings.identifiers.find(app.path()); found != findings.identifiers.end())
        chosen.identifiers = found->second;
    else if (app.bundleIdentifier)
        chosen.identifiers = {*app.bundleIdentifier};
    for (const RelatedItem& item : findings.relatedItems(app)) {
        if (!isChosen(item, context)) continue;
        chosen.items.push_back(item);
        chosen.itemBytes[item.path()] = findings.itemBytes(item);
    }
    return chosen;
}

void AppChoices::clear() {
    marked_ = UninstallRules::AppPaths();
    itemChoices_ = std::map<std::string, bool>();
}

void AppChoices::forgetMissingApps() {
    auto marked = marked_.get();
    std::erase_if(marked, [&](const std::string& path) { return !scan_.findings().app(path); });
    marked_ = std::move(marked);
}

} // namespace norvale
