/*
 * Counts what a plan will move and writes it down as a history record. Files left for the Finder
 * are in neither the request count nor the entries; the record only notes that there were some.
 */
#include "UninstallPlan.h"

#include <algorithm>

namespace norvale {

std::size_t UninstallPlan::requestCount() const {
    std::size_t count = shared.size();
    // A job with its bundle, two items and one system item counts 4; if the bundle is kept, 3.
    for (const UninstallJob& job : jobs)
        count += (job.keepsBundle ? 0 : 1) + job.itemRequests.size() + job.systemItemRequests.size();
    return count;
}

std::size_t UninstallPlan::leftForFinderCount() const {
    return finderItems.size() + static_cast<std::size_t>(std::ranges::count(jobs, true, &UninstallJob::keepsBundle));
}

UninstallRecord UninstallPlan::historyRecord() const {
    UninstallRecord record{.id = mac::Uuid::random(), .date = mac::now()};
    auto add = [&](const DeletionRequest& request, std::vector<std::string> owners, bool isBundle = false) {
        record.entries.push_back({request.url, request.url, isBundle, std::move(owners)});
    };
    // Files of all jobs come first, then shared files, then the bundles. Kept bundles get no
    // entry, though their apps are listed.
    for (const UninstallJob& job : jobs) {
        record.apps.push_back({job.app.name, job.app.path(), job.app.bundleIdentifier});
        for (const auto* requests : {&job.itemRequests, &job.systemItemRequests})
            for (const DeletionRequest& request : *requests)
                add(request, {job.app.path()});
    }
    for (const SharedRemoval& removal : shared)
        add(removal.request, removal.appPaths);
    for (const UninstallJob& job : jobs)
        if (!job.keepsBundle) add(job.bundleRequest, {job.app.path()}, true);
    if (leftForFinderCount() > 0) record.hadFinderItems = true;
    return record;
}

} // namespace norvale
