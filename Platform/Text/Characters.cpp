/*
 * Counts, cuts and trims UTF-8 text. Counting and cutting share one walk over ICU's character
 * breaks, skipped where each byte is a character of its own. Trimming instead goes by code points,
 * from both ends.
 */
#include <Text/Characters.h>

#include <algorithm>
#include <memory>

#include <unicode/brkiter.h>
#include <unicode/uchar.h>
#include <unicode/utext.h>
#include <unicode/utf8.h>

namespace mac {

namespace {

/// Each byte is a character, apart from a line end of two.
bool isPlain(std::string_view text) {
    // As signed numbers, bytes from 0x80 up are negative, so they fail here, as does NUL. '\r'
    // fails because "\r\n" is one character.
    return std::ranges::all_of(text, [](char byte) { return static_cast<signed char>(byte) > 0 && byte != '\r'; });
}

/// Where the character number `count` ends, or the end; `count` becomes the number of characters up to there.
size_t endOfCharacter(std::string_view text, size_t& count) {
    // An iterator keeps its text and position between calls, so each thread has its own, made
    // once.
    thread_local const std::unique_ptr<icu::BreakIterator> characters = [] {
        UErrorCode status = U_ZERO_ERROR;
        return std::unique_ptr<icu::BreakIterator>(icu::BreakIterator::createCharacterInstance("en_US", status));
    }();
    UErrorCode status = U_ZERO_ERROR;
    UText input = UTEXT_INITIALIZER;
    utext_openUTF8(&input, text.data(), static_cast<int64_t>(text.size()), &status);
    characters->setText(&input, status);

    size_t found = 0;
    int32_t end = 0;
    // Breaks in a UTF-8 text are byte offsets, so `end` can cut it directly. It stays 0 for a
    // count of 0.
    while (found < count) {
        const int32_t next = characters->next();
        if (next == icu::BreakIterator::DONE) break;
        end = next;
        ++found;
    }
    utext_close(&input);
    count = found;
    return static_cast<size_t>(end);
}

bool isBlank(char32_t codePoint, Blanks blanks) {
    const int type = u_charType(static_cast<UChar32>(codePoint));
    // Tabs and "\n" are control characters and go here, but spaces stay.
    if (blanks == Blanks::controlCharacters) return type == U_CONTROL_CHAR || type == U_FORMAT_CHAR;
    if (codePoint == '\t' || type == U_SPACE_SEPARATOR) return true;
    const bool isLineBreak =
        (codePoint >= 0x0A && codePoint <= 0x0D) || codePoint == 0x85 || codePoint == 0x2028 || codePoint == 0x2029;
    return blanks == Blanks::spacesAndLineBreaks && isLineBreak;
}

} // namespace

size_t characterCount(std::string_view text) {
    if (isPlain(text)) return text.size();
    // There are never more characters than bytes, so this limit lets the walk reach the end.
    size_t count = text.size();
    endOfCharacter(text, count);
    return count;
}

std::string firstCharacters(std::string_view text, size_t count) {
    if (isPlain(text)) return std::string(text.substr(0, count));
    return std::string(text.substr(0, endOfCharacter(text, count)));
}

std::string trimmed(std::string_view text, Blanks blanks) {
    const auto* bytes = reinterpret_cast<const uint8_t*>(text.data());
    int32_t start = 0;
    auto end = static_cast<int32_t>(text.size());
    while (start < end) {
        int32_t next = start;
        UChar32 codePoint;
        U8_NEXT(bytes, next, end, codePoint);
        // Malformed UTF-8 gives a negative code point, which ends the trimming and stays in the
        // text.
        if (codePoint < 0 || !isBlank(static_cast<char32_t>(codePoint), blanks)) break;
        start = next;
    }
    // After a text of blanks only, `start` is already at `end`, and the result is empty.
    while (end > start) {
        int32_t previous = end;
        UChar32 codePoint;
        U8_PREV(bytes, start, previous, codePoint);
        if (codePoint < 0 || !isBlank(static_cast<char32_t>(codePoint), blanks)) break;
        end = previous;
    }
    return std::string(text.substr(static_cast<size_t>(start), static_cast<size_t>(end - start)));
}

} // namespace mac
