/*
 * Draws a toggle as a `ModuleCheckbox` with its label beside it, if labels are shown.
 */
#include "ModuleCheckboxToggleStyle.h"

#include "ModuleCheckbox.h"

namespace norvale {

View ModuleCheckboxToggleStyle::body(const ToggleConfiguration& configuration, Context& context) const {
    using Mark = ModuleCheckbox::Mark;
    const Binding<bool>& isOn = configuration.isOn;
    // Mixed wins over the value, yet a click still flips `isOn`: a mixed toggle whose value is
    // false sets it to true.
    Mark mark = configuration.isMixed ? Mark::mixed : isOn.get() ? Mark::on : Mark::off;
    return HStack{
        {.spacing = 6},
        ModuleCheckbox{mark, [isOn] { isOn.set(!isOn.get()); }},
        context[env::showsLabels] ? configuration.label : View(),
    };
}

} // namespace norvale
