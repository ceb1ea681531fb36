#pragma once

#include <memory>
#include <vector>

#include "Context.h"
#include "TableColumns.h"

namespace mac {

/// The widths of a table's columns, which its header and all of its rows share while it is on screen.
class TableWidths {
public:
    /// Widths that were chosen stay when a column gets another title.
    void setColumns(std::vector<TableColumn> columns);
    /// The widths for the room that a row has, gaps not counted.
    const std::vector<double>& fitting(double room);
    /// Makes a column that much wider than it was when the drag began, at the expense of those behind it.
    void resize(std::size_t column, double by);
    void endResizing() { start_.clear(); }
    /// The room that the columns need, gaps included.
    double least() const;

    static constexpr double gap = 12;

private:
    std::vector<TableColumn> columns_;
    std::vector<double> chosen_, fitted_;
    /// While a drag lasts: the widths it began with.
    std::vector<double> start_;
    double room_ = -1;
};

/// The widths that belong to this place.
std::shared_ptr<TableWidths> tableWidths(Context& context, const std::vector<TableColumn>& columns);

} // namespace mac
