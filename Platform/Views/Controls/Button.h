#pragma once

#include "ControlStyle.h"
#include "View.h"

namespace mac {

/// `Button("Scan", [&] { session.scan(); }).buttonStyle(VividButtonStyle{})`, or with any view as its label.
struct Button : View {
    Button(View label, std::function<void()> action, ButtonRole role = ButtonRole::none);
    Button(const std::string& title, std::function<void()> action, ButtonRole role = ButtonRole::none);
    Button(const char* title, std::function<void()> action, ButtonRole role = ButtonRole::none) :
        Button(std::string(title), std::move(action), role) {}
};

/// The label alone, dimmed while pressed.
struct PlainButtonStyle {
    View body(const ButtonConfiguration& configuration, Context& context) const;
};
/// The platform's push button.
struct BorderedButtonStyle {
    bool isProminent = false;
    View body(const ButtonConfiguration& configuration, Context& context) const;
};

} // namespace mac
