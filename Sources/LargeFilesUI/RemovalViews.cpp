#include "RemovalViews.h"

#include "LargeFilesTexts.h"

#include <CommonUI/FileActions.h>
#include <CommonUI/RemovalBar.h>
#include <CommonUI/RemovalConfirmation.h>
#include <CommonUI/TrashRemovalViews.h>
#include <Text/Localized.h>

namespace norvale {

View LargeFilesRemovalBar::body(Context&) const {
    auto& shared = session;
    const std::size_t count = session.markedFiles->size();
    return RemovalBar{.summary = LargeFilesTexts::checked(count, session.markedBytes),
                      .uncheckAll = count == 0 ? std::function<void()>() : [&shared] { shared.unmarkAll(); },
                      .historyHelp = localized("Put back files you moved to the Trash"),
                      .showHistory = [&shared] { shared.isHistoryPresented = true; },
                      .canRemove = count > 0 && session.phase() == LargeFilesSession::Phase::loaded,
                      .remove = [&shared] { shared.beginRemoval(); }};
}

namespace {

RemovalList::Row row(const LargeFile& file) {
    return {.icon = FileActions::typeIcon(file.typeIdentifier),
            .name = file.name(),
            .bytes = file.allocatedSize,
            .path = file.path};
}

View confirmation(LargeFilesSession& session) {
    const std::size_t count = session.markedFiles->size();
    return RemovalConfirmation{
        .title = localized("Move %lld files to the Trash?", count),
        .items = RemovalList{count, [&session](std::size_t number) { return row(session.markedFiles->at(number)); }},
        .totalTitle = localized("Total"),
        .totalBytes = session.markedBytes,
        .note = localized("The files go to the Trash. While they are there, you can put them back from Recently "
                          "Removed. Space is freed when you empty the Trash."),
        .cancel = [&session] { session.closeRemoval(); },
        .confirm = [&session] { session.confirmRemoval(); },
    };
}

View page(LargeFilesSession& session) {
    const auto close = [&session] { session.closeRemoval(); };
    const auto& [kind, done, total] = session.removalStage();
    switch (kind) {
    case RemovalStage::none: return {};
    case RemovalStage::confirming: return confirmation(session);
    case RemovalStage::running:
        return CountedProgressView{std::int64_t(done), std::int64_t(total), localized("Stops before the next file."),
                                   close};
    case RemovalStage::finished: break;
    }
    return TrashResultView{session.removalResult(), TrashNoun::file, session.putBackRecord(), session.trash, close};
}

} // namespace

View RemovalFlowView::body(Context&) const { return page(session).padding(20).frame({.width = 500}); }

} // namespace norvale
