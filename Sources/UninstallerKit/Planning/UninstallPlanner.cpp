/*
 * Turns the user's selection into a plan of jobs, shared removals and files for the Finder. All
 * selected apps are collected first, because whether a shared file is locked depends on them. Each
 * selection then adds a job and sorts its items by lock, sharing and system location. Shared and
 * Finder files are gathered by path across the jobs and join the plan at the end.
 */
#include "UninstallPlanner.h"

#include "UninstallRules.h"

#include <SafeDelete/ApplicationRoots.h>

#include <map>
#include <ranges>

namespace norvale {
namespace {

using UninstallPlanner::Selection;

class Planner {
public:
    // Keeps a reference to `context`, which must outlive the planner. Every selection has to be
    // known here before the first `add`.
    Planner(const std::vector<Selection>& selections, const UninstallContext& context) :
        context_(context), roots_(ApplicationRoots::standard(context.home)) {
        for (const Selection& selection : selections)
            if (UninstallRules::allowsFileRemoval(selection.app, context)) selectedApps_.insert(selection.app.path());
    }

    void add(const Selection& selection) {
        auto root = ApplicationRoots::root(selection.app.url, roots_);
        // An app outside the application folders, or one whose files may not go, gets no job, and
        // its items are left alone.
        if (!root || !selectedApps_.contains(selection.app.path())) return;
        UninstallJob job{.app = selection.app};
        for (const RelatedItem& item : selection.items)
            addItem(item, selection, job);

        auto lock = UninstallRules::appLock(selection.app, context_);
        job.bundleRequest = request(selection.app.url, root->url, selection, selection.appBytes);
        // The helper is needed only for an app that requires an administrator and has no lock. Any
        // lock that got this far means that the user moves the app.
        job.bundleViaHelper = selection.app.ownership == AppOwnership::needsAdmin && !lock;
        job.keepsBundle = lock.has_value();
        plan_.jobs.push_back(std::move(job));
    }

    // Empties the planner, so it can be called only on an rvalue. Jobs keep the order of the
    // selections; the other two lists are in the order of their paths.
    UninstallPlan plan() && {
        for (auto& removal : std::views::values(shared_))
            plan_.shared.push_back(std::move(removal));
        for (auto& item : std::views::values(finderItems_))
            plan_.finderItems.push_back(std::move(item));
        return std::move(plan_);
    }

private:
    static DeletionRequest request(const std::string& url, const std::string& root, const Selection& selection,
                                   std::int64_t bytes) {
        return {.url = url, .root = root, .ownerBundleIDs = selection.identifiers, .expectedBytes = bytes};
    }

    void addItem(const RelatedItem& item, const Selection& selection, UninstallJob& job) {
        auto lock = UninstallRules::itemLock(item, selectedApps_, context_);
        bool isForFinder = UninstallRules::leavesForFinder(lock, context_);
        // A locked item that can't be left for the Finder is dropped from the plan without a
        // trace.
        if (lock && !isForFinder) return;

        std::vector<std::string> apps{selection.app.path()};
        apps.insert(apps.end(), item.sharedWithAppPaths.begin(), item.sharedWithAppPaths.end());
        std::vector<std::string> files{item.url};
        files.insert(files.end(), item.companions.begin(), item.companions.end());
        auto size = selection.itemBytes.find(item.path());
        std::int64_t bytes = size == selection.itemBytes.end() ? 0 : size->second;
        for (const std::string& file : files) {
            if (isForFinder) {
                // An app that shares the file may have added it already; the first entry stays, so
                // the file is listed once.
                finderItems_.try_emplace(file, file, apps);
                continue;
            }
            // The item's size goes to its main file alone. An item of 500 bytes with two
            // companions gives requests of 500, 0 and 0, which keeps the sum right.
            auto removal = request(file, item.rootURL, selection, file == item.url ? bytes : 0);
            // More than one app means a shared file, which belongs to no single job. Here too, the
            // first request for a path stays.
            if (apps.size() > 1)
                shared_.try_emplace(file, std::move(removal), apps, item.isSystem);
            else
                (item.isSystem ? job.systemItemRequests : job.itemRequests).push_back(std::move(removal));
        }
    }

    const UninstallContext& context_;
    ApplicationRoots::Roots roots_;
    UninstallRules::AppPaths selectedApps_;
    std::map<std::string, SharedRemoval> shared_;
    std::map<std::string, FinderItem> finderItems_;
    UninstallPlan plan_;
};

} // namespace

UninstallPlan UninstallPlanner::plan(const std::vector<Selection>& selections, const UninstallContext& context) {
    Planner planner(selections, context);
    for (const Selection& selection : selections)
        planner.add(selection);
    return std::move(planner).plan();
}

} // namespace norvale
