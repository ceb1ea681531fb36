#include "SpaceRemovalViews.h"

#include "SpaceLensTexts.h"
#include "SpaceOutlineCells.h"

#include <CommonUI/RemovalBar.h>
#include <CommonUI/RemovalConfirmation.h>
#include <CommonUI/Theme.h>
#include <Files/Path.h>
#include <Text/Localized.h>

namespace norvale {

View SpaceRemovalBar::body(Context&) const {
    auto& shared = session;
    const std::size_t count = session.marks().count();
    return RemovalBar{.removal = shared.removal,
                      .summary = SpaceLensTexts::checked(count, session.markedBytes),
                      .uncheckAll = count > 0 ? [&shared] { shared.clearMarks(); } : std::function<void()>(),
                      .historyHelp = localized("Put back items you moved to the Trash"),
                      .showsHistory = shared.isHistoryPresented};
}

namespace {

RemovalList::Row row(const SpaceRemovalTarget& target) {
    return {.icon = Symbol(target.selection.directory() ? "folder" : "doc").foreground(Theme::textSecondary),
            .name = mac::lastComponent(target.url),
            .bytes = target.bytes,
            .path = target.url};
}

} // namespace

View SpaceRemovalQuestion::body(Context&) const {
    auto& shared = session;
    const auto& targets = *session.removalTargets;
    return RemovalConfirmation{
        .removal = shared.removal,
        .title = localized("Move %lld items to the Trash?", targets.size()),
        .items = RemovalList{targets.size(),
                             [&shared](std::size_t number) { return row((*shared.removalTargets)[number]); }},
        .totalTitle = localized("Total"),
        .totalBytes = session.markedBytes,
        .note = localized("Folders go to the Trash with everything inside them. While they are there, you can put them "
                          "back from Recently Removed. Space is freed when you empty the Trash."),
        .confirm = [&shared] { shared.confirmRemoval(); },
    };
}

} // namespace norvale
