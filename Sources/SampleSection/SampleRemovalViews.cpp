/*
 * Supplies the bar and the question of a removal from the session's marked files. Both hand the
 * session's shared removal object to the common views, so the stages are not handled here; this
 * code adds the texts, the rows and what happens on confirming.
 */
#include "SampleRemovalViews.h"

#include "SampleTexts.h"

#include <CommonUI/RemovalBar.h>
#include <CommonUI/RemovalConfirmation.h>
#include <Text/Localized.h>
#include <Views/FileIcons.h>

namespace norvale {

View SampleRemovalBar::body(Context&) const {
    // The closures capture this reference rather than this, so they depend on the session's
    // lifetime and not on that of the view.
    auto& shared = session;
    const auto& files = *session.markedFiles;
    return RemovalBar{.removal = shared.removal,
                      .summary = SampleTexts::marked(files),
                      .uncheckAll = files.empty() ? std::function<void()>() : [&shared] { shared.unmarkAll(); },
                      .historyHelp = localized("Put back files you moved to the Trash"),
                      .showsHistory = shared.isHistoryPresented};
}

namespace {

RemovalList::Row row(const SampleFile& file) {
    return {.icon = fileIcon(file.path),
            .name = file.name(),
            .folder = file.folder,
            .bytes = file.bytes,
            .path = file.path};
}

} // namespace

View SampleRemovalQuestion::body(Context&) const {
    auto& shared = session;
    const auto& files = *session.markedFiles;
    // Rows are looked up by index in markedFiles when asked for, but the count is fixed here, so
    // the list must not shrink while the question is shown.
    return RemovalConfirmation{
        .removal = shared.removal,
        .title = localized("Move %lld files to the Trash?", files.size()),
        .items =
            RemovalList{files.size(), [&shared](std::size_t number) { return row((*shared.markedFiles)[number]); }},
        .totalTitle = localized("Total"),
        .totalBytes = totalBytes(files),
        .note = localized("While they are in the Trash, you can put them back from Recently Removed."),
        .confirm = [&shared] { shared.confirmRemoval(); },
    };
}

} // namespace norvale
