/*
 * Shows the checked files of a SampleSession as a bar below the list and as a removal sheet.
 * Neither view holds state: each body reads the session, and the buttons call back into it. The
 * bar's beginRemoval starts a removal, and the sheet's page then follows removalStage from the
 * question through the progress to the result.
 */
#include "SampleRemovalView.h"

#include "SampleTexts.h"

#include <CommonUI/RemovalBar.h>
#include <CommonUI/RemovalConfirmation.h>
#include <CommonUI/TrashRemovalViews.h>
#include <Text/Localized.h>
#include <Views/FileIcons.h>

namespace norvale {

View SampleRemovalBar::body(Context&) const {
    // Capturing this local reference binds the closures to the session itself; naming the member
    // in them would capture this, and the view may be gone by the time of a click.
    auto& shared = session;
    const auto& files = *session.checkedFiles;
    // Without checked files uncheckAll is an empty function and canRemove is false.
    return RemovalBar{.summary = SampleTexts::checked(files),
                      .uncheckAll = files.empty() ? std::function<void()>() : [&shared] { shared.uncheckAll(); },
                      .historyHelp = localized("Put back files you moved to the Trash"),
                      .showHistory = [&shared] { shared.showsHistory = true; },
                      .canRemove = !files.empty(),
                      .remove = [&shared] { shared.beginRemoval(); }};
}

namespace {

RemovalList::Row row(const SampleFile& file) {
    return {.icon = fileIcon(file.path),
            .name = file.name(),
            .folder = file.folder,
            .bytes = file.bytes,
            .path = file.path};
}

View confirmation(SampleSession& session) {
    const auto& files = *session.checkedFiles;
    // The count, title and total are taken now, while each row is fetched from the session when
    // asked for, so the checked files must stay the same while the question is up.
    return RemovalConfirmation{
        .title = localized("Move %lld files to the Trash?", files.size()),
        .items =
            RemovalList{files.size(), [&session](std::size_t number) { return row((*session.checkedFiles)[number]); }},
        .totalTitle = localized("Total"),
        .totalBytes = totalBytes(files),
        .note = localized("While they are in the Trash, you can put them back from Recently Removed."),
        .cancel = [&session] { session.closeRemoval(); },
        .confirm = [&session] { session.confirmRemoval(); },
    };
}

View page(SampleSession& session) {
    const auto close = [&session] { session.closeRemoval(); };
    // Only the finished stage leaves the switch and reaches the result view below it.
    switch (session.removalStage().kind) {
    case TrashRemovalStage::none: return {};
    case TrashRemovalStage::confirming: return confirmation(session);
    case TrashRemovalStage::running:
        return TrashProgressView{localized("Moving to the Trash…"), session.removalStage().progress, close};
    case TrashRemovalStage::finished: break;
    }
    // closeRemoval serves as the close action here as well as for the progress and for Cancel.
    return TrashResultView{session.removalResult(), TrashNoun::file, session.putBackRecord(), session.trash, close};
}

} // namespace

View SampleRemovalView::body(Context&) const { return page(session).padding(20).frame({.width = 500}); }

} // namespace norvale
