/*
 * Connects the checked copies to the shared removal views: a bar that sums them up and a question
 * that lists them before they go. Both read the count and bytes from the session and pass its
 * removal flow on, so they describe the same selection.
 */
#include "DuplicatesRemovalViews.h"

#include "DuplicatesTexts.h"

#include <CommonUI/RemovalBar.h>
#include <CommonUI/RemovalConfirmation.h>
#include <Text/Localized.h>

namespace norvale {

View DuplicatesRemovalBar::body(Context&) const {
    auto& shared = session;
    const std::size_t count = session.markedCount();
    // Works on the groups shown, so copies in groups hidden by the filter or the search text are
    // not checked by it. Unchecking below takes all rows instead and reaches hidden groups too.
    const View selectExtras =
        Button(localized("Select Extras"), [&shared] { shared.selectExtras(shared.visibleRows); })
            .disabled(session.visibleRows->empty())
            .help(localized("In every group shown, keeps one copy and checks the others. Copies in Downloads are "
                            "checked first; otherwise the copy that was added to its folder first stays."))
            .fixedSize();
    return RemovalBar{.removal = shared.removal,
                      .summary = DuplicatesTexts::checked(count, session.markedBytes),
                      .uncheckAll = count == 0 ? std::function<void()>() : [&shared] { shared.unmark(shared.rows); },
                      .choices = {selectExtras},
                      .historyHelp = localized("Put back copies you moved to the Trash"),
                      .showsHistory = shared.isHistoryPresented};
}

namespace {

RemovalList::Row row(const DuplicateFileRow& copy) {
    return {.name = copy.name(), .folder = copy.folder, .bytes = copy.file.allocatedSize, .path = copy.file.path};
}

} // namespace

View DuplicatesRemovalQuestion::body(Context&) const {
    auto& shared = session;
    const std::size_t count = session.markedCount();
    return RemovalConfirmation{
        .removal = shared.removal,
        .title = localized("Move %lld copies to the Trash?", count),
        .items = RemovalList{.count = count,
                             .row = [&shared](std::size_t number) { return row(*shared.markedFiles->at(number)); },
                             .height = 240},
        .totalTitle = localized("Space to free"),
        .totalBytes = session.markedBytes,
        .note = localized("One copy of every file stays where it is. Norvale compares the files once more before "
                          "moving them. You can put them back from Recently Removed until you empty the Trash; that is "
                          "when space is freed."),
        .confirm = [&shared] { shared.confirmRemoval(); },
    };
}

} // namespace norvale
