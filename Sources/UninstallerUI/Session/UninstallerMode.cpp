/*
 * Gives each source filter its title; "App Store" is a name and stays untranslated, the others are
 * localized.
 */
#include "UninstallerMode.h"

#include <Text/Localized.h>

namespace norvale {

std::string title(SourceFilter filter) {
    if (filter == SourceFilter::appStore) return "App Store";
    return filter == SourceFilter::all ? mac::localized("All") : mac::localized("Other");
}

} // namespace norvale
