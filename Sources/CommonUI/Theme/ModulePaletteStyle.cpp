/*
 * Hands a palette down to the views inside through the environment; a whole screen gets the same
 * styling first, then the full-size frame and window dragging around it.
 */
#include "ModulePaletteStyle.h"

#include "ModuleCheckboxToggleStyle.h"

namespace norvale {

View ModulePaletteStyle::body(View content, Context&) const {
    return content.environment(modulePalette, palette)
        .toggleStyle(ModuleCheckboxToggleStyle{})
        .tint(palette.text)
        .environment(env::focusRing, Theme::focusRing);
}

View ModuleScreen::body(View content, Context&) const {
    return content.modifier(ModulePaletteStyle{palette})
        .frame({.maxWidth = infinity, .maxHeight = infinity})
        .windowDraggable();
}

} // namespace norvale
