/*
 * Answers questions about the findings of a scan by path or id. The single lookups keep "not known
 * yet" apart from 0, while the sums count unknown sizes as 0 and so grow as measuring goes on.
 */
#include "AppFindings.h"

#include <algorithm>

namespace norvale {

const std::vector<RelatedItem>& AppFindings::relatedItems(const InstalledApp& app) const {
    // One lasting empty list allows returning a reference for an app without an entry, too.
    static const std::vector<RelatedItem> none;
    const auto found = related.find(app.path());
    return found == related.end() ? none : found->second;
}

std::optional<std::int64_t> AppFindings::appBytes(const InstalledApp& app) const {
    const auto found = appSizes.find(app.path());
    return found == appSizes.end() ? std::nullopt : std::optional(found->second);
}

std::optional<MeasuredSize> AppFindings::itemSize(const RelatedItem& item) const {
    const auto found = itemSizes.find(item.path());
    return found == itemSizes.end() ? std::nullopt : std::optional(found->second);
}

std::optional<std::int64_t> AppFindings::totalBytes(const InstalledApp& app) const {
    // Nothing until the app itself is measured, even if its files are. Then an app of 100 with
    // files of 20 and one unmeasured gives 120.
    return appBytes(app).transform([&](std::int64_t bytes) { return bytes + relatedBytes(app); });
}

std::int64_t AppFindings::itemBytes(const RelatedItem& item) const {
    return itemSize(item).value_or(MeasuredSize()).bytes;
}

std::int64_t AppFindings::relatedBytes(const InstalledApp& app) const {
    std::int64_t bytes = 0;
    // A shared file counts for none of its apps.
    for (const RelatedItem& item : relatedItems(app))
        if (item.isUnshared()) bytes += itemBytes(item);
    return bytes;
}

std::int64_t AppFindings::groupBytes(const LeftoverGroup& group) const {
    std::int64_t bytes = 0;
    for (const RelatedItem& item : group.items)
        bytes += itemBytes(item);
    return bytes;
}

// The pointer leads into `apps` and is good only until that vector changes.
const InstalledApp* AppFindings::app(const std::string& path) const {
    const auto found = std::ranges::find(apps, path, &InstalledApp::url);
    return found == apps.end() ? nullptr : &*found;
}

const LeftoverGroup* AppFindings::leftover(const std::string& id) const {
    const auto found = std::ranges::find(leftovers, id, &LeftoverGroup::id);
    return found == leftovers.end() ? nullptr : &*found;
}

} // namespace norvale
