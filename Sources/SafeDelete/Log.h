/*
 * Gives the deletion code one shared log channel, named "delete".
 */
#pragma once

#include <CoreKit/Log.h>

namespace norvale::Log {

inline constexpr LogChannel deletion{"delete"};

} // namespace norvale::Log
