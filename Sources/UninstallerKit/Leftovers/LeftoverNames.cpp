/*
 * Reads identifiers out of file names and shortens them to the key that groups leftovers. An
 * entry's name loses its wrapping and must then look like an identifier; the key drops made-up
 * parts and keeps the first three of the rest. All of it works on text, without looking at the
 * disk.
 */
#include "LeftoverNames.h"

#include "EntryNames.h"

#include <Text/Compare.h>
#include <Text/Lists.h>

#include <algorithm>
#include <ranges>

namespace norvale {
namespace {

constexpr std::size_t teamLength = 10, uuidLength = 36, shortestCode = 8;
constexpr std::size_t groupParts = 3;

bool isDigit(char byte) { return byte >= '0' && byte <= '9'; }
bool isUpper(char byte) { return byte >= 'A' && byte <= 'Z'; }
bool isLetter(char byte) { return isUpper(byte) || (byte >= 'a' && byte <= 'z'); }
bool isHexadecimal(char byte) { return isDigit(byte) || (byte >= 'A' && byte <= 'F') || (byte >= 'a' && byte <= 'f'); }

/// Ten capitals and digits before a dot stand for a developer's team.
std::string_view withoutTeam(std::string_view name) {
    // The first dot must be at index 10, so shorter names fail before the characters are looked
    // at.
    const bool hasTeam = name.find('.') == teamLength && std::ranges::all_of(name.substr(0, teamLength), [](char byte) {
                             return isUpper(byte) || isDigit(byte);
                         });
    return hasTeam ? name.substr(teamLength + 1) : name;
}

std::string_view withoutGroup(std::string_view name) {
    const std::string lower = mac::lowercased(name);
    for (std::string_view prefix : {"group.", "groups."})
        if (lower.starts_with(prefix)) return name.substr(prefix.size());
    return name;
}

} // namespace

std::optional<std::string> LeftoverNames::entryIdentifier(std::string_view name) {
    // The order matters: a team stands before "group.", so that prefix is at the start only once
    // the team is gone.
    const std::string_view identifier = withoutGroup(withoutTeam(withoutEntrySuffix(name)));
    if (!looksLikeIdentifier(identifier)) return {};
    return std::string(identifier);
}

bool LeftoverNames::looksLikeIdentifier(std::string_view text) {
    const bool isPlain = std::ranges::all_of(
        text, [](char byte) { return isLetter(byte) || isDigit(byte) || byte == '-' || byte == '_' || byte == '.'; });
    // A letter in front, no dot at the end and no two in a row mean that two dots separate three
    // parts with text in each.
    return isPlain && !text.empty() && isLetter(text.front()) && !text.ends_with('.') && !text.contains("..") &&
           std::ranges::count(text, '.') >= 2;
}

bool LeftoverNames::isSystemIdentifier(const std::string& identifier) {
    // The added dots make it match whole parts at any place: "com.apple" and
    // "group.com.apple.notes" fit, "com.applesauce.jar" doesn't.
    return ("." + identifier + ".").contains(".com.apple.") || identifier.starts_with("is.workflow.") ||
           identifier.starts_with("org.cups.");
}

std::string LeftoverNames::groupKey(const std::string& identifier) {
    std::vector<std::string> parts = identifierParts(identifier);
    // Made-up parts go before the cut, or they would take one of the three places. The minimum
    // keeps resize from padding a short identifier with empty parts.
    std::erase_if(parts, isGeneratedComponent);
    parts.resize(std::min(parts.size(), groupParts));
    return mac::joinedTexts(parts, ".");
}

bool LeftoverNames::isGeneratedComponent(std::string_view part) {
    const auto dashes = std::ranges::count(part, '-');
    const bool isHex = std::ranges::all_of(part, [](char byte) { return isHexadecimal(byte) || byte == '-'; });
    if (part.size() == uuidLength && dashes == 4 && isHex) return true;
    // Needs a digit, so that a word of the letters a to f alone, such as "deadbeef", isn't taken
    // for a code.
    if (part.size() >= shortestCode && dashes == 0 && isHex && std::ranges::any_of(part, isDigit)) return true;
    // Digits count at any length, and so does an empty part, for which all_of is true.
    return std::ranges::all_of(part, isDigit);
}

} // namespace norvale
