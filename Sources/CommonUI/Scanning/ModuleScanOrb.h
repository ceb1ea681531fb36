#pragma once

#include "ModulePaletteStyle.h"

namespace norvale {

/// What a section says about its scan.
struct ModuleScan {
    bool isBusy = false;
    /// Of the running scan, 0 to 1, nothing while it can't tell.
    std::optional<double> progress;
    bool isEnabled = true;
    std::string help;
    std::function<void()> action;
};

/// The round button in the header: starts a scan and shows how far it is.
struct ModuleScanOrb {
    ModuleScan scan;
    View body(Context& context) const;
};

} // namespace norvale
