#pragma once

#include <string>

namespace norvale {

/// Where the app keeps its histories: the path of the file with this name.
std::string historyFile(const std::string& fileName);

} // namespace norvale
