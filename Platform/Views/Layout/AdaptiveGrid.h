#pragma once

#include "View.h"

namespace mac {

struct AdaptiveGridOptions {
    double minimumColumnWidth = 100;
    double maximumColumnWidth = infinity;
    double spacing = 8;
};

/// As many equally wide columns as fit, filled row by row; the cells of a row are aligned at their top. Only those in
/// view are built.
struct AdaptiveGrid : View {
    AdaptiveGrid(AdaptiveGridOptions options, Children cells);
};

/// Where the columns lie in a grid of this width.
struct AdaptiveColumns {
    int count = 1;
    double width = 0;
    /// The columns are centred when they don't fill the grid.
    double leading = 0;

    AdaptiveColumns(const AdaptiveGridOptions& options, double gridWidth);
};

} // namespace mac
