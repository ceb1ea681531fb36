/*
 * Lists maintenance tasks that can be tried without a warning, and runs them one at a time through
 * the helper. The view's state holds the running task and the latest report of each task. A
 * button's action sets the running task, waits for the helper and then stores the report, and the
 * body draws the spinner and step lines from that state.
 */
#include "MaintenanceDebugCard.h"

#include "DebugCard.h"

#include <Text/Localized.h>

#include <map>
#include <vector>

namespace norvale {
namespace {

using Running = std::optional<MaintenanceTask>;
using Reports = std::map<MaintenanceTask, MaintenanceReport>;

/// Those that need the helper and no confirmation.
std::vector<MaintenanceTask> listedTasks() {
    // A task with a warning text is left out, since this card has no way to ask for confirmation.
    std::vector<MaintenanceTask> tasks;
    for (MaintenanceTask task : allCases<MaintenanceTask>)
        if (needsHelper(task) && !MaintenanceTexts::of(task).warning) tasks.push_back(task);
    return tasks;
}

// Starts a task and returns at once; the report arrives later through the bindings. The helper is
// captured by reference and must outlive the run.
void run(MaintenanceTask task, HelperController& helper, Binding<Running> running, Binding<Reports> reports) {
    // Guards the rule of one task at a time even if an action arrives before the buttons are drawn
    // as disabled.
    if (running.get()) return;
    running.set(task);
    // Drops the task's previous report, so that old steps don't show beside the spinner. Reports
    // of other tasks stay.
    auto others = reports.get();
    others.erase(task);
    reports.set(others);
    start([=, &helper]() -> Task<void> {
        auto report = co_await helper.runMaintenance({.task = task});
        // Reads the map again after the wait, so that the report is added to the present state and
        // not to the copy taken before.
        auto all = reports.get();
        all.insert_or_assign(task, std::move(report));
        reports.set(std::move(all));
        // Cleared last: the buttons are freed only once the report is stored.
        running.set({});
    });
}

// The error decides symbol, color and text alike. A step named "Flush" without an error reads
// "Flush: done" in green.
View stepLine(const MaintenanceStep& step) {
    return HStack{
        {.spacing = 8},
        Symbol(step.error ? "xmark.circle.fill" : "checkmark.circle.fill"),
        Text(localized("%@: %@", step.name, step.error.value_or(localized("done")))).textSelectable(),
    }
        .font(Font::callout)
        .foreground(step.error ? Color::red : Color::green);
}

} // namespace

View MaintenanceDebugCard::body(Context& context) const {
    Binding<Running> running = context.state("running", Running());
    Binding<Reports> reports = context.state("reports", Reports());
    HelperController* controller = &helper;
    // A copy of the map, which keeps the iterators in block valid whatever happens to the state
    // meanwhile.
    const Reports shown = reports.get();
    bool isEnabled = helper.status() == HelperController::Status::enabled;

    auto block = [&](MaintenanceTask task) {
        auto texts = MaintenanceTexts::of(task);
        auto report = shown.find(task);
        std::vector<View> lines{
            HStack{
                {.spacing = 8},
                Text(texts.title),
                Spacer(),
                when(running.get() == task, [] { return Spinner(); }),
                Button(localized("Run"), [=] { run(task, *controller, running, reports); })
                    .disabled(running.get().has_value() || !isEnabled),
            },
            Text(texts.symptom).font(Font::callout).foreground(Color::secondary),
        };
        // A task that hasn't been run, or whose new run is still going, has no entry and so gets
        // no step lines.
        if (report != shown.end())
            for (const auto& step : report->second.steps)
                lines.push_back(stepLine(step));
        return Group({Divider(), VStack({.alignment = HorizontalAlignment::leading, .spacing = 4}, std::move(lines))});
    };
    return VStack{
        {.alignment = HorizontalAlignment::leading, .spacing = 12},
        Text(localized("Maintenance")).font(Font::headline),
        when(!isEnabled,
             [] { return Text(localized("Install the privileged helper first.")).foreground(Color::secondary); }),
        ForEach(
            listedTasks(), [](MaintenanceTask task) { return static_cast<int>(task); }, block),
    }
        .modifier(DebugCard{});
}

} // namespace norvale
