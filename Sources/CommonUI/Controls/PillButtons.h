#pragma once

#include "ModulePaletteStyle.h"

namespace norvale {

enum class PillSize { regular, large };

/// The main action of a screen or sheet: filled with the section's gradient, glowing.
struct VividButtonStyle {
    PillSize size = PillSize::regular;
    /// The screen's own when absent.
    std::optional<ModulePalette> palette;
    View body(const ButtonConfiguration& configuration, Context& context) const;
};

/// The main button of a screen or sheet, which Return presses too.
View vividDefaultButton(const std::string& title, std::function<void()> action, PillSize size = PillSize::regular);

/// The other actions: a pill of glass.
struct PillButtonStyle {
    PillSize size = PillSize::regular;
    View body(const ButtonConfiguration& configuration, Context& context) const;
};

/// Small actions in the text: the section's colour, no background.
struct PlainActionButtonStyle {
    View body(const ButtonConfiguration& configuration, Context& context) const;
};

/// The background of glass pills.
struct SecondaryPillSurface {
    View body(Context& context) const;
};

} // namespace norvale
