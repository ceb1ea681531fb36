#include "SpaceRemovalViews.h"

#include "SpaceLensTexts.h"
#include "SpaceOutlineCells.h"

#include <CommonUI/RemovalBar.h>
#include <CommonUI/RemovalConfirmation.h>
#include <CommonUI/Theme.h>
#include <CommonUI/TrashRemovalViews.h>
#include <Files/Path.h>
#include <Text/Localized.h>

namespace norvale {

View SpaceRemovalBar::body(Context&) const {
    auto& shared = session;
    const std::size_t count = session.marks().count();
    return RemovalBar{.summary = SpaceLensTexts::checked(count, session.markedBytes),
                      .uncheckAll = count > 0 ? [&shared] { shared.clearMarks(); } : std::function<void()>(),
                      .historyHelp = localized("Put back items you moved to the Trash"),
                      .showHistory = [&shared] { shared.showsHistory = true; },
                      .canRemove = session.canBeginRemoval(),
                      .remove = [&shared] { shared.beginRemoval(); }};
}

namespace {

RemovalList::Row row(const SpaceRemovalTarget& target) {
    return {.icon = Symbol(target.selection.directory() ? "folder" : "doc").foreground(Theme::textSecondary),
            .name = mac::lastComponent(target.url),
            .bytes = target.bytes,
            .path = target.url};
}

View confirmation(SpaceLensSession& session) {
    const auto& targets = *session.removalTargets;
    return RemovalConfirmation{
        .title = localized("Move %lld items to the Trash?", targets.size()),
        .items = RemovalList{targets.size(),
                             [&session](std::size_t number) { return row((*session.removalTargets)[number]); }},
        .totalTitle = localized("Total"),
        .totalBytes = session.markedBytes,
        .note = localized("Folders go to the Trash with everything inside them. While they are there, you can put them "
                          "back from Recently Removed. Space is freed when you empty the Trash."),
        .cancel = [&session] { session.cancelRemoval(); },
        .confirm = [&session] { session.confirmRemoval(); },
    };
}

View result(SpaceLensSession& session) {
    const auto& removal = session.removalResult();
    return TrashResultView{removal ? std::optional(removal->summary()) : std::nullopt, TrashNoun::item,
                           session.removalRecord(), session.trash, [&session] { session.dismissRemoval(); }};
}

View page(SpaceLensSession& session) {
    const SpaceRemovalStage& stage = session.removalStage();
    switch (stage.kind) {
    case SpaceRemovalStage::none: return {};
    case SpaceRemovalStage::confirming: return confirmation(session);
    case SpaceRemovalStage::running:
        return CountedProgressView{stage.done, stage.total, localized("Stops before the next item."),
                                   [&session] { session.cancelRemoval(); }};
    case SpaceRemovalStage::finished: break;
    }
    return result(session);
}

} // namespace

View SpaceRemovalFlowView::body(Context&) const { return page(session).padding(20).frame({.width = 520}); }

} // namespace norvale
