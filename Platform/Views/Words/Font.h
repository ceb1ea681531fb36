#pragma once

namespace mac {

enum class Weight {
    ultraLight = 200,
    thin = 100,
    light = 300,
    regular = 400,
    medium = 500,
    semibold = 600,
    bold = 700,
    heavy = 800,
    black = 900
};
/// Where "…" stands when a text doesn't fit its lines.
enum class Truncation { head, middle, tail };
enum class FontDesign { standard, rounded, monospaced, serif };

/// The system font at a size in points.
struct Font {
    double size = 13;
    Weight weight = Weight::regular;
    FontDesign design = FontDesign::standard;
    bool isItalic = false;
    /// Digits all take the same room, so that a counting number does not shake.
    bool hasMonospacedDigits = false;
    bool operator==(const Font&) const = default;

    static constexpr Font system(double size, Weight weight = Weight::regular,
                                 FontDesign design = FontDesign::standard) {
        return {size, weight, design};
    }
    constexpr Font monospacedDigits() const { return with(&Font::hasMonospacedDigits, true); }
    constexpr Font italic() const { return with(&Font::isItalic, true); }
    constexpr Font weighing(Weight w) const { return with(&Font::weight, w); }
    constexpr Font bold() const { return weighing(Weight::bold); }

    /// The platform's text styles.
    static const Font largeTitle, title, title2, title3, headline, subheadline, body, callout, footnote, caption,
        caption2;

private:
    template <class Member, class Value>
    constexpr Font with(Member member, Value value) const {
        Font result = *this;
        result.*member = value;
        return result;
    }
};
inline constexpr Font Font::largeTitle{26}, Font::title{22}, Font::title2{17}, Font::title3{15},
    Font::headline{13, Weight::bold}, Font::subheadline{11}, Font::body{13}, Font::callout{12}, Font::footnote{10},
    Font::caption{10}, Font::caption2{10, Weight::medium};

} // namespace mac
