#pragma once

#include <string>

#include <Data/Dates.h>

namespace mac {

/// Dates as the user reads them. Files and logs have their forms in <Data/Dates.h>.

/// "Jan 31, 2026"
std::string shortDate(Date date, TimeZone zone = TimeZone::local);

/// "Jan 31, 2026 at 10:05 AM"
std::string shortDateAndTime(Date date, TimeZone zone = TimeZone::local);

/// "Jan 31, 2026 at 10:05:09 AM"
std::string shortDateAndSeconds(Date date, TimeZone zone = TimeZone::local);

} // namespace mac
