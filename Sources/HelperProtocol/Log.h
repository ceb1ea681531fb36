/*
 * Gives the helper's code its log channel, named "helper".
 */
#pragma once

#include <CoreKit/Log.h>

namespace norvale::Log {

inline constexpr LogChannel helper{"helper"};

} // namespace norvale::Log
