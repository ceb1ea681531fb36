/*
 * Defines one log channel, shared by the sources that include it.
 */
#pragma once

#include <CoreKit/Log.h>

namespace norvale::Log {

inline constexpr LogChannel bigAndForgotten{"bigAndForgotten"};

} // namespace norvale::Log
