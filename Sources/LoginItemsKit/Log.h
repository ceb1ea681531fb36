/*
 * Gives the login items code its own channel in the log.
 */
#pragma once

#include <CoreKit/Log.h>

namespace norvale::Log {

inline constexpr LogChannel loginItems{"loginItems"};

} // namespace norvale::Log
