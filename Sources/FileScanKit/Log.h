/*
 * Defines the log channels as constants that several source files can share.
 */
#pragma once

#include <CoreKit/Log.h>

namespace norvale::Log {

inline constexpr LogChannel scan{"scan"};
inline constexpr LogChannel diskAnatomy{"diskAnatomy"};

} // namespace norvale::Log
