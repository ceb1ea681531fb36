#pragma once

#include "ModulePaletteStyle.h"

namespace norvale {

/// A sheet in the colours of the screen that shows it:
///
///     .modifier(ModuleSheet{showsHistory, [=] { return TrashHistoryView{…}; }})
struct ModuleSheet {
    Binding<bool> isPresented;
    std::function<View()> content;
    /// Runs when the sheet has gone.
    std::function<void()> onDismiss = {};
    View body(View screen, Context& context) const;
};

/// The look of what is on a sheet.
struct ModuleSheetStyle {
    ModulePalette palette;
    View body(View content, Context& context) const;
};

} // namespace norvale
