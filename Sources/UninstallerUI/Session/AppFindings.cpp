/*
 * Answers questions about what a scan found and adds up sizes anew at each call. App sizes,
 * related items and item sizes are looked up by path; a missing size counts as 0 for an item, but
 * leaves an app's total unknown. The references and pointers given out lead into the findings, so
 * they must not be kept once these change.
 */
#include "AppFindings.h"

#include <algorithm>

namespace norvale {
const std::vector<RelatedItem>& AppFindings::relatedItems(const InstalledApp& app) const {
    // Static, so that the reference returned for an app without an entry stays valid after the
    // call.
    static const std::vector<RelatedItem> none;
    const auto found = related.find(app.path());
    return found == related.end() ? none : found->second;
}

std::int64_t AppFindings::itemBytes(const RelatedItem& item) const {
    const auto found = itemSizes.find(item.path());
    return found == itemSizes.end() ? 0 : found->second.bytes;
}

std::int64_t AppFindings::relatedBytes(const InstalledApp& app) const {
    std::int64_t bytes = 0;
    // Shared items are left out: with 300 bytes unshared and 200 shared, the sum is 300.
    for (const RelatedItem& item : relatedItems(app))
        if (item.isUnshared()) bytes += itemBytes(item);
    return bytes;
}

std::optional<std::int64_t> AppFindings::totalBytes(const InstalledApp& app) const {
    const auto found = appSizes.find(app.path());
    // An app that wasn't measured has no total, even if its related items have sizes, so a partial
    // sum never passes for the whole.
    if (found == appSizes.end()) return {};
    return found->second + relatedBytes(app);
}

std::int64_t AppFindings::groupBytes(const LeftoverGroup& group) const {
    std::int64_t bytes = 0;
    for (const RelatedItem& item : group.items)
        bytes += itemBytes(item);
    return bytes;
}

const InstalledApp* AppFindings::app(const std::string& path) const {
    const auto found = std::ranges::find(apps, path, &InstalledApp::url);
    return found == apps.end() ? nullptr : &*found;
}

const LeftoverGroup* AppFindings::leftover(const std::string& id) const {
    const auto found = std::ranges::find(leftovers, id, &LeftoverGroup::id);
    return found == leftovers.end() ? nullptr : &*found;
}

} // namespace norvale
