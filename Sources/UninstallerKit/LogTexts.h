#pragma once

#include <chrono>
#include <string>
#include <vector>

namespace norvale {

/// For log lines: `["Safari", "Mail"]`.
std::string quotedList(const std::vector<std::string>& names);
/// For log lines: "1.25 seconds".
std::string secondsText(std::chrono::nanoseconds duration);

} // namespace norvale
