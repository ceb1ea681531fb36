#pragma once

#include <SectionKit/TrashRemovalFlow.h>

#include "Views.h"

namespace norvale {

/// The two sheets of a section that moves files to the Trash: the removal, from the question to the result, and what
/// was removed lately.
///
///     .modifier(RemovalSheets{.removal = session.removal,
///                             .showsHistory = session.isHistoryPresented,
///                             .noun = TrashNoun::file,
///                             .question = [&session] { return removalQuestion(session); },
///                             .progress = [&session] { return removalProgress(session); }})
struct RemovalSheets {
    TrashRemovalFlow& removal;
    Binding<bool> showsHistory;
    /// What the result counts.
    TrashNoun noun;
    /// A `RemovalConfirmation`, and a `TrashProgressView` or `CountedProgressView`. Asked at each redraw.
    std::function<View()> question, progress;
    double width = 500;

    View body(View screen, Context& context) const;
};

} // namespace norvale
