#include "UninstallHistory.h"

#include "SummaryLines.h"

#include <Data/CaseNames.h>
#include <Files/Attributes.h>
#include <Files/Path.h>
#include <LoginItemsKit/OpenAtLogin.h>
#include <SafeDelete/ApplicationRoots.h>
#include <SafeDelete/PathRules.h>
#include <SafeDelete/SystemItemRoots.h>
#include <SectionKit/DeletionServices.h>
#include <SectionKit/HistoryFile.h>
#include <Services/Workspace.h>
#include <Text/Lists.h>
#include <Text/Localized.h>
#include <UninstallerKit/AppInventory.h>
#include <UninstallerKit/AppProfile.h>
#include <UninstallerKit/LeftoverNames.h>
#include <UninstallerKit/LibraryAnalysis.h>
#include <UninstallerKit/Log.h>
#include <UninstallerKit/LogTexts.h>
#include <UninstallerKit/UninstallRestorer.h>

#include <algorithm>
#include <fmt/format.h>
#include <unordered_set>

namespace norvale {
namespace {

/// Null while the user doesn't allow the helper.
std::shared_ptr<UninstallHelperOperations> enabledHelper(const UninstallEnvironment& environment) {
    const auto* helper = environment.helper;
    return helper && (helper->isHelperReady() || helper->isHelperNotStarted()) ? environment.helperOperations()
                                                                               : nullptr;
}

/// Paths and names. The App Store edition can't change the list.
void addBackOpenAtLogin(const std::vector<std::pair<std::string, std::string>>& apps, const AccessStore& access,
                        RestoreReport& report) {
    if (apps.empty()) return;
    for (const auto& [path, name] : apps) {
        const bool isListed = !access.needsFolderGrants() && OpenAtLogin::appEntries()->addEntry(path);
        (isListed ? report.openAtLoginAdded : report.openAtLoginToAdd).push_back(name);
    }
    Log::uninstaller.info("Open at Login put back: added=" + quotedList(report.openAtLoginAdded) +
                          " inSettings=" + quotedList(report.openAtLoginToAdd));
}

/// Apps that stayed behind at the uninstall, and that the user threw away himself. For workers.
std::vector<FinderPutBack> findAppsMovedInFinder(const UninstallRecord& record, const std::string& home) {
    std::vector<FinderPutBack> found;
    std::vector<std::string> texts;
    for (const UninstalledApp& app : record.finderApps(mac::fileExists)) {
        found.push_back({app.name, UninstallRestorer::findTrashedApp(app, home)});
        texts.push_back(app.name + " trashed=" + found.back().trashed.value_or("-"));
    }
    if (!found.empty()) Log::uninstaller.info("Put back: apps moved in Finder: " + mac::joinedTexts(texts, ", "));
    return found;
}

/// The files that the list of apps shows at installed ones. Apps in other places count here, too, such as Downloads. So
/// do those in the Trash, as if they were back: else a new file of "Browser Beta" would be taken for one of "Browser".
std::unordered_set<std::string> filesOfInstalledApps(const AppWhereabouts& whereabouts) {
    const std::string trash = mac::joined(whereabouts.home, ".Trash");
    auto roots = AppInventory::defaultRoots(whereabouts.home);
    roots.push_back({trash});
    for (const std::string& identifier : whereabouts.known.identifiers())
        if (const auto copies = whereabouts.apps(identifier); !copies.empty())
            roots.push_back({mac::parent(copies.front())});
    auto apps = AppInventory{roots}.scan([](const std::string&) { return std::nullopt; }).apps;
    for (InstalledApp& app : apps) // "Longhand 5" may go on with the folder "Longhand"
        std::ranges::copy(AppProfile::namesWithoutNumber(app), std::back_inserter(app.alternateNames));
    const auto isInstalled = [&](const std::string& app) { return !isStrictlyInside(app, trash); };
    std::unordered_set<std::string> files;
    for (const auto& [app, items] : LibraryAnalysis::of(apps, whereabouts).related)
        for (const RelatedItem& item : items)
            if (isInstalled(app) || std::ranges::any_of(item.sharedWithAppPaths, isInstalled))
                files.insert(item.path());
    return files;
}

/// An app that was installed again may have another name, which says nothing about its files. It is known by its
/// identifier: that of the file's name, or of an app that the file went with.
bool hasInstalledOwner(const RestoreEntry& file, const UninstallRecord& record, const AppWhereabouts& whereabouts) {
    const auto isInstalled = [&](const std::optional<std::string>& identifier) {
        return identifier && !whereabouts.apps(*identifier).empty();
    };
    return isInstalled(LeftoverNames::entryIdentifier(mac::lastComponent(file.original))) ||
           std::ranges::any_of(record.apps, [&](const UninstalledApp& app) {
               return std::ranges::count(file.owners, app.path) > 0 && isInstalled(app.bundleIdentifier);
           });
}

std::string listed(const std::vector<RestoreBlock>& blocks) {
    std::vector<std::string> texts;
    for (const RestoreBlock& block : blocks)
        texts.push_back(fmt::format("{}(\"{}\")", mac::caseName(block.kind), block.name));
    return mac::joinedTexts(texts, " | ");
}

std::string noticeOf(const UninstallRecord& record, const RestoreReport& report) {
    const std::string names = record.names();
    const std::string text = report.failed.empty()
                                 ? mac::localized("Put back %@: %lld items.", names, report.restored.size())
                                 : mac::localized("Put back %@: %lld items, %lld couldn't be put back.", names,
                                                  report.restored.size(), report.failed.size());
    // The record's row would say it, but that goes with the record.
    return report.failed.empty() && report.replaced > 0 ? text + " " + replacedText(report) : text;
}

} // namespace

UninstallHistory::UninstallHistory(const UninstallEnvironment& environment, const AppScan& scan) :
    environment_(environment),
    scan_(scan),
    store_(historyFile("uninstall-history.json")),
    records_(store_.load()),
    catchingUp_(mac::start(catchUp())) {}

UninstallHistory::~UninstallHistory() { catchingUp_.cancel(); }

const UninstallRecord* UninstallHistory::record(const std::optional<mac::Uuid>& id) const {
    const auto found = id ? std::ranges::find(records(), *id, &UninstallRecord::id) : records().end();
    return found == records().end() ? nullptr : &*found;
}

const RestoreReport* UninstallHistory::restoreReport(const std::optional<mac::Uuid>& id) const {
    const auto found = id ? reports_->find(*id) : reports_->end();
    return found == reports_->end() ? nullptr : &found->second;
}

/// What was done when the program was killed isn't in the history yet.
mac::Task<> UninstallHistory::catchUp() {
    if (mac::isCancelled()) co_return;
    auto killed = co_await mac::onWorker([file = store_.fileURL()] { return RemovalFile::left(file); });
    if (killed.empty() || mac::isCancelled()) co_return;
    co_await UninstallRecorder::finishKilled(std::move(killed), store_, environment_.serviceStopper());
    if (!mac::isCancelled()) records_ = store_.load();
}

// Forgetting

void UninstallHistory::prune() {
    // The file may not have been readable before, or not be so now.
    if (auto saved = store_.load(); !saved.empty()) records_ = std::move(saved);
    if (std::ranges::all_of(records(), &UninstallRecord::canBePutBack)) return;
    // What seems lost may be with a helper that died while it put it back. The next one returns it as it starts.
    const auto helper = enabledHelper(environment_);
    if (!helper) return dropLostRecords();
    mac::start([this, helper] -> mac::Task<> {
        if (co_await helper->start()) dropLostRecords();
    });
}

void UninstallHistory::dropLostRecords() {
    if (environment_.access.homeAccess() == HomeAccessState::missing || isRestoring()) return;
    std::vector<std::string> removed;
    for (const UninstallRecord& known : std::vector(records())) {
        if (known.canBePutBack()) continue;
        // What a put back returned before it was cut off; the rest can still return.
        const auto rest = known.removingEntries(known.returnedEntries());
        if (rest && rest->availability() == UninstallRecord::Availability::inTrash) {
            records_ = store_.update(*rest);
            continue;
        }
        records_ = store_.remove(known.id);
        removed.push_back(known.names());
    }
    if (!removed.empty())
        Log::uninstaller.info(fmt::format("Uninstall history: removed {} records no longer in the Trash: {}",
                                          removed.size(), mac::joinedTexts(removed, " | ")));
}

// Removing

std::shared_ptr<UninstallRecorder> UninstallHistory::begin(UninstallRecord planned) const {
    return std::make_shared<UninstallRecorder>(store_, std::move(planned));
}

std::optional<mac::Uuid> UninstallHistory::finish(const std::shared_ptr<UninstallRecorder>& recorder,
                                                  const std::optional<UninstallRecord>& record) {
    if (!record) return std::nullopt;
    auto records = recorder->finish(*record);
    if (!recorder->isWrittenDown()) unwritten_.insert(recorder->id());
    notice_ = std::nullopt; // what it says was put back may have gone again
    records_ = std::move(records);
    return recorder->id();
}

// Putting back

void UninstallHistory::putBack(const UninstallRecord& record) {
    if (isRestoring() || record.entries.empty()) return;
    restoringID_ = record.id;
    lastRestoredID_ = std::nullopt;
    notice_ = std::nullopt;
    Log::uninstaller.info(fmt::format("Put back requested: {} ({} items)", record.names(), record.entries.size()));
    mac::start(restore(record));
}

mac::Task<> UninstallHistory::restore(UninstallRecord record) {
    // See prune.
    if (const auto helper = enabledHelper(environment_); helper && !record.canBePutBack()) co_await helper->start();
    RestoreReport report = co_await restoreFiles(record);
    co_await restoreRest(record, report);
    if (report.blocked.empty()) {
        report.finderPutBack =
            co_await mac::onWorker([&] { return findAppsMovedInFinder(record, environment_.home()); });
        report.hadFinderItems = record.hadFinderItems.value_or(false);
        notice_ = noticeOf(record, report);
        shorten(record, report);
    } else {
        records_ = store_.update(record);
    }
    const bool hasChanged = !report.restored.empty();
    reports_.edit([&](auto& reports) { reports.insert_or_assign(record.id, std::move(report)); });
    lastRestoredID_ = record.id;
    restoringID_ = std::nullopt;
    if (hasChanged) onRestored();
}

mac::Task<RestoreReport> UninstallHistory::restoreFiles(const UninstallRecord& record) {
    const std::string& home = environment_.home();
    const auto journal = DeletionServices::makeDeleter(DeletionScope::Home{home});
    const UninstallRestorer restorer{.home = home,
                                     .applicationRoots = ApplicationRoots::standard(home),
                                     .systemItemRoots = SystemItemRoots::roots(),
                                     .helper = environment_.helperOperations(),
                                     .note = [&](std::string_view line) { journal.writeJournal(line); },
                                     .asked = mac::now()};
    const auto returned =
        record.isPutBackUnfinished.value_or(false) ? record.returnedEntries() : std::vector<RestoreEntry>();
    // Cut short from here on, the next put back goes on with the services, Open at Login and the Dock.
    if (record.hasMoreThanEntries()) {
        auto unfinished = record;
        unfinished.isPutBackUnfinished = true;
        records_ = store_.update(unfinished);
    }
    const auto waiting = record.removingEntries(returned);
    const auto entries = waiting ? waiting->entries : std::vector<RestoreEntry>();
    auto report = co_await restorer.putBack(entries, std::nullopt);
    if (!report.blocked.empty() && !record.isLeftovers.value_or(false)) {
        auto others = co_await mac::onWorker([&] { return restorer.blocks(entries, record.date); });
        // It takes long to learn whose the new files are, and doesn't matter if they aren't all that is in the way.
        if (!others.empty())
            report.blocked = std::move(others);
        else if (co_await mayReplaceNewer(record, entries))
            report = co_await restorer.putBack(entries, record.date);
    }
    if (report.blocked.empty())
        report.restored.insert(report.restored.begin(), returned.begin(), returned.end());
    else
        Log::uninstaller.info("Put back blocked: " + listed(report.blocked));
    co_return report;
}

mac::Task<bool> UninstallHistory::mayReplaceNewer(const UninstallRecord& record,
                                                  const std::vector<RestoreEntry>& entries) const {
    const auto whereabouts = co_await scan_.findWhereaboutsInTime();
    if (!whereabouts) co_return false;
    co_return co_await mac::onWorker([&] {
        const auto owned = filesOfInstalledApps(*whereabouts);
        return std::ranges::none_of(entries, [&](const RestoreEntry& entry) {
            return owned.contains(entry.original) ||
                   (mac::fileStatus(entry.original) && hasInstalledOwner(entry, record, *whereabouts));
        });
    });
}

mac::Task<> UninstallHistory::restoreRest(const UninstallRecord& record, RestoreReport& report) const {
    const auto stopper = environment_.serviceStopper();
    co_await stopper.start(record.servicesToRestart(report.restored));
    addBackOpenAtLogin(record.openAtLoginToRestore(report.restored), environment_.access, report);
    if (const auto dock = environment_.dock())
        report.dockAdded = co_await dock->putBack(record.dockTilesToRestore(report.restored));
}

void UninstallHistory::shorten(UninstallRecord record, const RestoreReport& report) {
    record.isPutBackUnfinished = std::nullopt;
    const auto rest = record.removingEntries(report.restored);
    records_ = rest ? store_.update(*rest) : store_.remove(record.id);
}

void UninstallHistory::openTrash() const {
    mac::Workspace::shared().openFile(mac::joined(environment_.home(), ".Trash"));
}

} // namespace norvale
