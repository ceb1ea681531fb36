/*
 * Uninstalls apps by name and puts the latest uninstall back, answering with JSON that tells what
 * went wrong. Uninstalling plans first, then stops services, deletes, restarts services and
 * removes Dock tiles; the recorder gets the planned record before the first of these changes and
 * the final one after the last. Putting back takes the first record of the history and restores
 * files, then services, login entries and Dock tiles. The two meet only in the history file, so
 * each can run in a process of its own.
 */
#include "UninstallSteps.h"

#include <Data/Json.h>
#include <LaunchdKit/Launchctl.h>
#include <SafeDelete/SystemItemRoots.h>
#include <SectionKit/DeletionServices.h>
#include <Services/Bundle.h>
#include <Services/Users.h>
#include <UninstallerKit/AppInventory.h>
#include <UninstallerKit/AppUninstaller.h>
#include <UninstallerKit/AppUsage.h>
#include <UninstallerKit/DockPreferences.h>
#include <UninstallerKit/LaunchdServiceFinder.h>
#include <UninstallerKit/RelatedFileFinder.h>
#include <UninstallerKit/UninstallDock.h>
#include <UninstallerKit/UninstallHistoryStore.h>
#include <UninstallerKit/UninstallPlanner.h>
#include <UninstallerKit/UninstallRecorder.h>
#include <UninstallerKit/UninstallRestorer.h>
#include <UninstallerKit/UninstallRules.h>
#include <UninstallerKit/UninstallServiceStopper.h>

#include <algorithm>
#include <unistd.h>

