#pragma once

#include "ExportTable.h"

namespace norvale {

/// How wide each column of a printed table is, in points. Columns follow their content: they are as wide as their
/// longest line if there is room, and otherwise at least as wide as their longest word.
std::vector<double> columnWidths(const ExportTable& table, double pageWidth);

} // namespace norvale
