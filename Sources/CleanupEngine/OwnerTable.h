#pragma once

#include "RuleSet.h"

#include <string>
#include <vector>

namespace norvale {

/// Tells from an item's path whose it is.
struct OwnerTable {
    std::vector<OwnerEntry> entries; ///< the first one that fits counts, but the longest path comes before all
    std::string home;                ///< what "~" stands for
    NamePatterns appleNames;

    static OwnerTable empty(std::string home) { return {.home = std::move(home)}; }

    /// Null when nobody is known. The entry belongs to the table.
    const OwnerEntry* owner(const std::string& itemPath) const;

    /// Whether the item is one of Apple's own.
    bool isApple(const std::string& itemPath) const;

private:
    const OwnerEntry* ownerByPath(const std::string& itemPath) const;
    const OwnerEntry* ownerByName(const std::string& itemPath) const;
};

} // namespace norvale
