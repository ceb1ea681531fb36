/*
 * Lists the leftover groups in a sortable table with a checkbox, name, file count, date and size.
 * Rows, order and selection belong to the session's lists, while the checkboxes write to
 * LeftoverChoices: selecting a row and marking it for removal are two separate things. Groups that
 * can't go show a lock in place of the checkbox, and doubts about a group appear as badges beside
 * its name. The context menu reveals or exports the groups it is opened for.
 */
#include "LeftoverTable.h"

#include "Badge.h"
#include "RelatedRow.h"
#include "UninstallerTables.h"

#include <CommonUI/ByteText.h>
#include <CommonUI/ExportMenu.h>
#include <CommonUI/FileActions.h>
#include <Data/Dates.h>
#include <Text/Dates.h>
#include <Text/Lists.h>
#include <Text/Localized.h>
#include <Views/Table.h>

#include <algorithm>

namespace norvale {
namespace {

constexpr double rowHeight = 30;

// Keeps a copy of the group, and the bindings copy it once more, so that they don't depend on the
// row or on this view.
struct LeftoverMarkToggle {
    LeftoverChoices& choices;
    LeftoverGroup group;

    View body(Context&) const {
        // The checkbox gives way to a lock when no item of the group can go. With one that can,
        // the group stays markable.
        if (!choices.canRemove(group)) return RowLock{lockHelp()};
        // Stores nothing itself: reading asks isMarked(), writing calls setMarked(). If the group
        // got locked in between, the write is ignored and the checkbox shows off.
        const Binding<bool> isMarked{[&owner = choices, group = group] { return owner.isMarked(group); },
                                     [&owner = choices, group = group](bool isOn) { owner.setMarked(group, isOn); }};
        return Toggle(localized("Remove %@", group.id), isMarked)
            .environment(env::showsLabels, false)
            .help(localized("Select to move these files to the Trash"));
    }

