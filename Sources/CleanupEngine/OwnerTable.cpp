/*
 * Finds the owner of an item through two hash maps built in the constructor, one keyed by path and
 * one by name. The look-up by path goes first and climbs from the item to its parents; names are
 * tried only when no path fits. Both maps hold positions in entries_, so that list must not change
 * after construction.
 */
#include "OwnerTable.h"

#include <Files/Path.h>
#include <SafeDelete/PathRules.h>
#include <SafeDelete/RunningAppMatcher.h>
#include <Text/Compare.h>

#include <algorithm>
#include <unistd.h>

namespace norvale {
namespace {

std::string expanded(const std::string& match, const std::string& home) {
    if (match.starts_with("~/")) return standardizedPath(mac::joined(home, match.substr(2)));
    constexpr std::string_view placeholder = "{uid}";
    std::string path = match;
    // The loop ends because the digits put in can't form the placeholder again.
    for (auto place = path.find(placeholder); place != path.npos; place = path.find(placeholder))
        path.replace(place, placeholder.size(), std::to_string(::getuid()));
    return standardizedPath(path);
}

} // namespace

OwnerTable::OwnerTable(std::vector<OwnerEntry> entries, const std::string& home, NamePatterns appleNames) :
    entries_(std::move(entries)), appleNames_(std::move(appleNames)) {
    for (std::size_t number = 0; number < entries_.size(); ++number) {
        const OwnerEntry& entry = entries_[number];
        // try_emplace keeps the position already stored, so of two entries with the same key the
        // first wins.
        if (entry.isPath())
            byPath_.try_emplace(expanded(entry.match, home), number);
        else
            byName_.try_emplace(mac::lowercased(entry.match), number);
    }
}

const OwnerEntry* OwnerTable::owner(const std::string& itemPath) const {
    const OwnerEntry* owner = ownerByPath(itemPath);
    return owner ? owner : ownerByName(itemPath);
}

const OwnerEntry* OwnerTable::ownerByPath(const std::string& itemPath) const {
    if (byPath_.empty()) return nullptr;
    // The climb meets the longest path first: for "/a/b/c", an entry "/a/b" wins over "/a".
    for (std::string path = standardizedPath(itemPath); path.size() > 1; path = mac::parent(path))
        if (const auto entry = byPath_.find(path); entry != byPath_.end()) return &entries_[entry->second];
    return nullptr;
}

/// A candidate is an entry's name, or goes on after it with a dot.
const OwnerEntry* OwnerTable::ownerByName(const std::string& itemPath) const {
    if (byName_.empty()) return nullptr;
    std::size_t best = entries_.size();
    for (const std::string& candidate : RunningAppMatcher::candidateNames(itemPath)) {
        // "com.foo.bar" is looked up as "com", as "com.foo" and then whole, when end is npos.
        for (auto end = candidate.find('.'); true; end = candidate.find('.', end + 1)) {
            const auto entry = byName_.find(candidate.substr(0, end));
            // The lowest position wins, so the order of the entries decides and not the length of
            // the name.
            if (entry != byName_.end()) best = std::min(best, entry->second);
            if (end == candidate.npos) break;
        }
    }
    return best < entries_.size() ? &entries_[best] : nullptr;
}

bool OwnerTable::isApple(const std::string& itemPath) const {
    return std::ranges::any_of(RunningAppMatcher::candidateNames(itemPath), [&](const std::string& candidate) {
        return matchesAny(appleNames_, candidate, LetterCase::isIgnored);
    });
}

} // namespace norvale
