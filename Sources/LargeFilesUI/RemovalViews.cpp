/*
 * Describes the bar and the question through which the user starts a removal. Both take their
 * count and total from the session's markedFiles and markedBytes, so they agree with each other.
 * The question's confirm button leads to confirmRemoval with its default argument, which is a real
 * run and not a dry one.
 */
#include "RemovalViews.h"

#include "LargeFilesTexts.h"

#include <CommonUI/FileActions.h>
#include <CommonUI/RemovalBar.h>
#include <CommonUI/RemovalConfirmation.h>
#include <Text/Localized.h>

namespace norvale {

View LargeFilesRemovalBar::body(Context&) const {
    // The callbacks can run after this call, so they capture the session, which lives as long as
    // the app, and not this view.
    auto& shared = session;
    const std::size_t count = session.markedFiles->size();
    // An empty function says that there is nothing to uncheck.
    return RemovalBar{.removal = shared.removal,
                      .summary = LargeFilesTexts::checked(count, session.markedBytes),
                      .uncheckAll = count == 0 ? std::function<void()>() : [&shared] { shared.unmarkAll(); },
                      .historyHelp = localized("Put back files you moved to the Trash"),
                      .showsHistory = shared.isHistoryPresented};
}

namespace {

RemovalList::Row row(const LargeFile& file) {
    return {.icon = FileActions::typeIcon(file.typeIdentifier),
            .name = file.name(),
            .bytes = file.allocatedSize,
            .path = file.path};
}

} // namespace

View LargeFilesRemovalQuestion::body(Context&) const {
    auto& shared = session;
    const std::size_t count = session.markedFiles->size();
    // The count is fixed here, while a row looks up its file in the current markedFiles when
    // asked.
    return RemovalConfirmation{
        .removal = shared.removal,
        .title = localized("Move %lld files to the Trash?", count),
        .items = RemovalList{count, [&shared](std::size_t number) { return row(shared.markedFiles->at(number)); }},
        .totalTitle = localized("Total"),
        .totalBytes = session.markedBytes,
        .note = localized("The files go to the Trash. While they are there, you can put them back from Recently "
                          "Removed. Space is freed when you empty the Trash."),
        .confirm = [&shared] { shared.confirmRemoval(); },
    };
}

} // namespace norvale
