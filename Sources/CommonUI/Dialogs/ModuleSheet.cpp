/*
 * Presents content as a sheet and carries the palette of the screen over to it.
 */
#include "ModuleSheet.h"

#include "AppBackdrop.h"
#include "PillButtons.h"

namespace norvale {

View ModuleSheet::body(View screen, Context& context) const {
    // The palette is read here, in the context of the screen, and captured for the moment when the
    // sheet builds its content.
    auto styled = [content = content, palette = context[modulePalette]] {
        return content().modifier(ModuleSheetStyle{palette});
    };
    return screen.sheet(isPresented, styled, onDismiss);
}

View ModuleSheetStyle::body(View content, Context&) const {
    // Buttons on the sheet that set no style of their own become glass pills.
    return content.buttonStyle(PillButtonStyle{})
        .background(AppBackdrop{palette})
        .modifier(ModulePaletteStyle{palette});
}

} // namespace norvale
