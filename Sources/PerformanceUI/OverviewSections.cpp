/*
 * Builds the sections of the overview from shared cards. Data comes from the session or its
 * snapshot, and clicks such as Quit or Show All go back by setting a field of the session. The
 * closures hold the session by reference, so it must outlive the views. AppsSection and
 * StartupSection read results that the session must already have, while WarningsSection and
 * FeaturesSection give an empty view when they have nothing to tell.
 */
#include "OverviewSections.h"

#include "OverviewParts.h"

#include <CommonUI/FileIcon.h>
#include <CommonUI/PillButtons.h>
#include <CommonUI/Theme.h>
#include <Data/Match.h>
#include <Files/Path.h>
#include <LoginItemsUI/LoginItemSwitch.h>
#include <PerformanceKit/AppQuitter.h>
#include <PerformanceKit/PerformanceAdvisor.h>
#include <Text/Localized.h>

namespace norvale {

namespace {

View pill(const std::string& title, std::function<void()> action) {
    return Button(title, std::move(action)).buttonStyle(PillButtonStyle{}).fixedSize();
}

} // namespace

// Warnings

namespace {

struct Sign {
    const char* symbol;
    Color color;
};

// The visitor has to cover each alternative, so a new kind of warning needs a sign here before
// this compiles.
Sign signOf(const PerformanceWarning& warning) {
    return std::visit(mac::Match{
                          [](const MemoryPressure&) { return Sign{"memorychip", Color::orange}; },
                          [](const LowDiskSpace&) { return Sign{"internaldrive", Color::orange}; },
                          [](const LongUptime&) { return Sign{"arrow.clockwise.circle", Color::orange}; },
                          [](const KeepsAwake&) { return Sign{"cup.and.saucer", Theme::textSecondary}; },
                      },
                      warning);
}

} // namespace

View WarningsSection::body(Context&) const {
    if (warnings.empty()) return {};
    // The message is the identity of a row. That works because PerformanceAdvisor::warnings() adds
    // at most one warning of a kind; when a number in the text changes, the row counts as a new
    // one.
    return VStack{{.spacing = 8}, ForEach(warnings, message, [](const PerformanceWarning& warning) {
                      const auto [symbol, color] = signOf(warning);
                      return OverviewCard{cardSymbol(symbol, color), {Text(message(warning)).fixedSize(false, true)}};
                  })};
}

// Apps

namespace {

// The click does not quit anything yet: it leaves a request in pendingQuit. The app is captured by
// copy, as the row it came from may be gone by then. While one quit is active the button is
// disabled, so a second can't be requested from here.
View quitButton(PerformanceSession& session, const OpenApp& app, bool reopens) {
    return pill(reopens ? localized("Restart…") : localized("Quit…"),
                [&session, app, reopens] { session.pendingQuit = PerformanceSession::QuitRequest{app, reopens}; })
        .disabled(session.activeQuit().has_value());
}

View heavyAppRow(PerformanceSession& session, const HeavyApp& heavy) {
    const auto& app = heavy.app.quittable;
    // For "/usr/local/bin/tool-1.2" the extension is "2", not "app", so the row is treated as a
    // program and its icon gets no path.
    const bool isProgram = mac::extension(heavy.app.id) != "app"; // its name may have dots, too
    // Both buttons dereference app inside their lambdas. For the first one this relies on
    // suggestsRestart(), which is false for an app that can't be quit.
    return OverviewCard{
        FileIcon{isProgram ? std::nullopt : std::optional(heavy.app.id)},
        {Text(heavy.app.name).font(Font::body.weighing(Weight::medium)), cardDetail(explanation(heavy))},
        {loadText(heavy.app.load), when(suggestsRestart(heavy), [&] { return quitButton(session, *app, true); }),
         when(app.has_value(), [&] { return quitButton(session, *app, false); })}};
}

// The handler itself is no coroutine, so it starts a task for reopen() and returns without waiting
// for it.
View openAppRow(const OpenApp& app) {
    return OverviewCard{FileIcon{app.bundlePath}, {Text(app.displayName())}, {pill(localized("Show"), [app] {
                            mac::start([app]() -> Task<> { co_await AppQuitter::reopen(app); });
                        })}};
}

} // namespace

View AppsSection::body(Context&) const {
    // Without a process list there are no figures to judge by, so the open apps are listed with a
    // button to show them instead of one to quit them.
    if (!snapshot.hasProcessList)
        return PerformanceSectionView{
            localized("Open Apps"),
            localized("macOS does not let this app see how much memory other apps use. Show the ones you do not need "
                      "and quit them with ⌘Q."),
            {when(snapshot.unmeasuredApps.empty(), [] { return EmptyRow{localized("No other apps are open.")}; }),
             ForEach(snapshot.unmeasuredApps, &OpenApp::pid, openAppRow)}};

    // Must be set by now. PerformanceOverview builds this section only once there is a snapshot.
    const auto& heavy = *session.heavyApps;
    return PerformanceSectionView{
        localized("Using the Most Right Now"),
        {},
        {when(heavy.empty(), [] { return EmptyRow{localized("No app is straining your Mac.")}; }),
         ForEach(heavy, &HeavyApp::id, [&](const HeavyApp& app) { return heavyAppRow(session, app); })}};
}

// What starts by itself

namespace {

using StartupEntry = PerformanceSession::StartupEntry;

/// An app can be listed twice with one id: on the list, and turned off in System Settings. The state is no part of
/// this, as the switch that changes it keeps the keyboard.
std::string identity(const StartupEntry& entry) {
    return entry.item.id + " " + std::string(mac::caseName(entry.item.source));
}

// A measured load goes before any words. A background item that is not known to run gets no text
// when the process list is missing, since "Not running now" might be untrue; an item that opens at
// login gets its state either way.
View stateText(const StartupEntry& entry, bool hasProcessList) {
    if (entry.load) return loadText(*entry.load);
    // Without that list, only open apps are known to run.
    if (!entry.item.isRunning && !hasProcessList && entry.item.kind != LoginItemKind::openAtLogin) return {};
    return Text(entry.item.isRunning ? localized("Running") : localized("Not running now"))
        .foreground(Theme::textSecondary)
        .fixedSize();
}

// The lock is read only when the control is of the locked kind, and its explanation then becomes a
// third line of the card.
View startupCard(LoginItemsSession& session, const StartupEntry& entry, bool hasProcessList) {
    const LoginItem& item = entry.item;
    return OverviewCard{FileIcon{item.application},
                        {HStack{{.spacing = 6}, Text(item.name), when(entry.isNew, [] { return NewBadge{}; })},
                         cardDetail(item.kind == LoginItemKind::openAtLogin ? localized("Opens when you log in")
                                                                            : localized("Runs in the background")),
                         when(item.control.kind == LoginItemControl::Kind::locked,
                              [&] { return cardDetail(explanation(item.control.lock)); })},
                        {stateText(entry, hasProcessList), LoginItemSwitch{session, item}}};
}

} // namespace

View StartupSection::body(Context&) const {
    // A lambda that named the member session would capture this, and the section may be gone when
    // the button is clicked. The local reference lets it capture the session itself.
    auto& shared = session;
    LoginItemsSession& items = session.loginItems;
    const auto& entries = *session.startupEntries;
    const auto& notice = items.switchNotice();
    // Before the first snapshot this is false, the same as when macOS withholds the list.
    const bool hasProcessList = session.snapshot() && session.snapshot()->hasProcessList;
    // Wrapped in a View so that modifiers can be added. The confirmation and the alert hang on the
    // section as a whole and serve the switches of all its rows.
    return View(PerformanceSectionView{
                    localized("Starts by Itself"),
                    localized("Turn off the ones you do not need. Locked items are changed in System Settings."),
                    {when(notice.has_value(),
                          [&] {
                              return Label(*notice, "info.circle")
                                  .foreground(Theme::textSecondary)
                                  .accessibility({.bringsNews = true});
                          }),
                     when(entries.empty(),
                          [] { return EmptyRow{localized("Nothing that is turned on starts by itself.")}; }),
                     ForEach(entries, identity,
                             [&](const StartupEntry& entry) { return startupCard(items, entry, hasProcessList); }),
                     HStack{{.spacing = 8},
                            pill(localized("Show All…"), [&shared] { shared.tab = PerformanceTab::loginItems; }),
                            pill(localized("Open System Settings"), [&items] { items.openSystemSettings(); })}}})
        .modifier(LoginItemRemovalConfirmation{items})
        .modifier(LoginItemSwitchProblemAlert{items});
}

// What macOS does

namespace {

const char* symbolOf(SystemFeature feature) {
    switch (feature) {
    case SystemFeature::animatedWallpaper: return "photo.on.rectangle";
    case SystemFeature::spotlight: return "magnifyingglass";
    case SystemFeature::siriAndIntelligence: return "waveform";
    case SystemFeature::photoAnalysis: break;
    }
    // There is no default label, so a compiler that warns about unhandled enum cases can point
    // here when a feature is added. Until then the new one would get this symbol.
    return "photo.stack";
}

View featureCard(const FeatureLoad& load) {
    using namespace PerformancePresentation;
    // A copy for the button's closure, which must not refer to load after this function has
    // returned.
    const auto feature = load.feature;
    return OverviewCard{cardSymbol(symbolOf(feature), Theme::textSecondary),
                        {Text(title(feature)), cardDetail(advice(feature))},
                        {cardFigures(localized("%@ of processor time", durationText(load.load.cpuSeconds)),
                                     memoryText(load.load.memoryBytes)),
                         pill(localized("Open Settings…"), [feature] { PerformanceSession::openSettings(feature); })}};
}

} // namespace

// No snapshot is treated like a snapshot without notable features: the section stays empty. The
// feature can serve as the row's identity because featureLoads() makes one entry for it at most.
View FeaturesSection::body(Context&) const {
    const auto features =
        session.snapshot() ? PerformanceAdvisor::notableFeatures(*session.snapshot()) : std::vector<FeatureLoad>();
    if (features.empty()) return {};
    return PerformanceSectionView{localized("macOS Features"),
                                  localized("Measured since your Mac was last started."),
                                  {ForEach(features, &FeatureLoad::feature, featureCard)}};
}

} // namespace norvale
