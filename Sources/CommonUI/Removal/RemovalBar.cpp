/*
 * Lays out the summary and the buttons of a removal. The bar opens no sheet itself: it calls `ask`
 * on the flow or sets `showsHistory`, and a `RemovalSheets` given the same two shows the result.
 */
#include "RemovalBar.h"

#include <Text/Localized.h>

#include "ModuleHistoryButton.h"
#include "PillButtons.h"
#include "ThemedBottomBar.h"

namespace norvale {

View RemovalBar::body(Context&) const {
    // The button for the Trash holds the flow by reference, so the flow must outlive the bar.
    // Whether it is enabled follows `canAsk()` at the time of drawing.
    const View buttons = HStack{
        {.spacing = 12},
        when(bool(uncheckAll),
             [&] {
                 return Button(localized("Uncheck All"), uncheckAll)
                     .buttonStyle(PillButtonStyle{PillSize::large})
                     .fixedSize();
             }),
        View(Group{choices}).buttonStyle(PillButtonStyle{PillSize::large}),
        View(ModuleHistoryButton{localized("Recently Removed"), PillSize::large,
                                 [shown = showsHistory] { shown.set(true); }})
            .help(historyHelp)
            .fixedSize(),
        Button(localized("Move to Trash…"), [&flow = removal] { flow.ask(); })
            .buttonStyle(VividButtonStyle{PillSize::large})
            .disabled(!removal.canAsk())
            .fixedSize(),
    };
    return ThemedBottomBar{{BesideOrAbove(Text(summary).monospacedDigits().foreground(Theme::textSecondary), buttons)}};
}

} // namespace norvale
