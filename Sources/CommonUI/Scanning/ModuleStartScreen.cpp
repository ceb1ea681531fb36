/*
 * Builds the start screens of sections and the low bar with a section's name. The start screen for
 * scanning only puts together options, scan button and history button, and hands them as content
 * to the general one. That one sets them below icon and texts, and takes care of centring and
 * scrolling.
 */
#include "ModuleStartScreen.h"

#include <Text/Localized.h>

#include "ModuleHistoryButton.h"
#include "ScanOrb.h"
#include "ThemeFont.h"

namespace norvale {

View ModuleStartScreen::body(Context&) const {
    View texts = VStack{
        {.spacing = 8},
        Text(title).font(ThemeFont::largeTitle).foreground(Theme::textPrimary).accessibilityRole(Role::alert),
        Text(summary)
            .font(ThemeFont::headline)
            .foreground(Theme::textSecondary)
            .multilineAlignment(HorizontalAlignment::center)
            .fixedSize(false, true),
    };
    // The content is added view by view, not as one nested block, so the spacing of 28 also
    // applies between its parts.
    std::vector<View> rows{ModuleTile{symbol, ModuleTile::Size::large}, texts};
    rows.insert(rows.end(), content.views().begin(), content.views().end());
    // It is centred, so the margins above and below show only where there is little room. Beyond that it scrolls.
    const View page =
        VStack({.spacing = 28}, std::move(rows)).padding({.horizontal = 40, .vertical = 12}).frame({.maxWidth = 560});
    // The page is made at least as high as the room. In a room of 700, a page of 500 is centred
    // with 100 above and below; a page of 900 keeps its height and scrolls.
    return GeometryReader(
        [page](Size room) { return ScrollArea(page.frame({.maxWidth = infinity, .minHeight = room.height})); });
}

// The scan button sits between the options and the history, so what to search is set before it is
// pressed. It is disabled when the section can't scan.
View ModuleScanStartScreen::body(Context&) const {
    View scan = Button(localized("Scan"), onScan)
                    .buttonStyle(ScanOrbButtonStyle{})
                    .disabled(!canScan)
                    .padding({.vertical = 12});
    View history =
        when(bool(onHistory), [&] { return ModuleHistoryButton{historyTitle, PillSize::regular, onHistory}; });
    return ModuleStartScreen{symbol, title, summary, {options, scan, history}};
}

// The spacer takes the free width and pushes the trailing view to the right edge, whatever the
// length of the title.
View ModuleHeaderBar::body(Context&) const {
    return HStack{
        {.spacing = 10},
        ModuleTile{symbol, ModuleTile::Size::small},
        Text(title).font(ThemeFont::bodyEmphasized).foreground(Theme::textPrimary),
        Spacer(),
        trailing,
    }
        .padding({.horizontal = 20})
        .frame({.height = 52});
}

} // namespace norvale
