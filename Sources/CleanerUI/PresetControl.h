#pragma once

#include <CommonUI/ModuleSegmentedControl.h>
#include <Text/Localized.h>

#include "SelectionPreset.h"

namespace norvale {

/// No preset is lit when the selection is the user's own.
using PresetBinding = Binding<std::optional<SelectionPreset>>;

/// Selects all, none or the safe ones of an owner or of a category.
struct PresetControl {
    PresetBinding preset;
    std::string label;

    View body(Context&) const {
        return View(
                   ModuleSegmentedControl<std::optional<SelectionPreset>>{preset,
                                                                          {{SelectionPreset::all, localized("All")},
                                                                           {SelectionPreset::none, localized("None")},
                                                                           {SelectionPreset::safe, localized("Safe")}}})
            .accessibilityLabel(label);
    }
};

} // namespace norvale
