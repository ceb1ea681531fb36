#pragma once

#include <FileScanKit/DiskTree.h>
#include <compare>
#include <functional>
#include <string>

namespace norvale {

/// An item of a measured place together with the folder that holds it. The root is never one.
struct SpaceSelection {
    DiskTree::Item item;
    DiskTree::Directory parent;

    auto operator<=>(const SpaceSelection&) const = default;

    /// Null for a file.
    const DiskTree::Directory* directory() const { return std::get_if<DiskTree::Directory>(&item); }
    std::string path(const DiskTree& tree) const { return tree.itemPath(item, parent); }
};

} // namespace norvale

template <>
struct std::hash<norvale::SpaceSelection> {
    std::size_t operator()(const norvale::SpaceSelection& selection) const {
        auto row = std::visit([](auto each) { return each.index; }, selection.item);
        return std::hash<std::uint64_t>()(static_cast<std::uint64_t>(row) << 1 | selection.item.index());
    }
};
