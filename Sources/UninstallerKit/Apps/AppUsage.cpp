/*
 * Leaves the question of last use to SpotlightDates.
 */
#include "AppUsage.h"

#include <FileScanKit/SpotlightDates.h>

namespace norvale {

std::optional<mac::Date> AppUsage::lastUsedDate(const std::string& path) { return SpotlightDates::lastUsedDate(path); }

} // namespace norvale
