/*
 * Shows the visible groups as a list, each row with a few thumbnails and a line of text. The
 * selection lives in the session as a group id, and the list reads and writes it through a
 * binding, so the detail pane follows the same state. The context menu exports the groups whose
 * ids it receives, and a search message covers the list when no group is visible.
 */
#include "SimilarGroupList.h"

#include "SimilarImagesTexts.h"
#include "SimilarThumbnail.h"

#include <CommonUI/ExportMenu.h>
#include <CommonUI/Theme.h>
#include <Text/Localized.h>
#include <Views/List.h>

namespace norvale {

namespace {

constexpr std::size_t mostThumbnails = 3;

View row(SimilarImagesSession& session, const SimilarImageGroup& group) {
    std::vector<View> thumbnails;
    // take stops early for a short group: two photos give two thumbnails, five give the first
    // three.
    for (const auto& image : group.images() | std::views::take(mostThumbnails))
        thumbnails.push_back(
            View(SimilarThumbnail{session.thumbnails, image, 160, true}).frame(70, 56).cornerRadius(4).id(image->id()));
    return VStack{
        {.alignment = HorizontalAlignment::leading, .spacing = 4},
        HStack({.spacing = 4}, Children(std::move(thumbnails))),
        Text(SimilarImagesTexts::groupLine(group, session.markedCount(group)))
            .font(Font::caption)
            .foreground(Theme::textSecondary)
            .monospacedDigits()
            .lineLimit(1),
    }
        .padding({.vertical = 4})
        .accessibilityElement();
}

} // namespace

View SimilarGroupList::body(Context&) const {
    auto& shared = session;
    using Group = SimilarGroups::value_type;
    // An empty optional means that no group is selected, and it is passed on to the session like
    // an id.
    const Binding<std::optional<std::string>> selected(
        [&shared] { return shared.selectedGroupID(); },
        [&shared](std::optional<std::string> id) { shared.selectGroup(std::move(id)); });
    const auto menu = [&shared](const std::set<std::string>& ids) {
        // The action holds its own copy of the ids, because it runs after this function has
        // returned.
        return std::vector<MenuItem>{
            exportMenuItems({ExportFormat::xlsx, ExportFormat::csv}, !ids.empty(),
                            [&shared, ids](ExportFormat format) { shared.exportAs(format, ids); })};
    };
    // The return type of the id function is spelled out because a plain lambda would return a copy
    // of the string.
    const View list =
        List<std::string>(selected)
            .accessibilityLabel(localized("Groups"))
            .rows(
                session.visibleGroups, [](const Group& group) -> const std::string& { return group->id(); },
                [&shared](const Group& group) { return row(shared, *group); })
            .actions({.contextMenu = menu, .preview = [&shared](const auto&) { shared.toggleQuickLook(); }})
            .scrolling({.centersWhen = std::uint64_t(session.level())});
    return list.overlay(
        when(session.visibleGroups->empty(), [&] { return ContentUnavailable::search(shared.searchText()); }));
}

} // namespace norvale
