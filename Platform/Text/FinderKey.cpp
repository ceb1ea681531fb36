#include "FinderKey.h"

#include "Accents.h"
#include "Compare.h"

#include <array>
#include <string>

namespace mac {
namespace {

/// The place of each printable character among them all; those that differ in their case only share one. The order is
/// taken from the texts' own, so that the two can't disagree.
std::array<std::uint8_t, 128> makeWeights() {
    std::vector<char> characters;
    for (char each = ' '; each < 127; ++each)
        characters.push_back(lowercased({&each, 1}).front());
    auto text = [](const char& character) { return std::string_view(&character, 1); };
    std::ranges::sort(characters, [&](char a, char b) { return compareLikeFinder(text(a), text(b)) < 0; });
    std::array<std::uint8_t, 128> weights{};
    std::uint8_t weight = 0;
    for (std::size_t i = 0; i < characters.size(); ++i) {
        if (i == 0 || characters[i] != characters[i - 1]) ++weight;
        weights[static_cast<std::size_t>(characters[i])] = weight;
    }
    for (auto each = 'A'; each <= 'Z'; ++each)
        weights[static_cast<std::size_t>(each)] = weights[static_cast<std::size_t>(each - 'A' + 'a')];
    return weights;
}

bool isAscii(std::string_view text) {
    return std::ranges::all_of(text, [](char byte) { return static_cast<unsigned char>(byte) < 0x80; });
}

bool isDigit(char character) { return character >= '0' && character <= '9'; }

/// Takes sixteen bytes; what follows is lost.
struct KeyBytes {
    FinderKey key;
    int count = 0;

    void add(int byte) {
        auto& half = count < 8 ? key.high : key.low;
        if (count < 16) half |= static_cast<std::uint64_t>(byte) << (56 - 8 * (count % 8));
        ++count;
    }
};

} // namespace

std::optional<FinderKey> quickFinderKey(std::string_view text) {
    static const auto weights = makeWeights();
    thread_local std::string plain;
    if (!isAscii(text)) { // letters with accents come right behind those without
        if (!removeAccents(text, plain)) return {};
        text = plain;
    }
    constexpr std::size_t mostDigits = 100; // longer numbers are cut in pieces by the order itself
    KeyBytes bytes;
    for (std::size_t at = 0; at < text.size();) {
        auto weight = text[at] < ' ' ? 0 : weights[static_cast<std::size_t>(text[at])];
        if (weight == 0) return {};
        if (!isDigit(text[at])) {
            bytes.add(weight);
            ++at;
            continue;
        }
        // Digits count as a number: the longer one is the larger one, without its zeros in front.
        while (at < text.size() && text[at] == '0')
            ++at;
        auto end = at;
        while (end < text.size() && isDigit(text[end]))
            ++end;
        if (end - at > mostDigits) return {};
        bytes.add(weights['0']);
        bytes.add(static_cast<int>(end - at));
        for (; at < end; ++at)
            bytes.add(text[at]);
    }
    return bytes.key;
}

} // namespace mac
