/*
 * Draws one task's card: its texts, what came of its runs, and the control that starts it. The
 * control's action goes through start, which either runs the task at once or leaves the request in
 * the session to be confirmed. The card keeps no state of its own: the running task, reports,
 * records, disks and snapshots are read from the session when the view is built.
 */
#include "MaintenanceTaskRow.h"

#include "MaintenanceResultView.h"
#include "RunningTime.h"
#include "SnapshotList.h"

#include <CommonUI/ModuleCard.h>
#include <CommonUI/Theme.h>
#include <Text/Dates.h>
#include <Text/Localized.h>

namespace norvale {
namespace {

const char* symbolOf(MaintenanceTask task) {
    switch (task) {
    case MaintenanceTask::refreshIcons: return "app.dashed";
    case MaintenanceTask::flushDNS: return "network";
    case MaintenanceTask::checkStartupDisk: return "internaldrive";
    case MaintenanceTask::rebuildSpotlight: return "magnifyingglass";
    // The last case leaves the switch for the return below, so every path gives a symbol. Without
    // a default, the compiler can warn when a new task has no case here.
    case MaintenanceTask::deleteSnapshots: break;
    }
    return "clock.arrow.circlepath";
}

// A task with a warning is only put into pendingRequest, and nothing runs yet. The others go
// straight to run.
void start(MaintenanceSession& session, MaintenanceRequest request) {
    if (MaintenanceTexts::of(request.task).warning)
        session.pendingRequest = std::move(request);
    else
        session.run(request.task, std::move(request.volumePath));
}

// The first that applies wins: the run under way, the report since launch, then the stored record.
// So a new run hides the old report while it lasts, and a task that has never run gets an empty
// view.
View statusLine(const MaintenanceSession& session, MaintenanceTask task) {
    // The running task may be another card's, hence the comparison: this card then goes on to its
    // own report or record.
    if (auto& running = session.running(); running && running->task == task)
        return HStack{{.spacing = 8},
                      Spinner(12, localized("Running")),
                      Text(localized("Running")),
                      RunningTime{running->startedAt}}
            .foreground(Theme::textSecondary);
    if (auto* report = session.report(task))
        return View(MaintenanceResultView{task, *report}).accessibility({.bringsNews = true});
    if (auto* record = session.record(task))
        return Text(localized(record->succeeded ? "Last run %@" : "Last run %@ (failed)",
                              shortDateAndTime(record->date)))
            .foreground(Theme::textSecondary);
    return {};
}

std::vector<MenuItem> diskItems(MaintenanceSession& session) {
    std::vector<MenuItem> items;
    for (const SpotlightVolume& volume : session.spotlightVolumes())
        items.push_back({.title = SpotlightVolume::displayName(volume.path) + "…", .action = [&session, volume] {
                             // The action holds its own copy of the volume, as the session's list
                             // may be replaced before the user picks an item. The session is held
                             // by reference and must outlive the menu.
                             start(session, {MaintenanceTask::rebuildSpotlight, volume.path});
                         }});
    return items;
}

View control(MaintenanceSession& session, MaintenanceTask task) {
    if (task == MaintenanceTask::rebuildSpotlight)
        return Menu(localized("Choose Disk"), [&session] { return diskItems(session); })
            .disabled(session.spotlightVolumes().empty());
    // The ellipsis follows the same test as start, so it marks the tasks that ask first.
    return Button(localized(MaintenanceTexts::of(task).warning ? "Run…" : "Run"),
                  [&session, task] { start(session, {task, {}}); })
        .disabled(task == MaintenanceTask::deleteSnapshots && session.snapshotDates().empty());
}

} // namespace

View MaintenanceTaskRow::body(Context& context) const {
    auto texts = MaintenanceTexts::of(task);
    // Set only for a task that needs the helper; it both disables the control and explains why.
    // The control is also disabled while any task runs, because the session would ignore the
    // request.
    bool lacksHelper = needsHelper(task) && !session.helper.isHelperReady();
    bool showsSnapshots = task == MaintenanceTask::deleteSnapshots && !session.snapshotDates().empty();
    return HStack{
        {.alignment = VerticalAlignment::top, .spacing = 12},
        Symbol(symbolOf(task)).font(Font::title2).foreground(context[env::tint]).frame({.width = 32}),
        VStack{
            {.alignment = HorizontalAlignment::leading, .spacing = 4},
            Text(texts.title).font(Font::headline),
            Text(texts.symptom).foreground(Theme::textSecondary),
            when(showsSnapshots, [&] { return SnapshotList{session.snapshotDates()}; }),
            statusLine(session, task).font(Font::callout),
        }
            .fixedSize(false, true),
        Spacer(12),
        control(session, task)
            .fixedSize()
            .disabled(session.running().has_value() || lacksHelper)
            .help(lacksHelper ? localized("Needs Norvale's helper") : ""),
    }
        .modifier(ModuleCard{})
        .accessibility({.ownsControls = true});
}

} // namespace norvale
