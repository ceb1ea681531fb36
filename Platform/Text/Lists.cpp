/*
 * Joins texts into lists for sentences and cuts a text into its lines.
 */
#include <Text/Lists.h>

#include <algorithm>
#include <array>

namespace mac {

std::string listed(const std::vector<std::string>& names) {
    // No names give an empty text, and a single one comes back unchanged.
    if (names.size() < 3) return joinedTexts(names, " and ");
    const std::vector<std::string> first(names.begin(), names.end() - 1);
    return joinedTexts(first, ", ") + ", and " + names.back();
}

std::string joinedTexts(const std::vector<std::string>& texts, std::string_view separator) {
    std::string all;
    for (const std::string& text : texts) {
        // Compares addresses, not contents, so a later text that equals the first still gets its
        // separator.
        if (&text != &texts.front()) all += separator;
        all += text;
    }
    return all;
}

std::vector<std::string> filledLines(std::string_view text) {
    constexpr std::array<std::string_view, 7> breaks{"\n", "\r", "\v", "\f", "\u0085", "\u2028", "\u2029"};
    std::vector<std::string> lines;
    // `at` also visits the end of the text, which closes a last line without a break. "\r\n"
    // counts as two breaks; the empty line between them is dropped.
    for (std::size_t start = 0, at = 0; at <= text.size();) {
        auto found = std::ranges::find_if(breaks, [&](auto mark) { return text.substr(at).starts_with(mark); });
        if (at < text.size() && found == breaks.end()) {
            ++at;
            continue;
        }
        if (at > start) lines.emplace_back(text.substr(start, at - start));
        at += found == breaks.end() ? 1 : found->size();
        start = at;
    }
    return lines;
}

} // namespace mac
