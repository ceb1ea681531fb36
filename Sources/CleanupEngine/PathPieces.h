#pragma once

#include <string_view>
#include <vector>

namespace norvale {

/// What stands between the slashes, empty pieces included.
std::vector<std::string_view> pathPieces(std::string_view path);

/// None is empty, "." or "..".
bool arePlainPieces(const std::vector<std::string_view>& pieces);

} // namespace norvale
