#pragma once

#include <optional>
#include <string>
#include <vector>

#include "Geometry.h"

namespace mac {

struct TableColumn {
    std::string title;
    /// A fixed width; otherwise the column is at least `minWidth` wide and takes what is left beyond `idealWidth`.
    std::optional<double> width;
    double minWidth = 30, idealWidth = 100;
    std::optional<double> maxWidth;
    /// What a click on the title sorts by; empty for a column that can't be sorted.
    std::string sortKey;
    HorizontalAlignment alignment = HorizontalAlignment::leading;
    /// Whether it takes a share of the room that is left; others change their width only when they are dragged.
    bool grows = true;
    /// Shown when the pointer rests on the title.
    std::string help;

    double least() const { return width.value_or(minWidth); }
    double most() const { return width.value_or(maxWidth.value_or(infinity)); }
    bool hasWidthsOf(const TableColumn& other) const {
        return width == other.width && minWidth == other.minWidth && idealWidth == other.idealWidth &&
               maxWidth == other.maxWidth;
    }
    bool operator==(const TableColumn&) const = default;
};

/// What a table is sorted by, the most important first.
struct SortKey {
    std::string key;
    bool isAscending = true;
    bool operator==(const SortKey&) const = default;
};
using SortOrder = std::vector<SortKey>;

/// The order after a click on a column's title: that column first, ascending; the other way round when it was first.
SortOrder sortedBy(const std::string& key, SortOrder before);

/// Makes the widths fit the visible one. Where there is too much, each column gives the same share of what it has above
/// its least width; room that is left goes to the columns that may grow.
std::vector<double> fitColumns(const std::vector<TableColumn>& columns, std::vector<double> widths, double visible);

} // namespace mac
