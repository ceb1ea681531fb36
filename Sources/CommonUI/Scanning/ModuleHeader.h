#pragma once

#include "ModuleScanOrb.h"

namespace norvale {

/// The head of every results screen: the section's name and a line about what it found, its controls and actions, and
/// the orb that scans anew.
struct ModuleHeader {
    std::string title, summary;
    std::optional<ModuleScan> scan;
    /// At the left of the second row, and at its right. There is none without them.
    View controls = {}, actions = {};

    View body(Context& context) const;
};

} // namespace norvale
