#pragma once

#include "LargeFileRow.h"

#include <TableExport/ExportTable.h>

namespace norvale {

/// The files as a table to save.
ExportTable largeFilesTable(const LargeFileRows& rows, const std::string& place, std::int64_t minimumSize);

} // namespace norvale
