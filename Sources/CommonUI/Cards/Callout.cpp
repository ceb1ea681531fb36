/*
 * Lays out an icon, a sentence and a button in two arrangements and shows the first that fits, on
 * a pane of glass. The same three views go into both, so they look alike in either.
 */
#include "Callout.h"

#include "GlassPane.h"
#include "PillButtons.h"
#include "ThemeFont.h"

namespace norvale {

View Callout::body(Context&) const {
    View icon = Symbol(symbol)
                    .font(Font::system(16, Weight::semibold))
                    .foreground(Theme::caution)
                    .frame(32, 32)
                    .background(RoundedRectangle(10).fill(Theme::cautionFill));
    // The width may shrink while the height follows the text, so a long sentence wraps instead of
    // being cut off.
    View sentence = Text(text).font(ThemeFont::body).foreground(Theme::textPrimary).fixedSize(false, true);
    ButtonStyle style = buttonKind == ButtonKind::plain ? ButtonStyle(PlainActionButtonStyle{}) : PillButtonStyle{};
    View button = View(Button(buttonTitle, action)).buttonStyle(style);

    // The sentence asks for at least 180 points; where icon, button and spacing leave less, the
    // narrow stack takes over.
    View wide = HStack{
        {.spacing = 12},
        icon,
        sentence.frame({.minWidth = 180, .idealWidth = 180, .maxWidth = infinity, .alignment = Alignment::leading}),
        button,
    };
    View narrow = VStack{
        {.alignment = HorizontalAlignment::leading, .spacing = 10},
        sentence,
        HStack{{.spacing = 12}, icon, button.frame({.maxWidth = infinity, .alignment = Alignment::trailing})},
    };
    return FirstThatFits({wide, narrow})
        .padding(14)
        .background(glassPane(RoundedRectangle(12)))
        .accessibility({.ownsControls = true, .bringsNews = true, .isToldOnce = true});
}

} // namespace norvale
