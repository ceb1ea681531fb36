/*
 * Gives the text shown for a source; only "Other" is translated.
 */
#include "AppSource.h"

#include <Text/Localized.h>

namespace norvale {

std::string displayName(AppSource source) {
    return source == AppSource::appStore ? "App Store" : mac::localized("Other");
}

} // namespace norvale
