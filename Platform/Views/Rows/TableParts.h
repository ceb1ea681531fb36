#pragma once

#include "Rows.h"
#include "TableCells.h"

namespace mac {

/// What a section of rows begins with.
View tableSectionTitle(const std::string& title);

/// The height of the titles of the columns.
inline constexpr double tableHead = 26;

/// The titles of the columns with the rows below.
View table(std::shared_ptr<TableWidths> widths, std::vector<TableColumn> columns,
           std::optional<Binding<SortOrder>> order, Rows rows);

} // namespace mac
