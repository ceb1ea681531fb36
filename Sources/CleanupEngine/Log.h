/*
 * Gives the cleanup code one shared log channel, named "cleanup".
 */
#pragma once

#include <CoreKit/Log.h>

namespace norvale::Log {

inline constexpr LogChannel cleanup{"cleanup"};

} // namespace norvale::Log
