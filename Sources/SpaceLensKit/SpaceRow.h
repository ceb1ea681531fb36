#pragma once

#include "SpaceSelection.h"

#include <cstdint>
#include <memory>
#include <optional>
#include <vector>

namespace norvale {

/// One row of the outline, by what it stands for: small, as there may be hundreds of thousands.
struct SpaceRow {
    enum class Kind : std::uint8_t { directory, file, smaller, unscanned };

    Kind kind = Kind::directory;
    std::int32_t index = 0; ///< of the directory or the file; of the folder whose smaller items these are
    DiskTree::Directory parent{};

    auto operator<=>(const SpaceRow&) const = default;

    static SpaceRow of(const SpaceSelection& item) {
        auto index = std::visit([](auto each) { return each.index; }, item.item);
        return {item.directory() ? Kind::directory : Kind::file, index, item.parent};
    }
    static SpaceRow smallerItemsOf(DiskTree::Directory folder) { return {Kind::smaller, folder.index, folder}; }

    /// Nothing for rows that stand for no single item.
    std::optional<SpaceSelection> selection() const {
        if (kind == Kind::directory) return SpaceSelection{DiskTree::Directory{index}, parent};
        if (kind == Kind::file) return SpaceSelection{DiskTree::File{index}, parent};
        return std::nullopt;
    }
};

using SpaceRows = std::shared_ptr<const std::vector<SpaceRow>>;

} // namespace norvale

template <>
struct std::hash<norvale::SpaceRow> {
    std::size_t operator()(const norvale::SpaceRow& row) const {
        return static_cast<std::size_t>(row.kind) << 32 | static_cast<std::uint32_t>(row.index);
    }
};
