#include "OwnerTable.h"

#include <Files/Path.h>
#include <SafeDelete/PathRules.h>
#include <SafeDelete/RunningAppMatcher.h>
#include <Text/Characters.h>
#include <Text/Compare.h>

#include <algorithm>
#include <unistd.h>

namespace norvale {
namespace {

std::string expanded(const std::string& match, const std::string& home) {
    if (match.starts_with("~/")) return standardizedPath(mac::joined(home, match.substr(2)));
    constexpr std::string_view placeholder = "{uid}";
    std::string path = match;
    for (auto place = path.find(placeholder); place != path.npos; place = path.find(placeholder))
        path.replace(place, placeholder.size(), std::to_string(::getuid()));
    return standardizedPath(path);
}

/// Whether the text is the name, or goes on after it with a dot.
bool isOrContinues(std::string_view text, std::string_view name) {
    return text.starts_with(name) && (text.size() == name.size() || text[name.size()] == '.');
}

} // namespace

const OwnerEntry* OwnerTable::owner(const std::string& itemPath) const {
    const OwnerEntry* owner = ownerByPath(itemPath);
    return owner ? owner : ownerByName(itemPath);
}

const OwnerEntry* OwnerTable::ownerByPath(const std::string& itemPath) const {
    const OwnerEntry* best = nullptr;
    for (const OwnerEntry& entry : entries) {
        if (!entry.isPath()) continue;
        if (best && mac::characterCount(entry.match) <= mac::characterCount(best->match)) continue;
        if (isSameOrInside(itemPath, expanded(entry.match, home))) best = &entry;
    }
    return best;
}

const OwnerEntry* OwnerTable::ownerByName(const std::string& itemPath) const {
    const auto candidates = RunningAppMatcher::candidateNames(itemPath);
    const auto fits = [&](const OwnerEntry& entry) {
        if (entry.isPath()) return false;
        const std::string name = mac::lowercased(entry.match);
        return std::ranges::any_of(candidates,
                                   [&](const std::string& candidate) { return isOrContinues(candidate, name); });
    };
    const auto entry = std::ranges::find_if(entries, fits);
    return entry == entries.end() ? nullptr : &*entry;
}

bool OwnerTable::isApple(const std::string& itemPath) const {
    return std::ranges::any_of(RunningAppMatcher::candidateNames(itemPath), [&](const std::string& candidate) {
        return matchesAny(appleNames, candidate, LetterCase::isIgnored);
    });
}

} // namespace norvale
