/*
 * Draws the small round scan button with a ring that tells the state of the scan. The section's
 * progress is cleaned up once, then passed to both the ring and the spoken value, so they agree.
 * While the scan is busy the button is disabled, and the ring shows an arc in place of the plain
 * circle.
 */
#include "ModuleScanOrb.h"

#include <cmath>

#include <Text/Localized.h>

#include "ModuleFocusRing.h"
#include "ScanOrb.h"

namespace norvale {

namespace {

struct OrbPressStyle {
    View body(const ButtonConfiguration& configuration, Context&) const {
        return configuration.label.scale(configuration.isPressed ? 0.96 : 1)
            .animation(Animation::easeOut(0.12), configuration.isPressed);
    }
};

/// An arc that grows with the progress, or runs round without one.
struct BusyRing {
    std::optional<double> progress;

    View body(Context& context) const {
        constexpr double width = 3;
        const ModulePalette& palette = context[modulePalette];
        // Spins only with unknown progress, and not when the user wants less motion; then the arc
        // stands still.
        bool spins = !progress && !context[env::reduceMotion];
        // Starts as false and is set on appearing, because the endless animation needs a change
        // from 0 to 360 degrees to run on. The change handler below stops it when progress becomes
        // known and starts it when that is lost again.
        auto isSpinning = context.state(false);
        // Known progress shows at least 2 percent of the circle, so that a scan at 0 still has a
        // visible arc. Unknown progress gets a fixed 22 percent, about 79 degrees.
        View arc =
            Circle()
                .trim(0, progress ? std::max(0.02, *progress) : 0.22)
                .stroke(palette.gradient(), {.width = width, .cap = StrokeStyle::Cap::round})
                .animation(Animation::easeOut(0.25), progress)
                .rotation(-90)
                .rotation(isSpinning ? 360 : 0)
                .animation(isSpinning ? Animation::linear(1.1).repeatForever(false) : Animation{}, isSpinning.get());
        return ZStack({Circle().stroke(palette.start.opacity(0.18), width), arc})
            .onAppear([=] { isSpinning.set(spins); })
            .onChange(spins, [=](bool now) { isSpinning.set(now); });
    }
};

// Nothing is spoken unless a scan runs. Halves round up: 0.125 becomes "13 percent".
std::string spokenState(const ModuleScan& scan, const std::optional<double>& progress) {
    if (!scan.isBusy) return {};
    if (!progress) return localized("Scanning");
    return localized("%lld percent", std::llround(*progress * 100));
}

} // namespace

View ModuleScanOrb::body(Context& context) const {
    std::optional<double> progress;
    // NaN has to be sorted out first, as clamping lets it through and it can't be rounded to a
    // percentage. It counts as unknown progress; 1.3 becomes 1.
    if (scan.progress && !std::isnan(*scan.progress)) progress = std::clamp(*scan.progress, 0.0, 1.0);

    const Color& color = context[modulePalette].start;
    View ring = scan.isBusy ? View(BusyRing{progress}) : Circle().stroke(color.opacity(scan.isEnabled ? 0.4 : 0.15), 2);
    bool isReady = scan.isEnabled && !scan.isBusy;
    View label = Text(localized("Scan"))
                     .font(Font::system(14, Weight::bold))
                     .foreground(Theme::deepInk)
                     .frame(60, 60)
                     .background(OrbSurface{60, isReady})
                     .contentShape(Circle())
                     .modifier(ModuleFocusRing{Circle()});
    // A busy scan disables the button but keeps it at full opacity, so that only a section that
    // can't scan looks faded.
    View button = Button(label, scan.action)
                      .buttonStyle(OrbPressStyle{})
                      .disabled(!isReady)
                      .opacity(scan.isEnabled || scan.isBusy ? 1 : 0.4)
                      .accessibilityValue(spokenState(scan, progress));
    // The ring takes no clicks, which leaves them to the button. Its 3 point stroke reaches 1.5
    // points beyond the 72 on each side, which makes up the 75 of the outer frame.
    return ZStack({ring.frame(72, 72).hitTesting(false), button}).frame(75, 75).help(scan.help);
}

} // namespace norvale
