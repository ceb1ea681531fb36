/*
 * Keeps the uninstall history usable and returns uninstalled items to their places. catchUp brings
 * in what a killed program left, and pruneHistory drops or shrinks records that can't be put back
 * as they stand. putBack checks the request and starts runPutBack, which moves the files first and
 * then restores services, Open at Login and the Dock for what really returned. Progress is written
 * to historyStore_, and history_ is replaced with the store's answer after each change. One put
 * back runs at a time, and restoringRecordID_ names its record until the task ends.
 */
#include "UninstallerSession.h"

#include <Files/Attributes.h>
#include <Files/Path.h>
#include <LoginItemsKit/OpenAtLogin.h>
#include <SafeDelete/ApplicationRoots.h>
#include <SafeDelete/SystemItemRoots.h>
#include <SectionKit/DeletionServices.h>
#include <Services/Workspace.h>
#include <Text/Lists.h>
#include <Text/Localized.h>
#include <UninstallerKit/DockPreferences.h>
#include <UninstallerKit/Log.h>
#include <UninstallerKit/LogTexts.h>
#include <UninstallerKit/UninstallDock.h>
#include <UninstallerKit/UninstallRestorer.h>

#include <algorithm>
#include <fmt/format.h>
#include <unistd.h>

namespace norvale {
namespace {

std::string namesOf(const UninstallRecord& record) {
    std::vector<std::string> names;
    std::ranges::transform(record.apps, std::back_inserter(names), &UninstalledApp::name);
    return mac::joinedTexts(names, ", ");
}

/// Apps that stayed behind at the uninstall, and that the user threw away himself. For workers.
std::vector<FinderPutBack> findAppsMovedInFinder(const UninstallRecord& record, const std::string& home) {
    // The record picks the apps with the help of the file check passed to it. An app not found in
    // the Trash still gets an entry, with an empty trashed path, and is logged as "-".
    std::vector<FinderPutBack> found;
    std::vector<std::string> texts;
    for (const UninstalledApp& app : record.finderApps(mac::fileExists)) {
        found.push_back({app.name, UninstallRestorer::findTrashedApp(app, home)});
        texts.push_back(app.name + " trashed=" + found.back().trashed.value_or("-"));
    }
    if (!found.empty()) Log::uninstaller.info("Put back: apps moved in Finder: " + mac::joinedTexts(texts, ", "));
    return found;
}

std::string noticeOf(const UninstallRecord& record, const RestoreReport& report) {
    const std::string names = namesOf(record);
    // The second number appears only when something failed. With 5 restored and 2 failed the
    // notice says 5 items and 2 that couldn't be put back.
    if (report.failed.empty()) return mac::localized("Put back %@: %lld items.", names, report.restored.size());
    return mac::localized("Put back %@: %lld items, %lld couldn't be put back.", names, report.restored.size(),
                          report.failed.size());
}

} // namespace

// An empty id matches nothing and gives null. The pointer leads into the current history, so don't
// keep it across an assignment to history_.
const UninstallRecord* UninstallerSession::record(const std::optional<mac::Uuid>& id) const {
    const auto found =
        std::ranges::find_if(history(), [&](const UninstallRecord& known) { return id && known.id == *id; });
    return found == history().end() ? nullptr : &*found;
}

// Holds the last report for each record, as runPutBack overwrites an earlier one with the same id.
// Null means there is no result for it.
const RestoreReport* UninstallerSession::restoreReport(const std::optional<mac::Uuid>& record) const {
    if (!record) return nullptr;
    const auto found = restoreResults_->find(*record);
    return found == restoreResults_->end() ? nullptr : &found->second;
}

/// Nothing while the user doesn't allow the helper.
std::shared_ptr<UninstallHelperOperations> UninstallerSession::enabledHelper() const {
    // Null also when there is no helper at all. A helper that hasn't started yet counts as
    // enabled, so callers must await start() before they rely on it.
    return helper && (helper->isHelperReady() || helper->isHelperNotStarted()) ? helper->makeOperations() : nullptr;
}

/// What was done when the program was killed isn't in the history yet.
mac::Task<> UninstallerSession::catchUp() {
    if (mac::isCancelled()) co_return;
    // The file URL is copied into the lambda, so the worker doesn't touch the session.
    auto killed = co_await mac::onWorker([file = historyStore_.fileURL()] { return RemovalFile::left(file); });
    if (killed.empty() || mac::isCancelled()) co_return;
    // This writes to the store behind history_, which is why the history is loaded again below. A
    // cancel that comes during this step only skips the reload.
    co_await UninstallRecorder::finishKilled(std::move(killed), historyStore_, serviceStopper());
    if (!mac::isCancelled()) history_ = historyStore_.load();
}

void UninstallerSession::pruneHistory() {
    // An empty history also ends here, so the helper isn't started without a reason.
    if (std::ranges::all_of(history(), &UninstallRecord::canBePutBack)) return;
    // What seems lost may be with a helper that died while it put it back. The next one returns it as it starts.
    const auto operations = enabledHelper();
    if (!operations) return dropLostRecords();
    // If the helper doesn't start, the records stay, since it can't be told whether their items
    // are still to be returned.
    mac::start([this, operations] -> mac::Task<> {
        if (co_await operations->start()) dropLostRecords();
    });
}

void UninstallerSession::dropLostRecords() {
    // Checked here and not in pruneHistory, because the helper's start may take a while and a put
    // back may have begun meanwhile. runPutBack writes to the same records.
    if (access.homeAccess() == HomeAccessState::missing || isRestoring()) return;
    std::vector<std::string> removed;
    // Loops over a copy, as history_ is replaced inside the loop.
    for (const UninstallRecord& known : std::vector(history())) {
        if (known.canBePutBack()) continue;
        // What a put back returned before it was cut off; the rest can still return.
        const auto rest = known.removingEntries(known.returnedEntries());
        if (rest && rest->availability() == UninstallRecord::Availability::inTrash) {
            history_ = historyStore_.update(*rest);
            continue;
        }
        history_ = historyStore_.remove(known.id);
        removed.push_back(namesOf(known));
    }
    if (!removed.empty())
        Log::uninstaller.info(fmt::format("Uninstall history: removed {} records no longer in the Trash: {}",
                                          removed.size(), mac::joinedTexts(removed, " | ")));
}

void UninstallerSession::putBack(const UninstallRecord& record) {
    if (isRestoring() || record.entries.empty()) return;
    // Set before the task starts, and cleared by runPutBack when it is done. The results of an
    // earlier put back are emptied with it, so they aren't taken for this one's.
    restoringRecordID_ = record.id;
    historyNotice_ = std::nullopt;
    openAtLoginToAdd_ = std::vector<std::string>();
    finderPutBack_ = std::vector<FinderPutBack>();
    Log::uninstaller.info(fmt::format("Put back requested: {} ({} items)", namesOf(record), record.entries.size()));
    mac::start(runPutBack(record));
}

// Takes the record by value: the task outlives the caller's reference, and history_ is replaced
// while it runs.
mac::Task<> UninstallerSession::runPutBack(UninstallRecord record) {
    // See pruneHistory.
    if (const auto operations = enabledHelper(); operations && !record.canBePutBack()) co_await operations->start();
    const std::string& home = access.homeDirectory;
    // Serves only as the journal here. The restorer's note refers to it, so it has to live until
    // the restorer is done.
    const auto journal = DeletionServices::makeDeleter(DeletionScope::Home{home});
    const UninstallRestorer restorer{.home = home,
                                     .applicationRoots = ApplicationRoots::standard(home),
                                     .systemItemRoots = SystemItemRoots::roots(),
                                     .helper = helper ? helper->makeOperations() : nullptr,
                                     .note = [&](std::string_view line) { journal.writeJournal(line); }};
    // Cut short from here on, the next put back goes on with the services, Open at Login and the Dock.
    const auto returned =
        record.isPutBackUnfinished.value_or(false) ? record.returnedEntries() : std::vector<RestoreEntry>();
    // The mark is saved before any file moves, so that a later run can tell returned entries from
    // waiting ones. It is set on a copy, because a blocked put back writes the record as it was at
    // the start.
    if (record.hasMoreThanEntries()) {
        auto unfinished = record;
        unfinished.isPutBackUnfinished = true;
        history_ = historyStore_.update(unfinished);
    }
    // Empty when all entries came back in the run that was cut short. The restorer then gets an
    // empty list, and only the steps after it remain.
    const auto waiting = record.removingEntries(returned);
    RestoreReport report =
        co_await restorer.putBack(waiting ? waiting->entries : std::vector<RestoreEntry>(), record.date);
    const bool isBlocked = !report.blocked.empty();
    // Earlier entries count as restored too, so the services and the Dock are handled for them as
    // well. With 3 returned before and 4 now, the report and the notice say 7.
    if (!isBlocked) report.restored.insert(report.restored.begin(), returned.begin(), returned.end());

    const auto stopper = serviceStopper();
    // Only what belongs to restored entries is started again, so this has to follow the merge
    // above.
    co_await stopper.start(record.servicesToRestart(report.restored));
    addBackOpenAtLogin(record.openAtLoginToRestore(report.restored), report);
    openAtLoginToAdd_ = report.openAtLoginToAdd;
    if (!access.needsFolderGrants()) {
        const UninstallDock dock{std::make_shared<DockPreferences>(getuid(), Launchctl(Log::uninstaller))};
        report.dockAdded = co_await dock.putBack(record.dockTilesToRestore(report.restored));
    }
    if (isBlocked) {
        // Writes back the record as this run received it, which takes away an unfinished mark set
        // above. No entry is removed, so it can be tried again.
        history_ = historyStore_.update(record);
    } else {
        report.finderPutBack = co_await mac::onWorker([&] { return findAppsMovedInFinder(record, home); });
        finderPutBack_ = report.finderPutBack;
        // Cleared before the rest is worked out, so that a record with entries left is stored
        // without the mark.
        record.isPutBackUnfinished = std::nullopt;
        // With 7 entries and 5 restored, a record of 2 stays in the history. With all 7 restored
        // nothing is left, and the record is removed.
        const auto rest = record.removingEntries(report.restored);
        history_ = rest ? historyStore_.update(*rest) : historyStore_.remove(record.id);
        historyNotice_ = noticeOf(record, report);
    }
    // Read now, as the report is moved away in the next step.
    const bool hasChanged = !report.restored.empty();
    restoreResults_.edit([&](auto& results) { results.insert_or_assign(record.id, std::move(report)); });
    // Has to come before the scan, whose dropLostRecords does nothing while a put back is running.
    restoringRecordID_ = std::nullopt;
    // An open result looks again when it is closed.
    if (hasChanged && uninstallStage() == UninstallStage::none && leftoverStage() == LeftoverStage::none) scan();
}

void UninstallerSession::addBackOpenAtLogin(const std::vector<std::pair<std::string, std::string>>& apps,
                                            RestoreReport& report) const {
    if (apps.empty()) return;
    for (const auto& [path, name] : apps) {
        // Without the right to change the list, addEntry isn't even called. The app then goes to
        // the list of those still to be added, just like one whose entry couldn't be added.
        const bool isListed = !access.needsFolderGrants() && OpenAtLogin::appEntries()->addEntry(path);
        (isListed ? report.openAtLoginAdded : report.openAtLoginToAdd).push_back(name);
    }
    Log::uninstaller.info("Open at Login put back: added=" + quotedList(report.openAtLoginAdded) +
                          " inSettings=" + quotedList(report.openAtLoginToAdd));
}

void UninstallerSession::openTrash() const {
    mac::Workspace::shared().openFile(mac::joined(access.homeDirectory, ".Trash"));
}

} // namespace norvale
