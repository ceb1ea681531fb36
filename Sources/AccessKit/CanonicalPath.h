#pragma once

#include <string>

namespace norvale {

/// The path by which folders are compared: links resolved as far as the path exists, without "/" at its end.
std::string canonicalPath(const std::string& path);

} // namespace norvale
