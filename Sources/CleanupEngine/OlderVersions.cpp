#include "OlderVersions.h"

#include <Text/Characters.h>

#include <charconv>
#include <map>

namespace norvale::OlderVersions {
namespace {

/// A digit with an accent on it is another character.
bool isDigit(std::string_view name, std::size_t index) {
    if (index >= name.size() || name[index] < '0' || name[index] > '9') return false;
    return mac::firstCharacters(name.substr(index), 1).size() == 1;
}

std::int64_t numberFrom(std::string_view digits) {
    std::int64_t number = 0;
    const auto read = std::from_chars(digits.data(), digits.data() + digits.size(), number);
    return read.ec == std::errc() ? number : 0;
}

/// A missing component counts as 0: "1.2" and "1.2.0" are equal.
bool isOlder(std::vector<std::int64_t> left, std::vector<std::int64_t> right) {
    const std::size_t size = std::max(left.size(), right.size());
    left.resize(size);
    right.resize(size);
    return left < right;
}

} // namespace

std::optional<Version> parseVersion(const std::string& name) {
    std::size_t position = 0;
    while (position < name.size() && !isDigit(name, position))
        ++position;
    if (position == name.size()) return {};

    Version version{.family = name.substr(0, position) + "#"};
    while (true) {
        const std::size_t start = position;
        while (isDigit(name, position))
            ++position;
        version.components.push_back(numberFrom(std::string_view(name).substr(start, position - start)));
        const bool goesOn = position < name.size() && name[position] == '.' && isDigit(name, position + 1);
        if (!goesOn) break;
        ++position;
    }
    version.family += name.substr(position);
    return version;
}

std::set<std::string> olderVersionNames(const std::vector<std::string>& names) {
    std::map<std::string, Version> versions;
    std::map<std::string, std::vector<std::int64_t>> newest;
    for (const std::string& name : names) {
        const auto version = parseVersion(name);
        if (!version) continue;
        versions.emplace(name, *version);
        auto& best = newest[version->family];
        if (isOlder(best, version->components)) best = version->components;
    }
    std::set<std::string> older;
    for (const auto& [name, version] : versions)
        if (isOlder(version.components, newest[version.family])) older.insert(name);
    return older;
}

} // namespace norvale::OlderVersions
