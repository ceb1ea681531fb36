#include "DuplicatesRemovalViews.h"

#include "DuplicatesTexts.h"

#include <CommonUI/RemovalBar.h>
#include <CommonUI/RemovalConfirmation.h>
#include <CommonUI/TrashRemovalViews.h>
#include <Text/Localized.h>

namespace norvale {

View DuplicatesRemovalBar::body(Context&) const {
    auto& shared = session;
    const std::size_t count = session.markedCount();
    const View selectExtras =
        Button(localized("Select Extras"), [&shared] { shared.selectExtras(shared.visibleRows); })
            .disabled(session.visibleRows->empty())
            .help(localized("In every group shown, keeps one copy and checks the others. Copies in Downloads are "
                            "checked first; otherwise the copy that was added to its folder first stays."))
            .fixedSize();
    return RemovalBar{.summary = DuplicatesTexts::checked(count, session.markedBytes),
                      .uncheckAll = count == 0 ? std::function<void()>() : [&shared] { shared.unmark(shared.rows); },
                      .choices = {selectExtras},
                      .historyHelp = localized("Put back copies you moved to the Trash"),
                      .showHistory = [&shared] { shared.isHistoryPresented = true; },
                      .canRemove = count > 0,
                      .remove = [&shared] { shared.beginRemoval(); }};
}

namespace {

RemovalList::Row row(const DuplicateFileRow& copy) {
    return {.name = copy.name(), .folder = copy.folder, .bytes = copy.file.allocatedSize, .path = copy.file.path};
}

View confirmation(DuplicatesSession& session) {
    const std::size_t count = session.markedCount();
    return RemovalConfirmation{
        .title = localized("Move %lld copies to the Trash?", count),
        .items = RemovalList{.count = count,
                             .row = [&session](std::size_t number) { return row(*session.markedFiles->at(number)); },
                             .height = 240},
        .totalTitle = localized("Space to free"),
        .totalBytes = session.markedBytes,
        .note = localized("One copy of every file stays where it is. Norvale compares the files once more before "
                          "moving them. You can put them back from Recently Removed until you empty the Trash; that is "
                          "when space is freed."),
        .cancel = [&session] { session.closeRemoval(); },
        .confirm = [&session] { session.confirmRemoval(); },
    };
}

View page(DuplicatesSession& session) {
    const auto close = [&session] { session.closeRemoval(); };
    switch (session.removalStage().kind) {
    case TrashRemovalStage::none: return {};
    case TrashRemovalStage::confirming: return confirmation(session);
    case TrashRemovalStage::running:
        return TrashProgressView{localized("Comparing once more and moving to the Trash…"),
                                 session.removalStage().progress, close};
    case TrashRemovalStage::finished: break;
    }
    return TrashResultView{session.removalResult(), TrashNoun::copy, session.putBackRecord(), session.trash, close};
}

} // namespace

View DuplicatesRemovalFlowView::body(Context&) const { return page(session).padding(20).frame({.width = 560}); }

} // namespace norvale
