#pragma once

#include <string_view>

namespace mac {

enum class SystemLogType { debug, info, error };

/// Writes a line to the system's log. Debug lines are not kept, as the system drops them unless someone listens.
void writeToSystemLog(std::string_view subsystem, std::string_view category, SystemLogType type,
                      std::string_view message);

} // namespace mac
