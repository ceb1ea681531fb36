#pragma once

#include <string>
#include <string_view>

namespace mac {

bool isValidText(std::string_view bytes);

/// The bytes as valid UTF-8: every broken sequence becomes one U+FFFD. For showing and for files of text; a path that
/// is opened or removed is never made from the result.
std::string repairText(std::string_view bytes);

/// Appends one code point as UTF-8; what is no code point becomes U+FFFD.
void appendCodePoint(std::string& text, char32_t codePoint);

std::u16string utf16(std::string_view bytes);

/// The text's code points; every broken sequence is one U+FFFD.
std::u32string codePoints(std::string_view text);

} // namespace mac
