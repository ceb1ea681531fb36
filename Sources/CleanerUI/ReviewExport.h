#pragma once

#include "CleanupFindings.h"

#include <TableExport/ExportTable.h>

namespace norvale {

/// Everything found as a table, one item a row.
ExportTable reviewTable(const CleanupFindings& findings, const ItemSelection& selection, mac::Date now);

} // namespace norvale
