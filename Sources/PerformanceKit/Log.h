/*
 * Gives the quitting code and the snapshot log one shared channel.
 */
#pragma once

#include <CoreKit/Log.h>

namespace norvale::Log {

inline constexpr LogChannel performance{"performance"};

} // namespace norvale::Log
