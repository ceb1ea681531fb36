#pragma once

#include "RuleSet.h"

#include <string>
#include <unordered_map>
#include <vector>

namespace norvale {

/// Tells from an item's path whose it is. Made once for a scan; each answer takes a few look-ups.
class OwnerTable {
public:
    OwnerTable() = default;
    /// The first entry that fits counts, but the longest path comes before all. `home` is what "~" stands for.
    OwnerTable(std::vector<OwnerEntry> entries, const std::string& home, NamePatterns appleNames = {});

    /// Null when nobody is known. The entry belongs to the table.
    const OwnerEntry* owner(const std::string& itemPath) const;

    /// Whether the item is one of Apple's own.
    bool isApple(const std::string& itemPath) const;

private:
    const OwnerEntry* ownerByPath(const std::string& itemPath) const;
    const OwnerEntry* ownerByName(const std::string& itemPath) const;

    std::vector<OwnerEntry> entries_;
    NamePatterns appleNames_;
    /// The first entry for each path and for each lower-case name.
    std::unordered_map<std::string, std::size_t> byPath_, byName_;
};

} // namespace norvale
