#pragma once

#include <functional>
#include <memory>

#include "State.h"
#include "View.h"

namespace mac {

/// How a kind of control looks: any struct with `View body(const Configuration&, Context&) const`.
template <class Configuration>
class ControlStyle {
public:
    template <class S>
        requires requires(const S& style, const Configuration& c, Context& context) { style.body(c, context); }
    ControlStyle(S style) :
        body_([style = std::move(style)](const Configuration& configuration, Context& context) -> View {
            return style.body(configuration, context);
        }) {}

    View body(const Configuration& configuration, Context& context) const { return body_(configuration, context); }

private:
    std::function<View(const Configuration&, Context&)> body_;
};

/// `cancel` keeps Return to itself while it has the keyboard; elsewhere Return presses the default button.
enum class ButtonRole { none, destructive, cancel };

struct ButtonConfiguration {
    View label;
    bool isPressed = false;
    ButtonRole role = ButtonRole::none;
};
class ButtonStyle : public ControlStyle<ButtonConfiguration> {
    using ControlStyle::ControlStyle;
};

struct ToggleConfiguration {
    View label;
    Binding<bool> isOn;
    bool isMixed = false;
};
class ToggleStyle : public ControlStyle<ToggleConfiguration> {
    using ControlStyle::ControlStyle;
};

} // namespace mac
