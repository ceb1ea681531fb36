#pragma once

#include "DuplicateGroupRow.h"

#include <TableExport/ExportTable.h>

namespace norvale {

/// The copies of these groups as a table to save, one a line.
ExportTable duplicatesTable(const DuplicateGroupRows& groups, const std::string& place, std::int64_t minimumSize);

} // namespace norvale
