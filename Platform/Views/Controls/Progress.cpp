/*
 * Draws the two views that show work in progress: a bar filled up to a known part, or crossed by a
 * moving piece when no part is known, and a wheel of fading spokes. Each body reads the
 * environment and captures what it needs in a drawing closure, which works out its picture from
 * the canvas time alone. With reduced motion the closures ask for no further frames and hold one
 * fixed picture.
 */
#include "Progress.h"

#include <cmath>

#include "Drawing.h"
#include "EnvironmentKeys.h"
#include "Shape.h"

namespace mac {

namespace {

struct BarBody {
    std::optional<double> value;
    std::string label;
    View body(Context& context) const;
};

View BarBody::body(Context& context) const {
    constexpr double height = 6;
    double part = value ? std::clamp(*value, 0.0, 1.0) : 0;
    bool isStill = context[env::reduceMotion];
    auto draw = [=, isKnown = value.has_value(), tint = context[env::tint]](Canvas& canvas, Size size) {
        constexpr Color groove{RGBA{0, 0, 0, 0.1f}, RGBA{1, 1, 1, 0.14f}};
        Rect all{0, 0, size.width, size.height};
        canvas.fill(ShapePath::roundedRect(all, height), groove);
        Rect filled{0, 0, size.width * part, size.height};
        if (!isKnown) {
            // A piece that runs through from end to end.
            double place = isStill ? 0.35 : std::fmod(canvas.time() / 1.4, 1);
            // With `place` from 0 to 1 the piece starts at -0.3 of the width, wholly outside, and
            // ends at 1.0, so the jump back is not seen. At rest, 0.35 puts it from 0.155 to
            // 0.455.
            filled = {size.width * (place * 1.3 - 0.3), 0, size.width * 0.3, size.height};
            if (!isStill) canvas.animates(30);
        }
        if (filled.isEmpty()) return;
        // The clip keeps a short or half-entered piece within the groove's round ends.
        canvas.clipped(ShapePath::roundedRect(all, height),
                       [&] { canvas.fill(ShapePath::roundedRect(filled, height), tint); });
    };
    Accessibility words{.role = Role::progress, .label = label, .isWhole = true};
    // Without a value the number stays unset, so that `part`, then 0, is not told as real
    // progress.
    if (value) words.number = part;
    return Drawing(draw).frame({.height = height}).accessibility(words);
}

struct WheelBody {
    double size;
    std::string label;
    View body(Context& context) const;
};

View WheelBody::body(Context& context) const {
    bool isStill = context[env::reduceMotion];
    auto draw = [isStill](Canvas& canvas, Size room) {
        constexpr int spokes = 8;
        double side = std::min(room.width, room.height);
        int first = isStill ? 0 : int(std::floor(canvas.time() * 10));
        for (int i = 0; i < spokes; ++i) {
            // Adding `spokes` keeps the remainder from being negative: with first 0 and i 3, -3
            // becomes 5 and the age 0.625. With first 10 and i 2 it gives 1, which the `floor`
            // below turns into 0, the strongest spoke at 0.75.
            double age = double((first - i) % spokes + spokes) / spokes;
            Rect spoke{side * 0.45, side * 0.04, side * 0.1, side * 0.26};
            canvas.transformed(Transform::rotation(i * 360.0 / spokes).about({side / 2, side / 2}), [&] {
                canvas.fill(ShapePath::roundedRect(spoke, side),
                            Color::primary.opacity(0.75 - 0.6 * (age - std::floor(age))));
            });
        }
        if (!isStill) canvas.animates(10);
    };
    return Drawing(draw).frame(size, size).accessibility({.role = Role::progress, .label = label, .isWhole = true});
}

} // namespace

ProgressBar::ProgressBar(std::optional<double> value, std::string label) : View(BarBody{value, std::move(label)}) {}
Spinner::Spinner(double size, std::string label) : View(WheelBody{size, std::move(label)}) {}

} // namespace mac