namespace norvale {
namespace {

const Launchctl launchctl(Log::uninstaller);

UninstallHistoryStore history() { return UninstallHistoryStore("/private/tmp/uninstall-history.json"); }
UninstallDock dock() { return {std::make_shared<DockPreferences>(getuid(), launchctl)}; }
UninstallServiceStopper stopper(HelperController& helper) {
    return {std::make_shared<Launchctl>(launchctl), helper.makeOperations(), getuid()};
}

// Profiles are made of all scanned apps, so the finder sees the others too, but only named apps
// become selections. With A, B and C installed and A and C named, there are three profiles, two
// marked paths and two selections. A name that no app has adds nothing.
std::vector<UninstallPlanner::Selection> selectionsOf(const std::vector<std::string>& names,
                                                      const UninstallContext& context) {
    std::vector<AppProfile> profiles;
    UninstallRules::AppPaths marked;
    auto isNamed = [&](const InstalledApp& app) { return std::ranges::count(names, app.name) > 0; };
    for (const InstalledApp& app :
         AppInventory{AppInventory::defaultRoots(context.home)}.scan(AppUsage::lastUsedDate).apps) {
        profiles.push_back(AppProfile::of(app));
        // `marked` has to be complete before the filter below runs, as each item is judged against
        // all the apps that are to go.
        if (isNamed(app)) marked.insert(app.path());
    }
    auto snapshot = LibrarySnapshot::read(RelatedLocations::all(context.home));
    auto files = RelatedFileFinder::find(profiles, snapshot, [](const std::string&) { return PathList(); });
    std::vector<UninstallPlanner::Selection> selections;
    for (const AppProfile& profile : profiles) {
        if (!isNamed(profile.app)) continue;
        // An app without an entry in `files` gets an empty list here and is still selected.
        auto items = files[profile.app.path()];
        std::erase_if(items,
                      [&](const RelatedItem& item) { return !UninstallRules::isItemRemovable(item, marked, context); });
        selections.push_back({.app = profile.app, .identifiers = profile.identifiers, .items = std::move(items)});
    }
    return selections;
}

// An empty array means that every deletion was handled and every service result was `done()`.
mac::Json problemsOf(const UninstallReport& report) {
    mac::Json problems = mac::Json::array();
    for (const DeletionOutcome& outcome : report.allOutcomes())
        if (!outcome.result.isHandled()) problems.push_back(outcome.request.url + ": " + outcome.result.journalWord());
    for (const ServiceStopOutcome& service : report.services)
        if (service.result != LaunchdActionResult::done())
            problems.push_back(service.service.label + ": " + service.result.summary());
    return problems;
}

} // namespace

// `names` is taken by value so that the coroutine owns it across its suspensions. `helper` is only
// referred to and must outlive the task.
mac::Task<mac::Json> UninstallSteps::uninstall(HelperController& helper, std::vector<std::string> names) {
    const UninstallContext context{.home = mac::homeFolder(),
                                   .ownBundle = mac::Bundle::main().path(),
                                   .helper = helper.isHelperReady() ? HelperOption::ready : HelperOption::notReady};
    auto plan = UninstallPlanner::plan(selectionsOf(names, context), context);

    std::vector<std::string> apps;
    for (const UninstallJob& job : plan.jobs)
        apps.push_back(job.app.path());
    // Read while the apps are still there. The planned record gets a copy, since `tiles` itself is
    // needed again for the removal.
    auto tiles = dock().editor->tiles(apps);
    auto planned = plan.historyRecord();
    planned.dockTiles = tiles;
    const auto recorder = std::make_shared<UninstallRecorder>(history(), std::move(planned));

    auto services = stopper(helper);
    // `stopped` is kept until the deletion is over, when the same stopper restarts from it.
    auto stopped = co_await recorder->stop(LaunchdServiceFinder::services(plan, context.home), services);
    const AppUninstaller uninstaller{
        .applicationsDeleter =
            DeletionServices::makeDeleter(DeletionScope::Applications{ApplicationRoots::standard(context.home)}),
        .homeDeleter = DeletionServices::makeDeleter(DeletionScope::Home{context.home}),
        .helper = helper.makeOperations(),
        .openAtLogin = OpenAtLogin::appEntries(),
        .recorder = recorder,
    };
    // Moves the plan away, so the app paths, the planned record and the services had to be taken
    // from it before.
    auto report = co_await uninstaller.run(std::move(plan), false, DeletionServices::runningApps());
    // `problemsOf` reads these results, so they have to be set before the report is turned into
    // the answer.
    report.services = co_await services.restartStopped(std::move(stopped));

    auto docked = dock();
    tiles = co_await docked.remove(std::move(tiles));
    auto record = report.historyRecord(mac::now());
    // Without a record the answer is a single string instead of the array of problems, and
    // `finish` isn't called.
    if (!record) co_return "nothing was removed";
    if (!tiles.empty()) record->dockTiles = std::move(tiles);
    recorder->finish(std::move(*record));
    co_return problemsOf(report);
}

mac::Task<mac::Json> UninstallSteps::putBack(HelperController& helper) {
    // Comes before `load`, so that the record is picked after what an earlier run left behind has
    // been dealt with.
    co_await UninstallRecorder::finishKilled(RemovalFile::left(history().fileURL()), history(), stopper(helper));
    auto records = history().load();
    if (records.empty()) co_return "nothing was removed";
    auto record = records.at(0);
    auto home = mac::homeFolder();
    auto journal = DeletionServices::makeDeleter(DeletionScope::Home{home});
    // `note` refers to `journal`, which therefore has to live as long as the restorer runs.
    const UninstallRestorer restorer{.home = home,
                                     .applicationRoots = ApplicationRoots::standard(home),
                                     .systemItemRoots = SystemItemRoots::roots(),
                                     .helper = helper.makeOperations(),
                                     .note = [&](std::string_view line) { journal.writeJournal(line); }};
    // `report.restored` steers all that follows: services, login entries and Dock tiles are chosen
    // by what really came back.
    auto report = co_await restorer.putBack(record.entries, record.date);
    mac::Json problems = mac::Json::array();
    for (const RestoreBlock& block : report.blocked)
        problems.push_back(block.message());
    for (const RestoreFailure& failure : report.failed)
        problems.push_back(failure.entry.original + ": " + failure.message);

    // launchd loads a service from its file, so services start only after the files are back.
    auto services = stopper(helper);
    for (const auto& result : co_await services.start(record.servicesToRestart(report.restored)))
        if (result != LaunchdActionResult::done()) problems.push_back(result.summary());
    for (const auto& [path, name] : record.openAtLoginToRestore(report.restored))
        if (!OpenAtLogin::appEntries()->addEntry(path)) problems.push_back(name + " doesn't open at login");
    auto docked = dock();
    co_await docked.putBack(record.dockTilesToRestore(report.restored));
    // If something of the record remains once the restored entries are taken out, not everything
    // was put back.
    if (record.removingEntries(report.restored)) problems.push_back("something is still in the Trash");
    co_return problems;
}

} // namespace norvale
