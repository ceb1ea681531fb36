/*
 * Gives each kind of trace the title that the user reads, looked up through mac::localized on
 * every call.
 */
#include "PrivacyTraceKind.h"

#include <Text/Localized.h>

namespace norvale {

std::string title(PrivacyTraceKind kind) {
    switch (kind) {
    case PrivacyTraceKind::history: return mac::localized("Browsing History");
    case PrivacyTraceKind::searches: return mac::localized("Searches");
    case PrivacyTraceKind::downloads: return mac::localized("Downloads List");
    case PrivacyTraceKind::cookies: return mac::localized("Cookies");
    case PrivacyTraceKind::formEntries: return mac::localized("Form Entries");
    case PrivacyTraceKind::recentTabs: return mac::localized("Recent Tabs");
    case PrivacyTraceKind::siteData: return mac::localized("Website Data");
    case PrivacyTraceKind::recentApplications: return mac::localized("Recent Applications");
    case PrivacyTraceKind::recentDocuments: return mac::localized("Recent Documents");
    case PrivacyTraceKind::recentServers: return mac::localized("Recent Servers");
    // Leaves the switch for the return below it, which also ends the function for a value outside
    // the enum. Without a default, the compiler can warn when a new kind has no title.
    case PrivacyTraceKind::appRecentDocuments: break;
    }
    return mac::localized("Open Recent Menus");
}

} // namespace norvale
