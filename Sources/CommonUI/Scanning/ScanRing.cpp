/*
 * Draws a large ring with the percentage and a label inside. The constructor brings the progress
 * into range, and the arc, the number and the accessibility value all rest on that. Without
 * progress the number is left out and a fixed piece of the ring runs round, or stands still with
 * reduced motion.
 */
#include "ScanRing.h"

#include <cmath>

#include <Text/Localized.h>

#include "ThemeFont.h"

namespace norvale {

ScanRing::ScanRing(std::optional<double> progress, std::string label) : label_(std::move(label)) {
    // NaN would pass through the clamp, so it is dropped and counts as unknown. Other values are
    // pulled into range: 1.7 becomes 1, and -0.2 becomes 0.
    if (progress && !std::isnan(*progress)) progress_ = std::clamp(*progress, 0.0, 1.0);
}

std::optional<int> ScanRing::percentage() const {
    if (!progress_) return {};
    // Rounds to the nearest whole number, so 0.999 already reads as 100 percent, shortly before
    // the end.
    return int(std::round(*progress_ * 100));
}

View ScanRing::body(Context& context) const {
    const ModulePalette& palette = context[modulePalette];
    bool runs = !progress_ && !context[env::reduceMotion];
    auto isSpinning = context.state(false);

    constexpr double width = 10;
    View track = Circle().stroke(Theme::backgroundDeep, width);
    View arc = Circle()
                   .trim(0, progress_.value_or(0.22))
                   .stroke(palette.gradient(), {.width = width, .cap = StrokeStyle::Cap::round})
                   .rotation(-90);
    // The stored state alone isn't enough: it is set on appearing, while progress may become known
    // later, and then the turning must end.
    bool spins = isSpinning && runs;
    // With known progress the arc gets no second rotation, so that it grows from its fixed start.
    if (!progress_)
        arc = arc.rotation(spins ? 360 : 0)
                  .animation(spins ? Animation::linear(1.1).repeatForever(false) : Animation{}, spins);

    auto percent = percentage();
    View texts = VStack{
        {.spacing = 2},
        when(percent.has_value(),
             [&] {
                 return Text(std::to_string(*percent) + "%")
                     .font(ThemeFont::largeTitle)
                     .monospacedDigits()
                     .foreground(palette.text);
             }),
        Text(label_).font(ThemeFont::caption).foreground(Theme::textSecondary),
    };
    // The stroke is 10 wide and centred on the circle's edge. Padding of half that leaves a circle
    // of 138, whose stroke just fills the frame of 148.
    return ZStack({track, arc, texts})
        .padding(width / 2)
        .frame(148, 148)
        .onAppear([=] { isSpinning.set(runs); })
        .accessibility({.role = Role::progress,
                        .label = label_,
                        .value = percent ? localized("%lld percent", *percent) : "",
                        .isWhole = true,
                        .number = progress_});
}

} // namespace norvale
