#pragma once

#include <TableExport/ExportTable.h>

#include "Views.h"

namespace norvale {

/// Offers to export what a screen lists.
struct ExportMenu {
    std::vector<ExportFormat> formats;
    bool disabled = false;
    /// The tooltip.
    std::string help;
    std::function<void(ExportFormat)> exportAs;

    View body(Context& context) const;
};

/// The same in a context menu. Whether it covers the selection or the list is up to the section.
MenuItem exportMenuItems(const std::vector<ExportFormat>& formats, bool hasSelection,
                         const std::function<void(ExportFormat)>& exportAs);

} // namespace norvale
