/*
 * Shows a removal from the state in PrivacySession: the bar leads to it, the status card follows
 * it, and the sheet asks the user to quit a browser that is in the way. The views keep no state of
 * their own; their buttons change the session or bring up the app in question. Card and sheet both
 * read waitsFor and both cancel through cancelWaiting, so they agree about what is awaited.
 */
#include "PrivacyRemovalViews.h"

#include "PrivacyTexts.h"

#include <CommonUI/BoundedScroll.h>
#include <CommonUI/FileIcon.h>
#include <CommonUI/ModuleCard.h>
#include <CommonUI/PillButtons.h>
#include <CommonUI/Theme.h>
#include <CommonUI/ThemedBottomBar.h>
#include <PerformanceKit/AppQuitter.h>
#include <Text/Localized.h>

namespace norvale {
namespace {

std::string showTitle(const OpenApp& app) { return localized("Show %@", app.displayName()); }

std::function<void()> show(const OpenApp& app) {
    // Holds a copy of the app, because the button's action can run after the activity that named
    // the app has ended.
    return [app] { mac::start(AppQuitter::reopen(app)); };
}

View removing() {
    const std::string text = localized("Removing…");
    return HStack{{.spacing = 12}, Spinner(16, text), Text(text), Spacer()};
}

// The Cancel action keeps a reference to the session, which must therefore outlive the view.
View waiting(PrivacySession& session, const OpenApp& app) {
    return HStack{
        {.spacing = 12},
        Spinner(),
        Text(localized("Waiting for %@ to quit. Nothing is removed until it closes.", app.displayName()))
            .fixedSize(false, true),
        Spacer(8),
        Button(showTitle(app), show(app)).buttonStyle(PillButtonStyle{}).fixedSize(),
        Button(localized("Cancel"), [&session] { session.cancelWaiting(); }).buttonStyle(PillButtonStyle{}).fixedSize(),
    };
}

/// However much went wrong, the traces below can still be reached in the smallest window.
View outcomeCard(const std::vector<PrivacyRemovalOutcome>& outcomes) {
    constexpr double highest = 94; // four lines, and the beginning of the next
    std::vector<View> lines;
    // One line sums up what was removed, and each outcome with a problem then gets its own line in
    // the order of the removal. Outcomes for which PrivacyTexts has no problem text add none.
    if (const auto removed = PrivacyTexts::removed(outcomes)) lines.push_back(Label(*removed, "checkmark.circle.fill"));
    for (const PrivacyRemovalOutcome& outcome : outcomes)
        if (const auto problem = PrivacyTexts::problem(outcome))
            lines.push_back(Label(*problem, "exclamationmark.triangle").foreground(Theme::textSecondary));
    return BoundedScroll{highest, VStack({.alignment = HorizontalAlignment::leading, .spacing = 6}, lines)};
}

} // namespace

View PrivacyRemovalBar::body(Context&) const {
    // The actions capture this reference and so reach the session itself. Naming the member in
    // them would capture this view, which may be gone when a button is pressed.
    auto& shared = session;
    // False while a removal runs or waits, so that neither a second one can be started nor the
    // marks be cleared from here in the meantime.
    const bool canRemove = !session.marked->empty() && !session.activity();
    return ThemedBottomBar{{
        Text(PrivacyTexts::checked(session.marked->size())).monospacedDigits().foreground(Theme::textSecondary),
        Spacer(),
        when(canRemove,
             [&] {
                 return Button(localized("Uncheck All"), [&shared] { shared.marked = std::set<PrivacyTraceID>(); })
                     .buttonStyle(PillButtonStyle{PillSize::large});
             }),
        Button(localized("Remove…"), [&shared] { shared.isConfirming = true; })
            .buttonStyle(VividButtonStyle{PillSize::large})
            .disabled(!canRemove),
    }};
}

View PrivacyRemovalStatus::body(Context&) const {
    const auto& activity = session.activity();
    // Before the first removal there is neither an activity nor an outcome, and the card takes no
    // room.
    if (!activity && session.outcomes().empty()) return {};
    // A current activity hides the outcomes of the last removal. With waitsFor set the card shows
    // the waiting text, without it the spinner for removing, and outcomes appear only when no
    // activity is left.
    const View content = !activity            ? outcomeCard(session.outcomes())
                         : activity->waitsFor ? waiting(session, *activity->waitsFor)
                                              : removing();
    return content.foreground(Theme::textPrimary)
        .modifier(ModuleCard{})
        .padding({.horizontal = 16, .bottom = 16})
        .accessibility({.bringsNews = true});
}

std::optional<OpenApp> PrivacyQuitSheet::app() const {
    // Nothing both when no removal is under way and when one is already removing.
    return session.activity() ? session.activity()->waitsFor : std::nullopt;
}

View PrivacyQuitSheet::body(Context&) const {
    const auto open = app();
    // The app can quit while the sheet is still on the screen; then there is no name or icon to
    // show.
    if (!open) return {};
    const std::string name = open->displayName();
    // Used by the button and by the Escape key alike. It captures the session and not the sheet,
    // for the same reason as in the bar.
    const auto cancel = [&shared = session] { shared.cancelWaiting(); };
    return VStack{
        {.spacing = 16},
        View(FileIcon{open->bundlePath}).scale(1.8).padding({.top = 12}),
        Text(localized("Quit %@ to continue", name)).font(Font::title2.weighing(Weight::semibold)),
        Text(localized("Norvale cannot quit it for you. Click Show %@, then choose %@ > Quit in the menu bar. Removal "
                       "starts by itself as soon as it closes.",
                       name, name))
            .multilineAlignment(HorizontalAlignment::center)
            .foreground(Theme::textSecondary)
            .fixedSize(false, true),
        HStack{{.spacing = 8}, Spinner(), Text(localized("%@ is still open", name)).foreground(Theme::textSecondary)},
        HStack{{},
               Button(localized("Cancel"), cancel, ButtonRole::cancel).keyboardShortcut(Key::escape, cancel),
               vividDefaultButton(showTitle(*open), show(*open))},
    }
        .padding(24)
        .frame({.width = 420});
}

} // namespace norvale
