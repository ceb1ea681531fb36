/*
 * Orders, searches and changes the case of UTF-8 text with ICU. Ordering goes through one collator
 * per thread, either directly or by way of sort keys. Searching reduces query and text alike with
 * `folded` and then looks for plain bytes. Several functions have a shorter way for ASCII text.
 */
#include <Text/Compare.h>

#include <cstdlib>
#include <memory>
#include <unordered_map>

#include <unicode/coll.h>
#include <unicode/normalizer2.h>
#include <unicode/uchar.h>
#include <unicode/unistr.h>
#include <unicode/utf8.h>

namespace mac {

namespace {

bool isAscii(std::string_view text) {
    return std::ranges::all_of(text, [](char byte) { return static_cast<unsigned char>(byte) < 0x80; });
}

char asciiLower(char character) {
    return character >= 'A' && character <= 'Z' ? static_cast<char>(character + 32) : character;
}

icu::UnicodeString unicode(std::string_view text) {
    return icu::UnicodeString::fromUTF8(icu::StringPiece(text.data(), static_cast<int32_t>(text.size())));
}

std::string utf8(const icu::UnicodeString& text) {
    std::string bytes;
    return text.toUTF8String(bytes);
}

/// Making a collator is slow, and one may serve one thread only. The locale is named because in the C locale digits
/// are not counted by their value.
const icu::Collator& finderCollator() {
    thread_local const std::unique_ptr<icu::Collator> collator = [] {
        UErrorCode status = U_ZERO_ERROR;
        std::unique_ptr<icu::Collator> made(icu::Collator::createInstance(icu::Locale("en", "US"), status));
        // Puts "file 9" before "file 10".
        if (U_SUCCESS(status)) made->setAttribute(UCOL_NUMERIC_COLLATION, UCOL_ON, status);
        if (U_FAILURE(status)) std::abort(); // ICU's own data is missing
        return made;
    }();
    return *collator;
}

// Case folding comes first and also turns full-width letters into normal ones; decomposition then
// splits "é" into "e" and U+0301, and the loop keeps only what has combining class 0. The result
// can be longer than one letter, as "ss" for "ß", or empty, as for a lone accent.
std::string foldedByTheRules(UChar32 character) {
    UErrorCode status = U_ZERO_ERROR;
    const auto* caseFolding = icu::Normalizer2::getNFKCCasefoldInstance(status);
    const auto* decomposing = icu::Normalizer2::getNFDInstance(status);
    if (U_FAILURE(status)) std::abort();
    const icu::UnicodeString apart = decomposing->normalize(caseFolding->normalize(character, status), status);

    icu::UnicodeString bare;
    // Moves by whole code points, as those above U+FFFF take two units.
    for (int32_t index = 0; index < apart.length(); index = apart.moveIndex32(index, 1)) {
        const UChar32 codePoint = apart.char32At(index);
        if (u_getCombiningClass(codePoint) == 0) bare.append(codePoint);
    }
    return utf8(bare);
}

/// What is left of a text when case, accents and width don't count. No character changes what is left of its
/// neighbours, so the rules of Unicode, which take long, are asked only once for each.
std::string folded(std::string_view text) {
    // One for each thread, so no lock is needed. It gains an entry for each new character outside
    // ASCII and is never emptied.
    thread_local std::unordered_map<UChar32, std::string> known;
    std::string result;
    result.reserve(text.size());
    for (std::size_t at = 0; at < text.size();) {
        UChar32 character = 0;
        // Malformed bytes become U+FFFD, so the walk goes on behind them.
        U8_NEXT_OR_FFFD(text.data(), at, text.size(), character);
        if (character < 0x80) {
            result += asciiLower(static_cast<char>(character));
            continue;
        }
        const auto [place, isNew] = known.try_emplace(character);
        if (isNew) place->second = foldedByTheRules(character);
        result += place->second;
    }
    return result;
}

} // namespace

std::strong_ordering compareLikeFinder(std::string_view left, std::string_view right) {
    UErrorCode status = U_ZERO_ERROR;
    const auto piece = [](std::string_view text) {
        return icu::StringPiece(text.data(), static_cast<int32_t>(text.size()));
    };
    // Equal here means equal to the collator; the bytes may still differ.
    return finderCollator().compareUTF8(piece(left), piece(right), status) <=> 0;
}

std::string finderSortKey(std::string_view text) {
    const icu::UnicodeString source = unicode(text);
    std::string key(text.size() * 2 + 16, '\0');
    auto write = [&] {
        return static_cast<size_t>(finderCollator().getSortKey(source, reinterpret_cast<uint8_t*>(key.data()),
                                                               static_cast<int32_t>(key.size())));
    };
    size_t length = write();
    // `getSortKey` returns the length it needs, the final zero byte included, even when the buffer
    // is too short. A second call with that size then writes the whole key.
    if (length > key.size()) {
        key.resize(length);
        length = write();
    }
    key.resize(length);
    return key;
}

TextSearch::TextSearch(std::string_view query) : folded_(folded(query)) {}

bool TextSearch::isIn(std::string_view text) const {
    // `find` would meet an empty query at the start of any text, hence the check.
    return !folded_.empty() && folded(text).find(folded_) != std::string::npos;
}

bool TextSearch::isAtStartOf(std::string_view text) const {
    // ASCII folds byte for byte, so where this part is ASCII it decides alone: a text shorter than
    // the query fails by its size. An empty query gives an empty part and ends there too, so the
    // last return needs no check for it.
    const std::string_view start = text.substr(0, folded_.size());
    // Enough for nearly every name.
    if (isAscii(start)) return !folded_.empty() && std::ranges::equal(start, folded_, {}, asciiLower);
    return folded(text).starts_with(folded_);
}

bool equalIgnoringCase(std::string_view left, std::string_view right) {
    // Both must be ASCII: the Kelvin sign U+212A, for one, folds to a plain "k".
    if (isAscii(left) && isAscii(right)) return std::ranges::equal(left, right, {}, asciiLower, asciiLower);
    return unicode(left).caseCompare(unicode(right), U_FOLD_CASE_DEFAULT) == 0;
}

std::string lowercased(std::string_view text) {
    // On ASCII, `folded` only lowers the case; on other text it would drop accents as well.
    if (isAscii(text)) return folded(text);
    return utf8(unicode(text).toLower(icu::Locale::getRoot()));
}

// The root locale keeps the rules of single languages out, such as the Turkish dotted capital for
// "i".
std::string uppercased(std::string_view text) { return utf8(unicode(text).toUpper(icu::Locale::getRoot())); }

} // namespace mac
