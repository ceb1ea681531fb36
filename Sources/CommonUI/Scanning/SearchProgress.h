#pragma once

#include "Views.h"

namespace norvale {

/// How far a search is that was started again from a section's results. It takes their place; a first search shows
/// `ModuleScanProgress`.
struct SearchProgress {
    /// "Looking for files…"
    std::string text;
    /// One line below it, such as a count of files; empty while there is nothing to count.
    std::string detail;
    /// 0 to 1, nothing while the section can't tell.
    std::optional<double> progress;
    /// Of the button "Stop", and of the Escape key.
    std::function<void()> stop;

    View body(Context& context) const;
};

} // namespace norvale
