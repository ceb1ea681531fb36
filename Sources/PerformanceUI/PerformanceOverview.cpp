/*
 * Lays out the overview page: a header that stays in place, and below it either a spinner or the
 * findings. The session's snapshot decides between the two. The page also asks the session to
 * catch up, at first and each time the app becomes active. QuitStatusView stands at the top of the
 * findings and reports on the quit that the rows further down request.
 */
#include "PerformanceOverview.h"

#include "OverviewParts.h"
#include "OverviewSections.h"
#include "PerformanceRootView.h"

#include <CommonUI/ModuleHeader.h>
#include <CommonUI/PillButtons.h>
#include <CommonUI/ThemeLine.h>
#include <Text/Localized.h>

namespace norvale {

namespace {

View header(PerformanceSession& session) {
    const auto& snapshot = session.snapshot();
    // The switch stands where the other tab has it.
    return ModuleHeader{.title = localized("Performance"),
                        .summary = PerformancePresentation::summary(snapshot ? snapshot->memory : std::nullopt),
                        .scan = ModuleScan{.isBusy = session.isMeasuring(),
                                           .help = localized("Measures again."),
                                           .action = [&session] { session.startMeasuring(); }},
                        .controls = PerformanceTabPicker{session}};
}

View measuring() {
    return VStack{
        {.spacing = 14},
        Spinner(32),
        Text(localized("Measuring what your Mac is busy with…")).foreground(Theme::textSecondary),
    }
        .frame({.maxWidth = infinity, .maxHeight = infinity});
}

// Needs a snapshot, which it dereferences; body() calls it only when there is one.
View findings(PerformanceSession& session) {
    constexpr double widest = 820;
    View column = VStack{
        {.alignment = HorizontalAlignment::leading, .spacing = 24},
        Text(localized("See what is slowing your Mac down and what you can do about it: the apps using the most, and "
                       "what starts by itself."))
            .foreground(Theme::textSecondary)
            .fixedSize(false, true),
        QuitStatusView{session},
        WarningsSection{session.warnings()},
        AppsSection{session, *session.snapshot()},
        StartupSection{session},
        FeaturesSection{session},
    };
    // The padding lies within the inner frame, so of 820 points the content gets at most 780. The
    // outer frame then takes the full width of a larger window.
    return ScrollArea(
        column.padding(20).frame({.maxWidth = widest, .alignment = Alignment::leading}).frame({.maxWidth = infinity}));
}

} // namespace

View PerformanceOverview::body(Context& context) const {
    auto& shared = session;
    // The counter is the key of the task below. Raising it when the app becomes active makes
    // catchUp() run again.
    const auto visits = context.state(0);
    // Once there is a snapshot, a new measurement shows only in the header, through isBusy, and
    // the findings stay readable meanwhile.
    return VStack{{.spacing = 0}, header(session), ThemeLine{}, session.snapshot() ? findings(session) : measuring()}
        .task(*visits, [&shared] { return shared.catchUp(); })
        .onAppActive([=] { visits = visits + 1; });
}

View QuitStatusView::body(Context&) const {
    auto& shared = session;
    auto sentence = [](const std::string& text) { return Text(text).fixedSize(false, true); };
    // A quit in progress goes before the notice, so what is left of an earlier one can't hide the
    // button that stops the waiting.
    if (const auto& quitting = session.activeQuit())
        return OverviewCard{
            Spinner().frame({.width = 28}),
            {sentence(localized("Waiting for %@ to quit. It may be asking you to save changes.",
                                quitting->app.displayName()))},
            {Button(localized("Stop Waiting"), [&shared] { shared.stopWaiting(); }).buttonStyle(PillButtonStyle{})}};
    if (const auto& notice = session.notice())
        return View(OverviewCard{cardSymbol("info.circle", Theme::textPrimary), {sentence(*notice)}})
            .accessibility({.bringsNews = true});
    return {};
}

} // namespace norvale
