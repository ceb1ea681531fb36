/*
 * Defines the inline `access` log channel, one object for all includers.
 */
#pragma once

#include <CoreKit/Log.h>

namespace norvale::Log {

inline constexpr LogChannel access{"access"};

} // namespace norvale::Log
