/*
 * Builds the Maintenance screen from the session: a header, and below it a scrolling list with a
 * callout about the helper and a row for each visible task. A request that waits in the session is
 * confirmed here and then goes to its run method. The failure notice hangs on the same stack.
 */
#include "MaintenanceRootView.h"

#include "MaintenanceTaskRow.h"

#include <CommonUI/AccessCallouts.h>
#include <CommonUI/Callout.h>
#include <CommonUI/ModuleDialogs.h>
#include <CommonUI/ModuleHeader.h>
#include <Text/Localized.h>

namespace norvale {
namespace {

View helperCallout(MaintenanceHelper& helper) {
    // Asked first because a helper that is registered but silent isn't ready either, and would
    // otherwise be offered for installing again.
    if (helper.isHelperNotStarted()) return HelperNotStartedCallout{false};
    if (helper.isHelperReady()) return {};
    return Callout{"lock.shield",
                   localized("Some of these tasks need administrator rights. To run them, install Norvale's helper."),
                   localized("Install Helper…"), Callout::ButtonKind::secondary, [&helper] { helper.installHelper(); }};
}

// The task's number identifies its row, so the other rows keep their identity when the one for
// deleting snapshots comes or goes.
View taskList(MaintenanceSession& session) {
    return VStack{
        {.alignment = HorizontalAlignment::leading, .spacing = 12},
        helperCallout(session.helper),
        ForEach(
            session.visibleTasks(), [](MaintenanceTask task) { return int(task); },
            [&](MaintenanceTask task) { return MaintenanceTaskRow{session, task}; }),
    };
}

ConfirmationTexts confirmation(const MaintenanceRequest& request) {
    auto texts = MaintenanceTexts::of(request.task);
    // Gives "Rebuild Spotlight Index on “Backup”?" with a volume and "Delete Local Snapshots?"
    // without one.
    auto title = request.volumePath
                     ? localized("%@ on “%@”?", texts.title, SpotlightVolume::displayName(*request.volumePath))
                     : localized("%@?", texts.title);
    return {title, texts.warning.value_or(""), texts.buttonTitle};
}

} // namespace

View MaintenanceRootView::body(Context&) const {
    // The closures below capture the session itself through this reference, not the view, so they
    // can run after body has returned. The session has to outlive them.
    auto& shared = session;
    // The lists are read as the view's task and again when the app becomes active, as disks and
    // snapshots may have changed in the meantime.
    return VStack{
        {.spacing = 0},
        ModuleHeader{.title = localized("Maintenance"),
                     .summary = localized("Each task fixes one problem. Run it only if you have that problem.")},
        Divider(),
        ScrollArea(taskList(session).padding(20).frame({.maxWidth = 820}).frame({.maxWidth = infinity})),
    }
        .modifier(ModuleItemConfirmation<MaintenanceRequest>{
            session.pendingRequest, confirmation, "wrench.and.screwdriver",
            [&shared](const MaintenanceRequest& request) { shared.run(request.task, request.volumePath); }})
        .modifier(ModuleNotice{session.failureNotice, "exclamationmark", localized("OK")})
        .task([&shared] { return shared.reload(); })
        .onAppActive([&shared] { start(shared.reload()); });
}

} // namespace norvale
