/*
 * Decides which of a section's three screens is up, and draws the usual scanning view. When the
 * section leaves idle while busy, the start time is stored, and as long as it is set the scanning
 * view shows. When the work ends, a task clears it once two seconds have passed, which brings up
 * the results. A scan begun from the results never sets it, so they stay in view.
 */
#include "ModuleScanFlow.h"

#include <Tasks/ContinuousClock.h>

#include "PillButtons.h"
#include "ScanRing.h"
#include "ThemeFont.h"

namespace norvale {

namespace {

constexpr auto minimumTime = std::chrono::seconds(2);

/// Keeps the scanning view up for its time.
struct ScanningTime {
    using Moment = std::optional<ContinuousClock::time_point>;
    // Set exactly while the scanning view is to be kept up. Copies of this struct refer to the
    // same state, which is why the handlers and the task can work on copies.
    State<Moment> startedAt;
    State<TaskHandle<>> hold;

    void begin() const { startedAt.set(ContinuousClock::now()); }
    void end() const {
        hold->cancel();
        startedAt.set(std::nullopt);
    }
    // Needs startedAt to be set. A scan of 0.5 seconds leaves 1.5 to wait; one of 5 seconds gives
    // -3, so the view ends without a sleep.
    void endWhenItWasLongEnough() const {
        hold->cancel();
        auto remaining = *startedAt.get() + minimumTime - ContinuousClock::now();
        hold.set(mac::start([time = *this, remaining]() -> Task<void> {
            if (remaining.count() > 0) co_await sleepFor(remaining);
            // A cancelled sleep gets here too. Without this check, an old task could take down the
            // view of a scan that has started again.
            if (!isCancelled()) time.end();
        }));
    }
};

} // namespace

View ModuleScanFlow::body(Context& context) const {
    ScanningTime time{context.state(ScanningTime::Moment()), context.state(TaskHandle<>())};
    bool showsScanning = time.startedAt->has_value();
    // Idle comes first, so the start screen shows even if a start time is still stored.
    View shown = isIdle ? start.id(0) : showsScanning ? scanning.id(1) : results.id(2);
    return shown
        .onChange(isIdle,
                  [=, isBusy = isBusy](bool isIdleNow) {
                      if (isIdleNow)
                          time.end();
                      else if (isBusy)
                          time.begin();
                  })
        .onChange(isBusy, [=](bool isBusyNow) {
            if (!time.startedAt->has_value()) return;
            // Work that resumes within the two seconds calls off the pending end, and the view
            // stays until the work ends again.
            if (isBusyNow)
                time.hold->cancel();
            else
                time.endWhenItWasLongEnough();
        });
}

View ModuleScanProgress::body(Context&) const {
    View stop = when(bool(onStop), [&] {
        return Button(stopTitle, onStop).buttonStyle(PillButtonStyle{}).keyboardShortcut(Key::escape, onStop);
    });
    // The detail line has a fixed height, so the ring and the button keep their places while its
    // text changes or is empty.
    return VStack{
        {.spacing = 24},
        ScanRing{progress, title},
        Text(detail)
            .font(ThemeFont::caption)
            .monospacedDigits()
            .foreground(Theme::textSecondary)
            .lineLimit(1)
            .frame({.height = 16}),
        stop,
    }
        .padding(40)
        .frame({.maxWidth = infinity, .maxHeight = infinity});
}

} // namespace norvale
