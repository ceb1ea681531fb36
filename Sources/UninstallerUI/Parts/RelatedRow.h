#pragma once

#include "UninstallerSession.h"

#include <CommonUI/Views.h>

namespace norvale {

/// The checkbox of an app; a lock when it can't be uninstalled.
struct AppMarkToggle {
    AppChoices& choices;
    InstalledApp app;
    View body(Context&) const;
};

/// Whether a file goes with its app.
struct ItemChoiceToggle {
    AppChoices& choices;
    RelatedItem item;
    View body(Context&) const;
};

/// The small lock in place of a checkbox.
struct RowLock {
    std::string help;
    View body(Context&) const;
};

struct ItemBadges {
    RelatedItem item;
    std::optional<MeasuredSize> size;
    View body(Context& context) const;
};

/// What stands at the start of a row.
enum class RowControl { toggle, lock, none };

/// A file of an app or of a leftover, or the app itself.
struct RelatedRow {
    UninstallerSession& session;
    std::string path;
    std::optional<MeasuredSize> size; ///< nothing while it is measured
    std::optional<RelatedItem> item = {};
    std::optional<InstalledApp> app = {}; ///< whose file it is; without it the row offers no export
    RowControl control = RowControl::none;
    std::string note = {};
    View body(Context&) const;
};

} // namespace norvale
