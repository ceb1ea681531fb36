/*
 * Stacks the rows of a notice with a line between neighbours, and puts a line above and below the
 * scrolling part that stays in place.
 */
#include "ModuleNoticeRowList.h"

#include "BoundedScroll.h"
#include "ThemeFont.h"
#include "ThemeLine.h"

namespace norvale {

// The detail has the higher layout priority, so a long title gives way first.
static View line(const ModuleNoticeRow& row) {
    return HStack{
        {.spacing = 12},
        Text(row.title).foreground(Theme::textPrimary).lineLimit(1),
        Spacer(8),
        Text(row.detail).foreground(Theme::textSecondary).monospacedDigits().layoutPriority(1),
    }
        .font(ThemeFont::caption)
        .padding({.vertical = 5})
        .accessibilityElement(Role::text);
}

View ModuleNoticeRowList::body(Context&) const {
    std::vector<View> lines;
    for (const ModuleNoticeRow& row : rows) {
        // The line goes before a row, not after it: three rows give five views, and the last row
        // doesn't double the line below the box.
        if (!lines.empty()) lines.push_back(ThemeLine{});
        lines.push_back(line(row));
    }
    return VStack{
        {.spacing = 0},
        ThemeLine{},
        BoundedScroll{maxHeight, VStack({.spacing = 0}, std::move(lines))},
        ThemeLine{},
    };
}

} // namespace norvale
