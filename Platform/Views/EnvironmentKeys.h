#pragma once

#include "Button.h"
#include "Color.h"
#include "Environment.h"
#include "Font.h"
#include "Toggle.h"

/// The values that the platform itself provides: `context[env::isEnabled]`.
namespace mac::env {

inline const EnvironmentKey<bool> isEnabled{true};
/// Whether the control whose label or style is being built has the keyboard.
inline const EnvironmentKey<bool> isFocused{false};
/// Quick clicks go on from a button to the next that takes its place, if both have this name: they remove entries from
/// a list one after another. Other buttons answer only a series that began on them.
inline const EnvironmentKey<std::string> clickSeries{""};
inline const EnvironmentKey<ColorScheme> colorScheme{ColorScheme::light};
inline const EnvironmentKey<bool> reduceMotion{false};
/// Whether the window is the one in use; what moves by itself rests otherwise.
inline const EnvironmentKey<bool> isWindowActive{true};

inline const EnvironmentKey<Font> font{Font::body};
inline const EnvironmentKey<Paint> foreground{Paint(Color::primary)};
inline const EnvironmentKey<Color> tint{Color::blue};
/// The line around the row that has the keyboard.
inline const EnvironmentKey<Color> focusRing{Color::blue};
/// 0 for no limit.
inline const EnvironmentKey<int> lineLimit{0};
/// How small a text may get before it is cut off.
inline const EnvironmentKey<double> minimumScale{1};
inline const EnvironmentKey<Truncation> truncation{Truncation::tail};
inline const EnvironmentKey<HorizontalAlignment> multilineAlignment{HorizontalAlignment::leading};
inline const EnvironmentKey<double> lineSpacing{0};
inline const EnvironmentKey<bool> monospacedDigits{false};
inline const EnvironmentKey<bool> isTextSelectable{false};
inline const EnvironmentKey<std::function<void(const std::string& url)>> openURL{{}};

/// The direction of the stack around, for what stretches or lies across.
inline const EnvironmentKey<std::optional<Axis>> stackAxis{std::nullopt};
inline const EnvironmentKey<bool> showsLabels{true};
inline const EnvironmentKey<ButtonStyle> buttonStyle{ButtonStyle(BorderedButtonStyle{})};
inline const EnvironmentKey<ToggleStyle> toggleStyle{ToggleStyle(CheckboxToggleStyle{})};

} // namespace mac::env
