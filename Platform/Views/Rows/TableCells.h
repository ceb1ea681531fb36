#pragma once

#include "Element.h"
#include "TableWidths.h"

namespace mac {

/// One view in each column.
View tableCells(std::shared_ptr<TableWidths> widths, std::vector<TableColumn> columns, std::vector<View> cells);

/// The elements of views side by side. One that shows nothing keeps its place.
std::vector<std::unique_ptr<Element>> builtCells(Context& context, const std::vector<View>& views);

} // namespace mac
