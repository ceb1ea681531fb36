#pragma once

#include "ItemOwner.h"

#include <CleanupEngine/OwnerTable.h>

#include <memory>
#include <unordered_map>

namespace norvale {

/// Names the owner of each found item. Made once for a scan: it knows the apps that are installed at that moment, and
/// answers from memory from then on. Making it blocks; one thread at a time may ask.
class OwnerResolver {
public:
    /// Items with the same owner share the answer.
    using Owner = std::shared_ptr<const ItemOwner>;

    explicit OwnerResolver(OwnerTable table);

    /// Never null.
    Owner owner(const std::string& itemPath, const CleanupRule& rule);

private:
    using AppPath = const std::string*;

    Owner resolve(const std::string& itemPath, const CleanupRule& rule);
    Owner ownerOfEntry(const OwnerEntry& entry);
    Owner ownerOfApp(AppPath app);
    AppPath appOfEntry(const OwnerEntry& entry) const;
    AppPath appWithIdentifier(const std::string& identifier) const;
    AppPath appNamed(const std::string& candidate) const;

    OwnerTable table_;
    std::unordered_map<std::string, std::string> appsByIdentifier_; ///< in lower case
    std::unordered_map<std::string, std::string> appsByName_;       ///< in lower case
    std::unordered_map<const void*, Owner> known_;                  ///< by app path or table entry
    std::unordered_map<std::string, Owner> ownerOfItem_;
    Owner macOS_, other_;
};

} // namespace norvale
