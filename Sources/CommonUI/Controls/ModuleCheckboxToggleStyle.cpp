/*
 * Shows a toggle as a ModuleCheckbox, with its label beside it or hidden. The same flip serves a
 * click on the box and the accessibility press, so both change the binding alike.
 */
#include "ModuleCheckboxToggleStyle.h"

#include "ModuleCheckbox.h"

namespace norvale {

View ModuleCheckboxToggleStyle::body(const ToggleConfiguration& configuration, Context& context) const {
    using Mark = ModuleCheckbox::Mark;
    const Binding<bool>& isOn = configuration.isOn;
    // Mixed wins over whatever value the binding holds.
    Mark mark = configuration.isMixed ? Mark::mixed : isOn.get() ? Mark::on : Mark::off;
    // Reads the binding when run, not when drawn. A mixed toggle whose binding is false becomes
    // true.
    auto flip = [isOn] { isOn.set(!isOn.get()); };
    View box = ModuleCheckbox{mark, flip}, label = configuration.label;
    // A hidden label is still read out.
    View content =
        context[env::showsLabels] ? HStack{{.spacing = 6}, box, label} : box.overlay(label.frame(0, 0).opacity(0));
    return content.accessibility({.role = Role::checkBox,
                                  .isChecked = mark == Mark::on,
                                  .isMixed = configuration.isMixed,
                                  .isEnabled = context[env::isEnabled],
                                  .isWhole = true,
                                  .press = flip});
}

} // namespace norvale
