#pragma once

#include <string>
#include <string_view>

namespace mac {

std::string encodeBase64(std::string_view bytes);

/// Skips line breaks and whatever else is no digit.
std::string decodeBase64(std::string_view text);

} // namespace mac
