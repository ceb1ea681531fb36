#pragma once

#include "Views.h"

namespace norvale {

/// The bar below a list of files that can be checked: how much is checked, and the way to the Trash.
///
///     RemovalBar{.summary = FileTexts::checked(count, bytes),
///                .uncheckAll = count > 0 ? [&session] { session.uncheckAll(); } : std::function<void()>(),
///                .historyHelp = localized("Put back files you moved to the Trash"),
///                .showHistory = [&session] { session.showsHistory = true; },
///                .canRemove = count > 0,
///                .remove = [&session] { session.beginRemoval(); }}
struct RemovalBar {
    std::string summary;
    /// Without it there is no button for that.
    std::function<void()> uncheckAll;
    /// Further buttons, such as one that checks.
    Children choices = {};
    std::string historyHelp;
    std::function<void()> showHistory;
    bool canRemove = false;
    std::function<void()> remove;

    View body(Context& context) const;
};

} // namespace norvale
