#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace mac {

/// "A", "A and B", "A, B, and C".
std::string listed(const std::vector<std::string>& names);

/// The texts with a separator between them.
std::string joinedTexts(const std::vector<std::string>& texts, std::string_view separator);

/// The lines of a text that aren't empty.
std::vector<std::string> filledLines(std::string_view text);

} // namespace mac
