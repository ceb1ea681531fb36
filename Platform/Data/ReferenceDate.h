#pragma once

#include "Dates.h"

namespace mac {

/// The seconds from 1970 to 2001, where the dates in property lists and in some JSON files begin.
inline constexpr double secondsTo2001 = 978307200;

inline double secondsSince2001(Date date) { return unixSeconds(date) - secondsTo2001; }
inline Date dateSince2001(double seconds) { return dateFromUnix(seconds + secondsTo2001); }

} // namespace mac
