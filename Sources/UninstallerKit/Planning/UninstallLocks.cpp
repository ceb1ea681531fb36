/*
 * Words the reasons why an app or a file is locked, and tells which app locks still let the files
 * go. In both explanations one case breaks out of the switch to the text at the end, so every path
 * returns one. Without a default case, a compiler can point out a new lock that has no text.
 */
#include "UninstallLocks.h"

#include <Text/Lists.h>
#include <Text/Localized.h>

namespace norvale {

std::string explanation(AppLock lock) {
    switch (lock) {
    case AppLock::thisApp: return mac::localized("Norvale can't remove itself.");
    case AppLock::needsAdmin:
        return mac::localized("Installed by an administrator or the App Store. Norvale moves its files; macOS doesn't "
                              "let it move the app itself. After uninstalling, you move the app to the Trash in "
                              "Finder.");
    case AppLock::needsHelper:
        return mac::localized("Installed by an administrator or the App Store. Install Norvale's helper to remove it.");
    case AppLock::needsApplicationsAccess: break;
    }
    return mac::localized("Norvale has no access to the Applications folder. It moves the app's files; after "
                          "uninstalling, you move the app to the Trash in Finder.");
}

// With these two, the user can still move the app in the Finder afterwards. The other locks keep
// the files in place as well.
bool allowsFileRemoval(AppLock lock) { return lock == AppLock::needsAdmin || lock == AppLock::needsApplicationsAccess; }

std::string ItemLock::explanation() const {
    switch (kind) {
    case shared:
        return mac::localized("Also used by %@. Select those apps too to remove it.", mac::joinedTexts(apps, ", "));
    case system:
        return mac::localized(
            "Norvale can't move system files. After uninstalling, you move it to the Trash in Finder.");
    case needsHelper: return mac::localized("Install Norvale's helper to remove system files.");
    case needsFullDiskAccess: break;
    }
    return mac::localized("macOS protects other apps' containers. Turn on Full Disk Access to remove it.");
}

} // namespace norvale
