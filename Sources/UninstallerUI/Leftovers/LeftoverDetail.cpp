/*
 * Shows the selected leftover group: a header with its identifier, size and warnings, and below it
 * the list of its files. The body splits the files by what LeftoverChoices says can go now, and
 * puts the rest into a section of its own that starts closed. Rows ask the session for sizes and
 * locks when they are built. Without a selection a placeholder explains what leftovers are.
 */
#include "LeftoverDetail.h"

#include "Notes.h"
#include "RelatedRow.h"
#include "TableAndDetail.h"

#include <CommonUI/ByteText.h>
#include <CommonUI/Theme.h>
#include <CommonUI/ThemeLine.h>
#include <Text/Dates.h>
#include <Text/Localized.h>
#include <Views/List.h>

#include <algorithm>

namespace norvale {
namespace {

constexpr auto leading = HorizontalAlignment::leading;

// The date is left out when none is known: "3 files · 12 MB" becomes "3 files · 12 MB · modified
// …" only with a lastModified.
std::string summary(const LeftoverGroup& group, std::int64_t bytes) {
    const std::string text = localized("%lld files · %@", group.items.size(), ByteText::string(bytes));
    return group.lastModified ? text + " · " + localized("modified %@", shortDate(*group.lastModified)) : text;
}

// Flexible in width but not in height, so a long text wraps into more lines instead of being cut
// off.
View warning(const std::string& text) {
    return Label(text, "exclamationmark.triangle")
        .font(Font::caption)
        .foreground(attentionColor)
        .fixedSize(false, true);
}

View header(const LeftoverGroup& group, std::int64_t bytes) {
    return VStack{
        {.alignment = leading, .spacing = 6},
        Text(group.id).font(Font::title3.weighing(Weight::semibold)).lineLimit(2).truncation(Truncation::middle),
        Text(summary(group, bytes)).monospacedDigits().foreground(Theme::textSecondary),
        Footnote{localized("No installed app uses this identifier, so these files look like leftovers of a removed "
                           "app.")},
        when(group.relatedApp.has_value(),
             [&] {
                 return warning(localized("%@: these files may belong to an installed app. Remove them only if you are "
                                          "sure.",
                                          *group.relatedApp));
             }),
        when(group.isRecent(now()),
             [] {
                 return warning(localized("Changed in the last 30 days: something may still use it (for example a "
                                          "command-line tool)."));
             }),
    }
        .padding(16);
}

struct LeftoverDetailContent {
    UninstallerSession& session;
    const LeftoverGroup& group;

    View body(Context& context) const {
        // Whether the section of staying files is open. It is view state and lasts as long as the
        // identity that LeftoverDetail::body gives this view.
        const auto showsStaying = context.state(false);
        std::vector<RelatedItem> removable, staying;
        // Each item lands in exactly one of the two lists, in the group's order. Of five files
        // with two that can't go, three are listed openly and the section says 2.
        for (const RelatedItem& item : group.items)
            (session.leftoverChoices.canRemove(item) ? removable : staying).push_back(item);

        auto list = List<std::string>()
                        .accessibilityLabel(localized("Files"))
                        .header(listTitle(localized("Files")))
                        .rows(std::move(removable), &RelatedItem::path, rowsWith(RowControl::none), &RelatedItem::path);
        if (!staying.empty()) {
            // The label reads the count before the next statement moves the vector away; put into
            // one call with the move, the order of the two would not be certain.
            const View label = Text(localized("Stays on your Mac (%lld)", staying.size())).font(Font::headline);
            list = std::move(list).group(label, showsStaying, std::move(staying), &RelatedItem::path,
                                         rowsWith(RowControl::lock), &RelatedItem::path);
        }
        return VStack{
            {.alignment = leading, .spacing = 0},
            header(group, session.scan.findings().groupBytes(group)),
            ThemeLine{},
            list,
        };
    }

    // The returned function outlives this call, so it captures the session by reference and the
    // control by value, and not this view.
    std::function<View(const RelatedItem&)> rowsWith(RowControl control) const {
        return [&owner = session, control](const RelatedItem& item) {
            // The lock is looked up just for rows that show one. Other rows, and items for which
            // no lock is found, get an empty note.
            const auto lock = control == RowControl::lock ? owner.leftoverChoices.lock(item) : std::nullopt;
            return RelatedRow{.session = owner,
                              .path = item.path(),
                              .size = owner.scan.findings().itemSize(item),
                              .item = item,
                              .control = control,
                              .note = lock ? lock->explanation() : ""};
        };
    }
};

} // namespace

View LeftoverDetail::body(Context&) const {
    if (const LeftoverGroup* group = session.lists.selectedLeftover())
        return View(LeftoverDetailContent{session, *group}).id(group->id);
    return ContentUnavailable(localized("Select a Leftover"), "doc.on.doc",
                              localized("Files whose app is no longer installed. Nothing is selected by default; check "
                                        "before removing."))
        .accessibility({.bringsChanges = true});
}

} // namespace norvale
