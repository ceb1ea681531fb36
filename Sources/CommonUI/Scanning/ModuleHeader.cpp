/*
 * Lays out a section's title and summary above a row of controls and actions, with the scan orb at
 * the right. The text column takes all the width left, so the orb stays at the edge.
 */
#include "ModuleHeader.h"

namespace norvale {

View ModuleHeader::body(Context&) const {
    constexpr auto leading = HorizontalAlignment::leading;
    View texts =
        VStack{
            {.alignment = leading, .spacing = 4},
            Text(title).font(Font::title.bold()).foreground(Theme::textPrimary).lineLimit(1),
            Text(summary).monospacedDigits().foreground(Theme::textSecondary).lineLimit(1),
        }
            .accessibility({.bringsNews = true});
    // One of the two is enough for the row. Without both it is left out altogether, so that no
    // empty row adds its spacing below the summary.
    bool hasSecondRow = !controls.isNothing() || !actions.isNothing();
    View secondRow = when(hasSecondRow, [&] { return HStack{{.spacing = 10}, controls, Spacer(12), actions}; });
    return HStack{
        {.spacing = 16},
        VStack{{.alignment = leading, .spacing = 14}, texts, secondRow}.frame(
            {.maxWidth = infinity, .alignment = Alignment::leading}),
        when(scan.has_value(), [&] { return ModuleScanOrb{*scan}; }),
    }
        .padding(16);
}

} // namespace norvale
