#pragma once

#include <SectionKit/TrashRemovalFlow.h>

#include "Views.h"

namespace norvale {

/// The bar below a list of files that can be checked: how much is checked, and the way to the Trash.
///
///     RemovalBar{.removal = session.removal,
///                .summary = FileTexts::checked(count, bytes),
///                .uncheckAll = count > 0 ? [&session] { session.unmarkAll(); } : std::function<void()>(),
///                .historyHelp = localized("Put back files you moved to the Trash"),
///                .showsHistory = session.isHistoryPresented}
struct RemovalBar {
    TrashRemovalFlow& removal;
    std::string summary;
    /// Without it there is no button for that.
    std::function<void()> uncheckAll;
    /// Further buttons, such as one that checks.
    Children choices = {};
    std::string historyHelp;
    Binding<bool> showsHistory;

    View body(Context& context) const;
};

} // namespace norvale
