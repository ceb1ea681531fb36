/*
 * Reduces text to ASCII through a table built once, on the first call, from ICU's canonical
 * decompositions of U+0080 to U+07FF. Each two-byte character then costs one lookup: a base letter
 * is written, a combining mark is dropped, and anything else ends the call with false, leaving in
 * `plain` what was written so far.
 */
#include "Accents.h"

#include <array>
#include <cstdlib>
#include <unicode/normalizer2.h>
#include <unicode/uchar.h>
#include <unicode/unistr.h>

namespace mac {
namespace {

constexpr UChar32 blockStart = 0x80, blockEnd = 0x800; // what UTF-8 writes in two bytes
constexpr char accent = 1;

/// For each character: the letter that it is an accented form of, `accent`, or 0 for others.
using Letters = std::array<char, blockEnd - blockStart>;

Letters makeLetters() {
    UErrorCode status = U_ZERO_ERROR;
    const auto* decomposing = icu::Normalizer2::getNFDInstance(status);
    if (U_FAILURE(status)) std::abort(); // ICU's own data is missing
    Letters letters{};
    for (auto each = blockStart; each < blockEnd; ++each) {
        auto apart = decomposing->normalize(icu::UnicodeString(each), status);
        auto first = apart.char32At(0);
        bool hasAccentsOnly = true;
        // After an ASCII letter only the rest is checked; without one, the character must consist
        // of combining marks, as U+0301 does. So "ß" keeps 0.
        for (int32_t i = first < 0x80 ? 1 : 0; i < apart.length(); ++i)
            hasAccentsOnly = hasAccentsOnly && u_getCombiningClass(apart.char32At(i)) != 0;
        if (hasAccentsOnly) letters[static_cast<std::size_t>(each - blockStart)] = first < 0x80 ? char(first) : accent;
    }
    return letters;
}

} // namespace

bool removeAccents(std::string_view text, std::string& plain) {
    static const auto letters = makeLetters();
    plain.clear();
    for (std::size_t at = 0; at < text.size(); ++at) {
        auto byte = static_cast<unsigned char>(text[at]);
        if (byte < 0x80) {
            plain += text[at];
            continue;
        }
        // Only 0xC2 to 0xDF lead two-byte sequences; the check for the end keeps `++at` inside the
        // text.
        if (byte < 0xc2 || byte > 0xdf || at + 1 == text.size()) return false;
        auto next = static_cast<unsigned char>(text[++at]);
        if ((next & 0xc0) != 0x80) return false;
        // "ü" is C3 BC: 3 << 6 | 0x3C is 0xFC, less 0x80 is index 0x7C, which holds 'u'.
        auto letter = letters[static_cast<std::size_t>((byte & 0x1f) << 6 | (next & 0x3f)) - blockStart];
        if (letter == 0) return false;
        if (letter != accent) plain += letter;
    }
    return true;
}

} // namespace mac
