/*
 * Words for the user why an item blocks a put back, with its file name filled in.
 */
#include "RestoreReport.h"

#include <Text/Localized.h>

namespace norvale {

std::string RestoreBlock::message() const {
    switch (kind) {
    case notInTrash: return mac::localized("“%@” is no longer in the Trash.", name);
    case destinationExists: return mac::localized("Something named “%@” is already in its original place.", name);
    case folderMissing: return mac::localized("The original folder of “%@” no longer exists.", name);
    case folderClosed: return mac::localized("Norvale has no access to the original folder of “%@”.", name);
    // Leaves the switch for the general text below, which also serves a value outside the enum.
    case notAllowed: break;
    }
    return mac::localized("“%@” can't be put back to its original place.", name);
}

} // namespace norvale
