/*
 * Shows the theme's colours as labelled swatches in a grid, followed by a sample line for each of
 * several theme fonts. ColorsPage passes every colour to swatch() together with its name as text.
 */
#include <CommonUI/Theme.h>
#include <CommonUI/ThemeFont.h>

#include "GalleryPage.h"

namespace norvale {

namespace {

// `name` is a plain label with no tie to the colour, so renaming a theme colour means changing the
// string at the call as well. The border has the same corner radius as the fill, so the two
// outlines coincide, and the frame comes last to size both to 36 by 36. The spacer keeps colour
// and label at the leading edge of a wide cell.
View swatch(const char* name, const Color& color) {
    return HStack{
        {.spacing = 10},
        RoundedRectangle(8).fill(color).overlay(RoundedRectangle(8).strokeBorder(Theme::glassEdge)).frame(36, 36),
        Text(name).font(ThemeFont::caption).foreground(Theme::textPrimary),
        Spacer(),
    };
}

struct ColorsPage {
    View body(Context&) const {
        using namespace Theme;
        // The foreground set at the very end reaches the font samples, which choose no colour
        // themselves; the swatch labels set their own.
        return VStack{
            {.alignment = HorizontalAlignment::leading, .spacing = 14},
            AdaptiveGrid({.minimumColumnWidth = 160, .spacing = 12},
                         {
                             swatch("textPrimary", textPrimary),
                             swatch("textSecondary", textSecondary),
                             swatch("textMuted", textMuted),
                             swatch("background", Theme::background),
                             swatch("backgroundDeep", backgroundDeep),
                             swatch("surface", surface),
                             swatch("separator", separator),
                             swatch("neutral", neutral),
                             swatch("accent", accent),
                             swatch("focusRing", focusRing),
                             swatch("success", success),
                             swatch("successFill", successFill),
                             swatch("caution", caution),
                             swatch("cautionFill", cautionFill),
                             swatch("critical", critical),
                             swatch("criticalFill", criticalFill),
                             swatch("deepInk", deepInk),
                             swatch("accentStart", accentStart),
                             swatch("accentEnd", accentEnd),
                         }),
            Text("16.25 GB").font(ThemeFont::display),
            Text("Large title").font(ThemeFont::largeTitle),
            Text("Title").font(ThemeFont::title),
            Text("Title 2").font(ThemeFont::title2),
            Text("Headline").font(ThemeFont::headline),
            HStack{{.spacing = 4},
                   Text("Body, and").font(ThemeFont::body),
                   Text("emphasised").font(ThemeFont::bodyEmphasized)},
            Text("Caption").font(ThemeFont::caption),
            Text("~/Library/Caches").font(ThemeFont::mono),
        }
            .foreground(textPrimary);
    }
};

// Takes a function rather than a finished view, so each call makes a new ColorsPage.
const GalleryPage page{"Colours and type", [] { return View(ColorsPage{}); }};

} // namespace

} // namespace norvale
