#pragma once

#include <cstddef>
#include <string>
#include <string_view>

namespace mac {

/// Characters as a person counts them: an accented letter or a flag is one.
size_t characterCount(std::string_view text);

/// The first `count` characters.
std::string firstCharacters(std::string_view text, size_t count);

enum class Blanks { spaces, spacesAndLineBreaks, controlCharacters };

/// Without the blanks at both ends.
std::string trimmed(std::string_view text, Blanks blanks = Blanks::spacesAndLineBreaks);

} // namespace mac
