#pragma once

#include <Data/CaseNames.h>

#include <cstdint>
#include <string>

namespace norvale {

/// The kinds of trace, in the order in which all lists show them. Logs show the name of the case.
enum class PrivacyTraceKind : std::uint8_t {
    history,
    searches,
    downloads,
    cookies,
    formEntries,
    recentTabs,
    siteData,
    recentApplications,
    recentDocuments,
    recentServers,
    appRecentDocuments, ///< the "Open Recent" menus of apps
};

/// "Browsing History", as the user reads it.
std::string title(PrivacyTraceKind kind);

} // namespace norvale
