#pragma once

#include <optional>
#include <vector>

#include "State.h"
#include "View.h"

namespace mac {

/// One part of a `SplitView`. With equal minimum and maximum its size is fixed.
struct Pane {
    View content;
    double minimum = 0, maximum = infinity;
    /// At first; panes without one share what is left.
    std::optional<double> ideal;
    /// Slides out of sight and back.
    bool isCollapsed = false;
};

struct SplitViewOptions {
    Axis axis = Axis::horizontal;
    /// Without a line the panes look like one surface.
    bool showsDividers = true;
};

/// Panes side by side or one below the other, with dividers that can be dragged where the panes' limits allow it.
///
///     SplitView{{.axis = Axis::vertical}, {{GroupTable{session}, 160}, {CopiesTable{session}, 120}}}
struct SplitView : View {
    SplitView(SplitViewOptions options, std::vector<Pane> panes);
};

} // namespace mac
