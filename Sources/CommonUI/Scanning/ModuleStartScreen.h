#pragma once

#include "ModuleTile.h"

namespace norvale {

/// Greets the user in a section: its icon, its name and what it does, and below them what can be done. Takes all the
/// room, and scrolls where that isn't enough.
struct ModuleStartScreen {
    std::string symbol, title, summary;
    Children content;
    View body(Context& context) const;
};

/// The start screen of a section that scans.
struct ModuleScanStartScreen {
    std::string symbol, title, summary;
    bool canScan = true;
    std::string historyTitle;
    /// Opens what the section removed lately; without it there is no button for that.
    std::function<void()> onHistory;
    std::function<void()> onScan;
    /// What to search, and where.
    View options;
    View body(Context& context) const;
};

/// A low bar with a section's name.
struct ModuleHeaderBar {
    std::string symbol, title;
    View trailing;
    View body(Context& context) const;
};

} // namespace norvale
