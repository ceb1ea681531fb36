/*
 * Words the reason for a lock as the user reads it, and makes the ids by which items are
 * recognized from scan to scan.
 */
#include "LoginItem.h"

#include <Text/Localized.h>

namespace norvale {

std::string explanation(LoginItemLock lock) {
    switch (lock) {
    case LoginItemLock::turnedOffInSettings: return mac::localized("Turned off in System Settings. Turn it on there.");
    case LoginItemLock::insideApp: return mac::localized("Part of an app. Turn it on or off in System Settings.");
    case LoginItemLock::systemDaemon:
        return mac::localized("Runs for the whole Mac. Turn it on or off in System Settings.");
    case LoginItemLock::protectedLabel:
        return mac::localized("Uses a name reserved for macOS. Check it in System Settings.");
    case LoginItemLock::missingApp: return mac::localized("The app could not be found. Remove it in System Settings.");
    // Has no specific reason to show, so it falls to the general sentence below.
    case LoginItemLock::notAvailable: break;
    }
    return mac::localized("Turn it on or off in System Settings.");
}

// Ids are kept in the ledger's file, so a change to an enumerator's name or to how the path is
// written makes known items look new.
std::string LoginItem::makeID(LoginItemKind kind, const std::string& path) {
    return std::string(mac::caseName(kind)) + ":" + path;
}

} // namespace norvale
