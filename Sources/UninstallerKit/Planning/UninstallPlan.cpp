#include "UninstallPlan.h"

#include <algorithm>

namespace norvale {

std::size_t UninstallPlan::requestCount() const {
    std::size_t count = shared.size();
    for (const UninstallJob& job : jobs)
        count += (job.keepsBundle ? 0 : 1) + job.itemRequests.size() + job.systemItemRequests.size();
    return count;
}

std::size_t UninstallPlan::leftForFinderCount() const {
    return finderItems.size() + static_cast<std::size_t>(std::ranges::count(jobs, true, &UninstallJob::keepsBundle));
}

} // namespace norvale
