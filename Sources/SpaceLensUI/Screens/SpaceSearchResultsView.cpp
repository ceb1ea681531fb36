#include "SpaceSearchResultsView.h"

#include "MapMenu.h"
#include "SpaceLensTexts.h"
#include "SpaceOutlineCells.h"

#include <CommonUI/ByteText.h>
#include <CommonUI/ExportMenu.h>
#include <CommonUI/FileActions.h>
#include <CommonUI/Theme.h>
#include <CommonUI/ThemeLine.h>
#include <Text/Localized.h>
#include <Views/Table.h>

namespace norvale {

namespace {

using Matches = std::set<SpaceSelection>;

View header(const SpaceLensSession& session) {
    const auto& result = session.search.result();
    return HStack{
        {.spacing = 8},
        when(session.search.isRunning(), [] { return Spinner().frame(16, 16); }),
        Text(SpaceLensTexts::found(result, session.folderName(DiskTree::root)))
            .foreground(Theme::textSecondary)
            .lineLimit(1)
            // An empty list says so itself.
            .accessibility({.bringsNews = result && result->totalCount > 0}),
        Spacer(),
        Text(localized("Double-click an item to show it in Disk Anatomy."))
            .foreground(Theme::textSecondary)
            .lineLimit(1),
    }
        .padding({.horizontal = 16, .vertical = 8});
}

std::set<std::string> paths(const SpaceLensSession& session, const Matches& matches) {
    std::set<std::string> paths;
    for (const SpaceSelection& match : matches)
        if (session.map()) paths.insert(match.path(session.map()->tree()));
    return paths;
}

/// Previews the topmost of them.
void quickLook(SpaceLensSession& session, const Matches& chosen) {
    const auto& result = session.search.result();
    if (!result || !session.map()) return;
    const auto first = std::ranges::find_if(result->matches, [&](auto& match) { return chosen.contains(match); });
    if (first != result->matches.end()) session.quickLookPath = first->path(session.map()->tree());
}

std::vector<MenuItem> contextMenu(SpaceLensSession& session, const Matches& matches) {
    std::vector<MenuItem> items;
    if (matches.size() == 1) {
        items.push_back(
            {localized("Show in Disk Anatomy"), [&session, match = *matches.begin()] { session.showInList(match); }});
        items.push_back(MenuItem::separator());
    }
    if (!matches.empty()) {
        const auto chosen = paths(session, matches);
        items.push_back({localized("Show in Finder"), [chosen] { FileActions::reveal(chosen); }});
        items.push_back({localized("Quick Look"), [&session, matches] { quickLook(session, matches); }});
        items.push_back({chosen.size() == 1 ? localized("Copy Path") : localized("Copy Paths"),
                         [chosen] { FileActions::copyPaths(chosen); }});
        items.push_back(MenuItem::separator());
    }
    items.push_back(exportMenuItems({ExportFormat::csv, ExportFormat::rtf}, false,
                                    [&session](ExportFormat format) { session.exportAs(format); }));
    return mapMenu(session, std::move(items));
}

View nameCell(const SpaceSelection& match, const DiskTree& tree) {
    const std::string name = tree.itemName(match.item);
    return HStack{{.spacing = 6},
                  SpaceOutlineCells::icon(match, tree).frame(16, 16),
                  Text(name).lineLimit(1).truncation(Truncation::middle)}
        .help(name);
}

View folderCell(const SpaceSelection& match, const DiskTree& tree) {
    const std::string folder = tree.directoryPath(match.parent);
    return Text(folder).lineLimit(1).truncation(Truncation::head).foreground(Theme::textSecondary).help(folder);
}

View table(SpaceLensSession& session, State<Matches> selection) {
    const auto& result = session.search.result();
    const auto tree = session.map()->scan().tree;
    return Table<SpaceSelection, SpaceSelection>(result ? result->matches : std::vector<SpaceSelection>(),
                                                 std::identity(), selection)
        .column({.title = localized("Name"), .minWidth = 160, .idealWidth = 300},
                [tree](const SpaceSelection& match) { return nameCell(match, *tree); })
        .column({.title = localized("Location"), .minWidth = 140, .idealWidth = 380},
                [tree](const SpaceSelection& match) { return folderCell(match, *tree); })
        .column({.title = localized("Size"),
                 .minWidth = 70,
                 .idealWidth = 80,
                 .alignment = HorizontalAlignment::trailing,
                 .grows = false},
                [tree](const SpaceSelection& match) {
                    return Text(ByteText::string(tree->itemAllocatedBytes(match.item))).monospacedDigits();
                })
        .accessibilityLabel(localized("Search Results"))
        .named([tree](const SpaceSelection& match) { return tree->itemName(match.item); })
        .actions({.contextMenu = [&session](const Matches& matches) { return contextMenu(session, matches); },
                  .primary =
                      [&session](const Matches& matches) {
                          if (!matches.empty()) session.showInList(*matches.begin());
                      },
                  .preview = [&session](const Matches& matches) { quickLook(session, matches); }});
}

} // namespace

View SpaceSearchResultsView::body(Context& context) const {
    if (!session.map()) return {};
    auto selection = context.state(Matches());
    const auto& result = session.search.result();
    const bool isWithout = result && result->totalCount == 0 && !session.search.isRunning();
    return VStack{{.spacing = 0}, header(session), ThemeLine{}, table(session, selection).overlay(when(isWithout, [&] {
                      return ContentUnavailable::search(result->query);
                  }))};
}

} // namespace norvale
