/*
 * Shows the session's error text below a fixed title and offers one way on, a new scan. The view
 * keeps no state of its own; the text is read from the session whenever `body` runs.
 */
#include "CleanerFailedView.h"

#include <CommonUI/PillButtons.h>
#include <CommonUI/Theme.h>
#include <CommonUI/ThemeFont.h>
#include <Text/Localized.h>

namespace norvale {

// The button captures the session rather than this view value, since it is pressed after `body`
// has returned.
View CleanerFailedView::body(Context&) const {
    return VStack{
        {.spacing = 16},
        Symbol("exclamationmark.triangle.fill").font(Font::system(48)).foreground(Theme::critical),
        Text(localized("The scan could not be completed")).font(ThemeFont::title).foreground(Theme::textPrimary),
        Text(session.errorText())
            .font(ThemeFont::body)
            .foreground(Theme::textSecondary)
            .multilineAlignment(HorizontalAlignment::center),
        Button(localized("Try Again"), [&session = session] { session.startScan(); })
            .buttonStyle(VividButtonStyle{PillSize::large})
            .padding({.top = 8}),
    }
        .padding(40)
        .frame({.maxWidth = 520})
        .accessibility({.bringsNews = true});
}

} // namespace norvale
