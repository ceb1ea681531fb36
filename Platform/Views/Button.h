#pragma once

#include "ControlStyle.h"
#include "View.h"

namespace mac {

/// `Button("Scan", [&] { session.scan(); }).buttonStyle(VividButtonStyle{})`, or with any view as its label.
struct Button {
    View label;
    std::function<void()> action;
    ButtonRole role = ButtonRole::none;

    Button(View shown, std::function<void()> run, ButtonRole given = ButtonRole::none) :
        label(std::move(shown)), action(std::move(run)), role(given) {}
    Button(const std::string& title, std::function<void()> run, ButtonRole given = ButtonRole::none);
    Button(const char* title, std::function<void()> run, ButtonRole given = ButtonRole::none) :
        Button(std::string(title), std::move(run), given) {}

    View body(Context& context) const;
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
/// Text in the tint colour.
struct LinkButtonStyle {
    View body(const ButtonConfiguration& configuration, Context& context) const;
};

} // namespace mac
