/*
 * Lays out a running search as a centred column: an indicator, its text, an optional detail line
 * and a stop button.
 */
#include "SearchProgress.h"

#include <Text/Localized.h>

#include "PillButtons.h"
#include "Theme.h"
#include "ThemeFont.h"

namespace norvale {

View SearchProgress::body(Context&) const {
    // What counts is whether there is a value, not how large it is: a progress of 0 shows an empty
    // bar, not the spinner.
    View indicator = progress ? View(ProgressBar(progress, text)).frame({.width = 320}) : View(Spinner(32, text));
    return VStack{
        {.spacing = 14},
        indicator,
        Text(text).foreground(Theme::textSecondary),
        when(!detail.empty(),
             [&] { return Text(detail).font(ThemeFont::caption).monospacedDigits().foreground(Theme::textSecondary); }),
        Button(localized("Stop"), stop).buttonStyle(PillButtonStyle{}).keyboardShortcut(Key::escape, stop),
    }
        .frame({.maxWidth = infinity, .maxHeight = infinity});
}

} // namespace norvale
