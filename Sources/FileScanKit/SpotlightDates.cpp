/*
 * Takes a file's last-used date from its extra attributes.
 */
#include "SpotlightDates.h"

#include <Files/Attributes.h>

namespace norvale {

std::optional<mac::Date> SpotlightDates::lastUsedDate(const std::string& path) {
    return mac::extraAttributes(path).lastUsed;
}

} // namespace norvale
