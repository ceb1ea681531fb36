/*
 * Lays out the page that asks before files go to the Trash, and the list of these files.
 * `RemovalList` works out its height from the count alone and makes a row when its number is asked
 * for. Cancel closes the flow; the other button only runs `confirm`, which has to move the flow on
 * to its next stage.
 */
#include "RemovalConfirmation.h"

#include <Text/Localized.h>
#include <Views/Rows.h>

#include "ByteText.h"
#include "PillButtons.h"
#include "ThemeLine.h"

namespace norvale {

namespace {

// Each row is framed to this height, and `RemovalList::body` multiplies it by the count, so both
// must use the same value.
constexpr double rowHeight = 22;

// The name has layout priority, so the folder is shortened before it. The size keeps its full
// width.
View rowView(const RemovalList::Row& row) {
    auto secondary = [](const std::string& text) { return Text(text).foreground(Theme::textSecondary).lineLimit(1); };
    return HStack{
        {.spacing = 8},
        when(!row.icon.isNothing(), [&] { return row.icon.frame(16, 16); }),
        Text(row.name).lineLimit(1).truncation(Truncation::middle).layoutPriority(1),
        when(!row.folder.empty(), [&] { return secondary(row.folder).truncation(Truncation::middle); }),
        Spacer(),
        secondary(ByteText::string(row.bytes)).monospacedDigits().fixedSize(),
    }
        .frame({.height = rowHeight})
        .contentShape(Rectangle())
        .help(row.path);
}

} // namespace

View RemovalList::body(Context&) const {
    // With the default height of 260, 11 rows need 242 points and fit without scrolling. 12 rows
    // need 264, so the frame stops at 260 and the rows leave 14 points for the scroll bar. No rows
    // give a height of 0.
    const double whole = double(count) * rowHeight;
    const double besideScrollBar = whole > height ? 14 : 0;
    // A row's number is also its identity. The closure keeps a copy of `row`, as it can be called
    // after this method has returned.
    return rowArea({.count = count,
                    .identity = std::identity(),
                    .content =
                        [row = row, besideScrollBar](std::size_t number) {
                            return rowView(row(number)).padding({.trailing = besideScrollBar});
                        }})
        .environment(env::rowStyle, {.inset = 0, .padding = 0, .vertical = 0})
        .frame({.height = std::min(height, whole)});
}

View RemovalConfirmation::body(Context&) const {
    // Serves the click and Escape alike. It refers to the flow, which must outlive the page.
    const auto cancel = [&flow = removal] { flow.close(); };
    return VStack{
        {.alignment = HorizontalAlignment::leading, .spacing = 14},
        Text(title).font(Font::title2.weighing(Weight::semibold)),
        // Screen readers read whole sentences of a sheet by themselves, but no lists.
        items.accessibilityElement(Role::text),
        choice,
        ThemeLine{},
        HStack{{}, Text(totalTitle), Spacer(), Text(ByteText::string(totalBytes)).monospacedDigits()}.font(
            Font::headline),
        warning,
        Text(note).font(Font::callout).foreground(Theme::textSecondary).fixedSize(false, true),
        HStack{
            {},
            Button(localized("Cancel"), cancel, ButtonRole::cancel).keyboardShortcut(Key::escape, cancel),
            Spacer(),
            vividDefaultButton(localized("Move to Trash"), confirm),
        },
    }
        .foreground(Theme::textPrimary);
}

} // namespace norvale
