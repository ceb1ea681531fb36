/*
 * Sets up the log channel to which the privacy scan reports.
 */
#pragma once

#include <CoreKit/Log.h>

namespace norvale::Log {

inline constexpr LogChannel privacy{"privacy"};

} // namespace norvale::Log
