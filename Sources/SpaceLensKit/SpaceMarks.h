#pragma once

#include "SpaceSelection.h"

#include <cstdint>
#include <optional>
#include <span>
#include <unordered_set>

namespace norvale {

/// The items checked for removal. A checked folder covers everything in it, so nothing inside is checked by itself and
/// no byte counts twice.
class SpaceMarks {
public:
    const std::unordered_set<SpaceSelection>& items() const { return items_; }
    std::size_t count() const { return items_.size(); }
    bool isEmpty() const { return items_.empty(); }
    /// Whether exactly this item was checked.
    bool contains(const SpaceSelection& item) const { return items_.contains(item); }
    /// Whether the item would be removed: it or a folder above it is checked.
    bool covers(const SpaceSelection& item, const DiskTree& tree) const;
    std::int64_t totalBytes(const DiskTree& tree) const;

    void check(const SpaceSelection& item, const DiskTree& tree);
    void uncheck(const SpaceSelection& item) { items_.erase(item); }
    void remove(std::span<const SpaceSelection> items);
    void clear() { items_.clear(); }

    bool operator==(const SpaceMarks&) const = default;

private:
    /// Whether the folder or one above it is checked.
    bool coversInside(DiskTree::Directory directory, const DiskTree& tree) const;

    std::unordered_set<SpaceSelection> items_;
};

} // namespace norvale
