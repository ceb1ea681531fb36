#pragma once

#include <cstdint>
#include <string>

namespace norvale {

/// What kind of file belongs to an app, in the order in which they are shown. Histories hold these names.
enum class RelatedCategory : std::uint8_t {
    applicationSupport,
    caches,
    preferences,
    containers,
    groupContainers,
    savedState,
    webData,
    logs,
    crashReports,
    launchItems,
    privilegedHelpers,
    plugins,
    applicationScripts,
    recentDocuments,
    receipts
};

std::string displayName(RelatedCategory category);

} // namespace norvale
