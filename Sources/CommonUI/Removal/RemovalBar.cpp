#include "RemovalBar.h"

#include <Text/Localized.h>

#include "ModuleHistoryButton.h"
#include "PillButtons.h"
#include "ThemedBottomBar.h"

namespace norvale {

View RemovalBar::body(Context&) const {
    return ThemedBottomBar{{
        Text(summary)
            .monospacedDigits()
            .foreground(Theme::textSecondary)
            .lineLimit(3) // in the smallest window
            .minimumScale(0.7)
            .frame({.maxWidth = infinity, .alignment = Alignment::leading}),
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
    }};
}

} // namespace norvale
