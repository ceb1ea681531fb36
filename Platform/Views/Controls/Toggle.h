#pragma once

#include "ControlStyle.h"
#include "View.h"

namespace mac {

/// `Toggle("Show hidden files", isShown)`, drawn by the toggle style in force.
struct Toggle : View {
    Toggle(View label, Binding<bool> isOn, bool isMixed = false);
    Toggle(const std::string& title, Binding<bool> isOn, bool isMixed = false);
    Toggle(const char* title, Binding<bool> isOn, bool isMixed = false) :
        Toggle(std::string(title), std::move(isOn), isMixed) {}
};

struct CheckboxToggleStyle {
    View body(const ToggleConfiguration& configuration, Context& context) const;
};
struct SwitchToggleStyle {
    View body(const ToggleConfiguration& configuration, Context& context) const;
};

} // namespace mac
