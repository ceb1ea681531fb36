#pragma once

#include <cstdint>
#include <variant>
#include <vector>

#include "Geometry.h"

namespace mac {

enum class ColorScheme { light, dark };

/// Red, green, blue and opacity from 0 to 1 in sRGB.
struct RGBA {
    float red = 0, green = 0, blue = 0, alpha = 1;
    bool operator==(const RGBA&) const = default;
    static constexpr RGBA hex(std::uint32_t rgb) {
        return {((rgb >> 16) & 255) / 255.0f, ((rgb >> 8) & 255) / 255.0f, (rgb & 255) / 255.0f, 1};
    }
};

/// A colour that may have another value in dark appearance; it is resolved when it is drawn.
struct Color {
    RGBA light, dark;

    constexpr Color() = default;
    constexpr Color(RGBA both) : light(both), dark(both) {}
    /// `Color(0x0A1020)`
    constexpr explicit Color(std::uint32_t rgb) : Color(RGBA::hex(rgb)) {}
    constexpr Color(std::uint32_t lightRGB, std::uint32_t darkRGB) :
        light(RGBA::hex(lightRGB)), dark(RGBA::hex(darkRGB)) {}
    constexpr Color(RGBA inLight, RGBA inDark) : light(inLight), dark(inDark) {}
    bool operator==(const Color&) const = default;

    constexpr RGBA in(ColorScheme scheme) const { return scheme == ColorScheme::dark ? dark : light; }
    constexpr Color opacity(double factor) const {
        Color result = *this;
        result.light.alpha *= float(factor);
        result.dark.alpha *= float(factor);
        return result;
    }
    /// This colour with `fraction` of the other one mixed in.
    Color blended(double fraction, const Color& with) const;

    static const Color clear, white, black, gray, red, orange, yellow, green, blue;
    /// The platform's text colours.
    static const Color primary, secondary, tertiary, quaternary;
};
inline constexpr Color Color::clear{RGBA{0, 0, 0, 0}}, Color::white{RGBA{1, 1, 1, 1}}, Color::black{RGBA{0, 0, 0, 1}},
    Color::gray{0x8E8E93, 0x98989D}, Color::red{0xFF3B30, 0xFF453A}, Color::orange{0xFF9500, 0xFF9F0A},
    Color::yellow{0xFFCC00, 0xFFD60A}, Color::green{0x28CD41, 0x32D74B}, Color::blue{0x007AFF, 0x0A84FF},
    Color::primary{RGBA{0, 0, 0, 0.85f}, RGBA{1, 1, 1, 0.85f}},
    Color::secondary{RGBA{0, 0, 0, 0.6f}, RGBA{1, 1, 1, 0.7f}},
    Color::tertiary{RGBA{0, 0, 0, 0.26f}, RGBA{1, 1, 1, 0.25f}},
    Color::quaternary{RGBA{0, 0, 0, 0.1f}, RGBA{1, 1, 1, 0.1f}};

struct GradientStop {
    Color color;
    double location = 0;
    bool operator==(const GradientStop&) const = default;
};

/// Colours at even distances, or stops at given places.
struct Gradient {
    std::vector<GradientStop> stops;
    bool operator==(const Gradient&) const = default;

    Gradient() = default;
    Gradient(std::initializer_list<Color> colors);
    Gradient(std::vector<GradientStop> given) : stops(std::move(given)) {}
};

struct LinearGradient {
    Gradient gradient;
    UnitPoint start = UnitPoint::top, end = UnitPoint::bottom;
    bool operator==(const LinearGradient&) const = default;
};

struct RadialGradient {
    Gradient gradient;
    UnitPoint center;
    double startRadius = 0, endRadius = 0;
    bool operator==(const RadialGradient&) const = default;
};

/// Runs clockwise from `startAngle`; angles are degrees, 0 points to the trailing edge.
struct AngularGradient {
    Gradient gradient;
    UnitPoint center;
    double startAngle = 0, endAngle = 360;
    bool operator==(const AngularGradient&) const = default;
};

/// What a shape, a line or a text is drawn with.
class Paint {
public:
    using Value = std::variant<Color, LinearGradient, RadialGradient, AngularGradient>;

    Paint(Color color) : value_(color) {}
    Paint(LinearGradient gradient) : value_(std::move(gradient)) {}
    Paint(RadialGradient gradient) : value_(std::move(gradient)) {}
    Paint(AngularGradient gradient) : value_(std::move(gradient)) {}
    bool operator==(const Paint&) const = default;

    const Value& value() const { return value_; }
    Paint opacity(double factor) const;

private:
    Value value_;
};

} // namespace mac
