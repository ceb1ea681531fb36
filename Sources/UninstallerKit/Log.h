/*
 * Defines the log channel for the uninstaller's messages, shared by all includers.
 */
#pragma once

#include <CoreKit/Log.h>

namespace norvale::Log {

inline constexpr LogChannel uninstaller{"uninstaller"};

} // namespace norvale::Log
