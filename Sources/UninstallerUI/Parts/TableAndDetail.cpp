/*
 * Places a table and its detail side by side above a bar, and supplies the title and the waiting
 * view that go with such lists. The detail's width follows from the room that GeometryReader
 * reports; the table takes what remains.
 */
#include "TableAndDetail.h"

#include <CommonUI/Theme.h>
#include <CommonUI/ThemeLine.h>

#include <algorithm>

namespace norvale {
namespace {

// In the smallest window the detail gives way, so that the table shows all its columns.
constexpr double detailWidth = 380, leastDetailWidth = 300, leastTableWidth = 480;

} // namespace

View TableAndDetail::body(Context&) const {
    const auto columns = [table = table, detail = detail](Size room) {
        // The detail gets what the table's 480 leave over, held between 300 and 380. A room of
        // 1000 leaves 520, so 380; 820 leaves 340; 700 leaves 220, so 300, and the table falls
        // below 480.
        const double width = std::clamp(room.width - leastTableWidth, leastDetailWidth, detailWidth);
        return HStack{
            {.spacing = 0},
            table.frame({.maxWidth = infinity, .maxHeight = infinity}),
            ThemeLine{.vertical = true},
            detail.frame({.width = width, .maxHeight = infinity}),
        };
    };
    return VStack{{.spacing = 0}, GeometryReader(columns), bar};
}

View listTitle(const std::string& title) {
    return Text(title)
        .font(Font::callout.weighing(Weight::semibold))
        .foreground(Theme::textSecondary)
        .padding({.top = 8, .bottom = 2});
}

View busyView(const std::string& text) {
    return VStack{{.spacing = 14}, Spinner(32, text), Text(text).foreground(Theme::textSecondary)}.frame(
        {.maxWidth = infinity, .maxHeight = infinity});
}

} // namespace norvale
