/*
 * Gives categories their titles in the user's language, using the English title as the text to
 * look up.
 */
#include "RelatedCategory.h"

#include <Text/Localized.h>

#include <string_view>

namespace norvale {
namespace {

/// In English.
std::string_view titleOf(RelatedCategory category) {
    using enum RelatedCategory;
    // There is no default, so that compilers can warn when a new category has no title. Receipts
    // leave the switch and take the return below, which gives the function a result on every path.
    switch (category) {
    case applicationSupport: return "Application Support";
    case caches: return "Caches";
    case preferences: return "Preferences";
    case containers: return "Containers";
    case groupContainers: return "Group Containers";
    case savedState: return "Saved State";
    case webData: return "Web Data";
    case logs: return "Logs";
    case crashReports: return "Crash Reports";
    case launchItems: return "Launch Agents & Daemons";
    case privilegedHelpers: return "Privileged Helpers";
    case plugins: return "Plugins";
    case applicationScripts: return "Application Scripts";
    case recentDocuments: return "Recent Documents";
    case receipts: break;
    }
    return "Installation Receipts";
}

} // namespace

std::string displayName(RelatedCategory category) { return mac::localized(titleOf(category)); }

} // namespace norvale
