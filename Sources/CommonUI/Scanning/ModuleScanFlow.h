#pragma once

#include "Views.h"

namespace norvale {

/// The root of every section that scans: its start screen while idle, its scanning view during a first scan, else its
/// results, which also show a failure. The scanning view stays for at least two seconds, so that a quick scan doesn't
/// make the screen flash.
struct ModuleScanFlow {
    bool isIdle, isBusy;
    View start, scanning, results;

    View body(Context& context) const;
};

/// The usual scanning view.
struct ModuleScanProgress {
    /// Inside the ring.
    std::string title;
    /// One line below it, such as a count of files.
    std::string detail;
    /// 0 to 1, nothing while the section can't tell.
    std::optional<double> progress;
    std::string stopTitle;
    /// Without it there is no button to stop.
    std::function<void()> onStop;

    View body(Context& context) const;
};

} // namespace norvale
