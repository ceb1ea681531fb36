#pragma once

#include "ScrollBar.h"
#include "TableWidths.h"

namespace mac {

/// The titles of the columns: a click on one sorts, the space between two of them changes their widths. They move
/// sideways with the rows below, which have that margin at both sides.
View tableTitles(const std::shared_ptr<TableWidths>& widths, const std::vector<TableColumn>& columns,
                 const std::optional<Binding<SortOrder>>& order, std::shared_ptr<Scrolling> scrolling, double margin);

} // namespace mac
