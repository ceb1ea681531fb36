#include "PerformanceRootView.h"

#include "PerformanceOverview.h"

#include <CommonUI/ModuleDialogs.h>
#include <CommonUI/ModuleScanFlow.h>
#include <CommonUI/ModuleSegmentedControl.h>
#include <CommonUI/ModuleStartScreen.h>
#include <LoginItemsUI/LoginItemsRootView.h>
#include <Text/Localized.h>

namespace norvale {

namespace {

using QuitRequest = PerformanceSession::QuitRequest;

View overviewTab(PerformanceSession& session) {
    return ModuleScanFlow{
        .isIdle = !session.snapshot() && !session.isMeasuring(),
        .isBusy = session.isMeasuring(),
        .start =
            ModuleScanStartScreen{.symbol = "gauge.with.dots.needle.67percent",
                                  .title = localized("Performance"),
                                  .summary = localized("See what slows your Mac down and what you can do about it."),
                                  .onScan = [&session] { session.startMeasuring(); },
                                  .options = PerformanceTabPicker{session}},
        .scanning = ModuleScanProgress{.title = localized("Scanning…"),
                                       .detail = localized("Measuring what your Mac is doing…")},
        .results = PerformanceOverview{session}};
}

View loginItemsTab(PerformanceSession& session) {
    LoginItemsSession& items = session.loginItems;
    return ModuleScanFlow{
        .isIdle = !items.scan() && !items.isSearching(),
        .isBusy = items.isSearching(),
        .start = ModuleScanStartScreen{.symbol = "power",
                                       .title = localized("Login Items"),
                                       .summary = localized("See the apps and background items that start by "
                                                            "themselves, and turn off the ones you do not need."),
                                       .onScan = [&items] { items.refresh(); },
                                       .options = PerformanceTabPicker{session}},
        .scanning =
            ModuleScanProgress{.title = localized("Scanning…"), .detail = localized("Looking for login items…")},
        .results = LoginItemsRootView{
            items, localized("Performance"),
            localized("Everything that starts by itself, in one list. Turn off what you don't need; locked items are "
                      "changed in System Settings."),
            PerformanceTabPicker{session}}};
}

ConfirmationTexts question(const QuitRequest& request) {
    const auto verb = request.reopens ? localized("Restart") : localized("Quit");
    const auto name = request.app.displayName();
    return {verb + " " + name + "?",
            localized("%@ will ask you about unsaved changes. Anything it is doing now will stop.", name), verb};
}

} // namespace

View PerformanceRootView::body(Context&) const {
    auto& shared = session;
    // System Settings and other sections may have changed them.
    const auto refreshItems = [&items = shared.loginItems] {
        if (items.scan()) items.refresh();
    };
    const bool showsItems = session.tab.get() == PerformanceTab::loginItems;
    return (showsItems ? loginItemsTab(session) : overviewTab(session))
        .id(showsItems)
        .frame({.maxWidth = infinity, .maxHeight = infinity})
        .modifier(
            ModuleItemConfirmation<QuitRequest>{shared.pendingQuit, question, "power",
                                                [&shared](const QuitRequest& request) { shared.confirmQuit(request); }})
        .modifier(ModuleNotice{shared.problemNotice, "exclamationmark", localized("OK")})
        .onAppear(refreshItems)
        .onAppActive([=, &shared] {
            if (shared.tab.get() == PerformanceTab::overview) refreshItems(); // the other tab does so itself
        });
}

View PerformanceTabPicker::body(Context&) const {
    return View(ModuleSegmentedControl<PerformanceTab>{session.tab,
                                                       {{PerformanceTab::overview, localized("Overview")},
                                                        {PerformanceTab::loginItems, localized("Login Items")}}})
        .accessibilityLabel(localized("View"));
}

} // namespace norvale
