/*
 * Names the log channel that the code for duplicates writes to.
 */
#pragma once

#include <CoreKit/Log.h>

namespace norvale::Log {

inline constexpr LogChannel duplicates{"duplicates"};

} // namespace norvale::Log
