/*
 * Declares a toggle as a label, a binding to its state and a mixed flag, along with two styles
 * that draw one from a ToggleConfiguration.
 */
#pragma once

#include "ControlStyle.h"
#include "View.h"

namespace mac {

/// `Toggle("Show hidden files", isShown)`, drawn by the toggle style in force.
struct Toggle {
    View label;
    Binding<bool> isOn;
    bool isMixed = false;

    Toggle(View shown, Binding<bool> on, bool mixed = false) :
        label(std::move(shown)), isOn(std::move(on)), isMixed(mixed) {}
    Toggle(const std::string& title, Binding<bool> on, bool mixed = false);
    // Makes the string itself, so that a literal goes to the constructor for titles.
    Toggle(const char* title, Binding<bool> on, bool mixed = false) :
        Toggle(std::string(title), std::move(on), mixed) {}

    View body(Context& context) const;
};

struct CheckboxToggleStyle {
    View body(const ToggleConfiguration& configuration, Context& context) const;
};
struct SwitchToggleStyle {
    View body(const ToggleConfiguration& configuration, Context& context) const;
};

} // namespace mac