    // The first item's lock speaks for the whole group, even if others are locked for other
    // reasons. An empty group, or a first item without a lock, gets the general text.
    std::string lockHelp() const {
        const auto lock = group.items.empty() ? std::nullopt : choices.lock(group.items.front());
        return lock ? lock->explanation() : localized("Can't be removed");
    }
};

/// What speaks against removing a group.
std::vector<Badge> doubts(const LeftoverGroup& group) {
    // Holds zero to two badges, with the related app before the recent change. nameCell() takes an
    // empty list to mean that there are no doubts.
    std::vector<Badge> badges;
    if (group.relatedApp)
        badges.push_back({localized("Maybe in use"), Theme::caution,
                          *group.relatedApp + localized(". These files may belong to an installed app.")});
    if (group.isRecent(now()))
        badges.push_back({localized("Used recently"), Theme::caution,
                          localized("Changed in the last 30 days: something may still use it.")});
    return badges;
}

/// The badges in little, for names that need the room.
View warningSign(const std::vector<Badge>& badges) {
    // Gathers both texts of each badge, so the small sign loses nothing: the explanations go into
    // the tooltip, one on each line, and the titles are read out by VoiceOver, separated by
    // commas.
    std::vector<std::string> titles, explanations;
    for (const Badge& badge : badges) {
        titles.push_back(badge.text);
        explanations.push_back(badge.help);
    }
    return Symbol("exclamationmark.triangle.fill")
        .font(Font::callout)
        .foreground(Theme::caution)
        .help(joinedTexts(explanations, "\n"))
        .accessibilityLabel(joinedTexts(titles, ", "));
}

// Offers two layouts in order of preference: the name with full badges, and if the column is too
// narrow for that, the name with a single sign. The name is the same view in both.
View nameCell(const LeftoverRow& row) {
    const auto badges = doubts(row.group);
    const View name = Text(row.group.id).lineLimit(1).truncation(Truncation::middle);
    if (badges.empty()) return name;
    std::vector<View> whole{name};
    whole.insert(whole.end(), badges.begin(), badges.end());
    return FirstThatFits({HStack({.spacing = 6}, whole), HStack{{.spacing = 6}, name, warningSign(badges)}});
}

// With no rows under the menu, the Finder item and its separator are left out and the export items
// remain; the export is told whether there are ids.
std::vector<MenuItem> menuItems(UninstallerSession& session, const UninstallerLists::Keys& ids) {
    std::vector<MenuItem> items;
    if (!ids.empty()) {
        // Runs when the item is chosen, not when the menu is built. It therefore owns a copy of
        // the ids and looks them up in the findings of that moment; ids that have gone by then add
        // no paths.
        const auto reveal = [&session, ids] {
            // A set, so a path that occurs in several groups is revealed once.
            std::set<std::string> paths;
            for (const LeftoverGroup& group : session.scan.findings().leftovers)
                if (ids.contains(group.id))
                    std::ranges::transform(group.items, std::inserter(paths, paths.end()), &RelatedItem::path);
            FileActions::reveal(paths);
        };
        items.push_back({localized("Show in Finder"), reveal});
        items.push_back(MenuItem::separator());
    }
    items.push_back(
        exportMenuItems({ExportFormat::csv, ExportFormat::rtf}, !ids.empty(), [&session, ids](ExportFormat format) {
            UninstallerTables::exportLeftovers(session, format, ids);
        }));
    return items;
}

// An empty table has two meanings: a search without hits, or a scan that found nothing. The search
// text decides which is shown.
View placeholder(const std::string& searchText) {
    if (!searchText.empty()) return ContentUnavailable::search(searchText);
    return ContentUnavailable(localized("No Leftovers"), "checkmark.circle",
                              localized("No files from removed apps were found."));
}

} // namespace

View LeftoverTable::body(Context&) const {
    UninstallerLists& lists = session.lists;
    const auto& rows = *lists.leftovers;
    // Captures nothing, so the column functions below can take it along by copy.
    const auto secondary = [](const std::string& text) {
        return Text(text).monospacedDigits().foreground(Theme::textSecondary).lineLimit(1);
    };
    const View table =
        Table<LeftoverRow, std::string>(rows, &LeftoverRow::id, lists.selectedLeftovers)
            .column({.title = "", .width = 22},
                    [&choices = session.leftoverChoices](const LeftoverRow& row) {
                        return LeftoverMarkToggle{choices, row.group};
                    })
            .column({.title = localized("Name"), .minWidth = 160, .idealWidth = 300, .sortKey = LeftoverRow::byName},
                    nameCell)
            .column({.title = localized("Files"),
                     .minWidth = 40,
                     .idealWidth = 50,
                     .sortKey = LeftoverRow::byFileCount,
                     .grows = false},
                    [=](const LeftoverRow& row) { return secondary(std::to_string(row.fileCount())); })
            .column({.title = localized("Last Modified"),
                     .minWidth = 90,
                     .idealWidth = 110,
                     .sortKey = LeftoverRow::byLastModified,
                     .grows = false},
                    [=](const LeftoverRow& row) {
                        // A group without a known date shows a dash, so the cell isn't blank.
                        return secondary(row.group.lastModified ? shortDate(*row.group.lastModified) : "–");
                    })
            .column(
                {.title = localized("Size"),
                 .minWidth = 70,
                 .idealWidth = 80,
                 .sortKey = LeftoverRow::bySize,
                 .grows = false},
                [](const LeftoverRow& row) { return Text(ByteText::string(row.size)).monospacedDigits().lineLimit(1); })
            .accessibilityLabel(localized("Leftovers"))
            .sorted(lists.leftoverOrder)
            .named(&LeftoverRow::id)
            .rowHeight(rowHeight)
            .actions({.contextMenu = [&owner = session](const auto& ids) { return menuItems(owner, ids); }});
    // The placeholder lies over the table instead of replacing it, so the column headers stay
    // while a search finds nothing.
    return table.overlay(when(rows.empty(), [&] { return placeholder(*lists.searchText); }));
}

} // namespace norvale
