/*
 * Gives the messages about similar images a log channel of their own.
 */
#pragma once

#include <CoreKit/Log.h>

namespace norvale::Log {

inline constexpr LogChannel similarImages{"similarImages"};

} // namespace norvale::Log
