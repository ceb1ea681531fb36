#pragma once

#include <SectionKit/TrashHistoryModel.h>

#include "Views.h"

namespace norvale {

/// The two sheets of a section that moves files to the Trash: the removal, from the question to the result, and what
/// was removed lately.
///
///     .modifier(RemovalSheets{.trash = session.trash,
///                             .showsHistory = session.showsHistory,
///                             .isRemoving = [&session] { return session.isRemoving(); },
///                             .removal = [&session] { return RemovalView{session}; },
///                             .closeRemoval = [&session] { session.closeRemoval(); }})
struct RemovalSheets {
    TrashHistoryModel& trash;
    Binding<bool> showsHistory;
    /// Asked at each redraw.
    std::function<bool()> isRemoving;
    std::function<View()> removal;
    /// Runs when the sheet is closed by other means than its buttons.
    std::function<void()> closeRemoval;

    View body(View screen, Context& context) const;
};

} // namespace norvale
