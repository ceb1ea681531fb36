/*
 * Carries out a list of deletion requests one at a time and answers each. The mount points are
 * read once; then each request passes the path checks, the test for open apps and the one for its
 * mode, before its item is opened and compared with what the caller meant. Only then is it
 * removed, either as an entry or by emptying it as a folder. Each outcome goes to the report, the
 * journal and the listener, in that order. After a cancellation the remaining requests are
 * answered without being looked at.
 */
#include "SafeDeleter.h"

#include "CheckedItem.h"
#include "ContentsRemoval.h"
#include "EntryRemoval.h"
#include "Log.h"
#include "RunningAppMatcher.h"

#include <Files/Mounts.h>
#include <Files/Trash.h>
#include <Services/Users.h>

#include <algorithm>
#include <chrono>
#include <fmt/format.h>

namespace norvale {
namespace {

// Keeps an unknown number apart from a real 0 in the log.
std::string numberOr(const std::optional<std::int64_t>& number, const std::string& otherwise) {
    return number ? std::to_string(*number) : otherwise;
}

std::string doneLine(const DeletionReport& report) {
    return fmt::format("Delete done: dryRun={} handled={} bytes={} skipped={} failed={} cancelled={} freeBefore={} "
                       "freeAfter={}{}",
                       report.dryRun, report.handledCount(), report.handledBytes(), report.skippedCount(),
                       report.failedCount(), report.wasCancelled, numberOr(report.freeBytesBefore, "?"),
                       numberOr(report.freeBytesAfter, "?"), DeletionReport::skipSummary(report.outcomes));
}

/// An item stays while an app is open that it belongs to.
std::optional<SkipReason> openApp(const SafeDeleter& deleter, const DeletionRequest& request,
                                  const std::vector<RunningAppInfo>& runningApps) {
    if (!deleter.scope.checksRunningApps()) return std::nullopt;
    auto app = RunningAppMatcher::runningApp(request, runningApps);
    if (!app) return std::nullopt;
    return SkipReason::running(app->displayName());
}

/// Whether the folder that holds the item is the user's own Trash. Other scopes don't ask.
bool hasRightOwner(const SafeDeleter& deleter, const mac::OpenedFolder& folder) {
    const auto* trash = deleter.scope.get<DeletionScope::UserTrash>();
    auto status = folder.status();
    // The owner comes from the folder held open, the very one the item is taken from. If it can't
    // be read, a Trash scope refuses.
    return !trash || (status && status->owner == trash->uid);
}

RemovedEntry removeContents(const SafeDeleter& deleter, const DeletionRequest& request, const CheckedItem& item,
                            const mac::OpenedFolder& folder, const std::vector<std::string>& mounts) {
    auto opened = folder.openFolder(item.name);
    if (!opened) return {notOpened(opened.error())};
    auto status = opened->status();
    // The folder was opened anew by its name, so it must prove to be the checked one before
    // anything in it is touched.
    if (!status || status->identity != item.status.identity()) return {changedMeanwhile()};
    return {ContentsRemoval(deleter, request, mounts, *opened, item.path()).run()};
}

RemovedEntry removeItem(const SafeDeleter& deleter, const DeletionRequest& request, const CheckedItem& item,
                        const HeldItem& held, const std::vector<std::string>& mounts) {
    if (!hasRightOwner(deleter, held.folder)) return {SkipReason::protectedPath};
    // A folder is emptied here even if the request asked for the folder itself; anything else
    // still goes as an entry.
    bool keepsFolder = deleter.keepsFolders && held.status.isFolder();
    if (request.contentsOnly || keepsFolder) return removeContents(deleter, request, item, held.folder, mounts);

    // The held file goes along, so that it can be told from another that has taken its name.
    auto removed = removeEntry(deleter, {held.folder, item.name, item.path(), &held.file}, request.mode);
    // Empty after a removal for good, and when the Trash gave no new path. The line comes before
    // the item's own outcome line.
    if (removed.trashedTo)
        deleter.writeJournal(
            fmt::format("TRASHED-TO {} FROM {}", standardizedPath(*removed.trashedTo), standardizedPath(request.url)));
    return removed;
}

RemovedEntry handle(const SafeDeleter& deleter, const DeletionRequest& request, const DeletionRun& run,
                    const SafeDeleter::MountPoints& mounts, std::size_t place) {
    auto item = CheckedItem::check(deleter, request, mounts);
    if (!item) return {item.error()};
    if (auto reason = openApp(deleter, request, run.runningApps)) return {*reason};
    if (request.mode == DeletionMode::remove && !deleter.scope.allowsRemoveMode()) return {SkipReason::protectedPath};

    auto held = item->open();
    if (!held) return {held.error()};
    // Asked with the status of the held item, so the answer is about the file that is removed next
    // and not about whatever has its name.
    if (!run.isStillMeant(place, held->status)) return {SkipReason::changedSinceScan};
    // A dry run has opened the item by now, so it also reports items that have changed or can't be
    // opened.
    if (run.dryRun) return {DeletionResult::wouldDelete};
    // The check refuses every request when there is no mount list, so `mounts` has a value here.
    return removeItem(deleter, request, *item, *held, *mounts);
}

} // namespace

// `keepsFolders` asks the member `scope`, because the parameter has been moved from; `scope` must
// stay declared before it.
SafeDeleter::SafeDeleter(DeletionScope itsScope, PathList itsExtraTrees, std::optional<std::string> itsJournal,
                         TrashFunction itsTrash) :
    scope(std::move(itsScope)),
    extraTrees(std::move(itsExtraTrees)),
    journalURL(std::move(itsJournal)),
    trash(std::move(itsTrash)),
    keepsFolders(scope.get<DeletionScope::System>()) {}

DeletionReport SafeDeleter::deleteItems(const std::vector<DeletionRequest>& requests, const DeletionRun& run) const {
    auto start = std::chrono::steady_clock::now();
    DeletionReport report{.dryRun = run.dryRun, .freeBytesBefore = freeBytes(scope.spaceProbe())};
    auto mounts = mountPoints();
    // The run goes on even so: each request still gets an answer, and the check lets none through.
    if (!mounts) Log::deletion.error("Mounted volumes could not be read; nothing will be deleted");
    if (run.logs) Log::deletion.info(fmt::format("Delete start: items={} dryRun={}", requests.size(), run.dryRun));

    for (const auto& request : requests) {
        // The report remembers a cancellation, so the rest stays cancelled even if `isCancelled`
        // should answer differently later.
        bool isStopped = isCancelled() || report.wasCancelled;
        // Each request adds exactly one outcome, so the number of outcomes is the request's place
        // in the list: 0 for the first.
        auto [result, trashedTo] = isStopped ? RemovedEntry{SkipReason::cancelled}
                                             : handle(*this, request, run, mounts, report.outcomes.size());
        report.wasCancelled = result == SkipReason::cancelled;
        // The cancellation came while the item was being handled, so part of it may be gone. The
        // outcome line alone would look like that of an item never begun.
        if (report.wasCancelled && !isStopped)
            writeJournal(fmt::format("CANCELLED-PARTWAY {}: stopped inside this item, part of it may have been removed",
                                     standardizedPath(request.url)));
        report.outcomes.push_back({request, result, trashedTo});
        writeOutcome(report.outcomes.back(), run.dryRun);
        onOutcome(report.outcomes.back());
        // Skipped and cancelled items count as well, so the last call always has `done` equal to
        // `total`.
        if (run.progress) run.progress(report.outcomes.size(), requests.size());
    }

    report.freeBytesAfter = freeBytes(scope.spaceProbe());
    report.duration = std::chrono::steady_clock::now() - start;
    if (run.logs) Log::deletion.info(doneLine(report));
    return report;
}

std::optional<SkipReason> SafeDeleter::skipReason(const DeletionRequest& request,
                                                  const std::vector<RunningAppInfo>& runningApps) const {
    // Same order as in handle: if both tests would fail, the reason from the path checks is the
    // one given.
    if (auto reason = validate(request, mountPoints())) return reason;
    return openApp(*this, request, runningApps);
}

std::optional<SkipReason> SafeDeleter::validate(const DeletionRequest& request, const MountPoints& mounts) const {
    auto item = CheckedItem::check(*this, request, mounts);
    if (item) return std::nullopt;
    return item.error();
}

std::optional<std::int64_t> SafeDeleter::freeBytes(const std::string& path) {
    auto capacity = mac::volumeCapacity(path);
    if (!capacity) return std::nullopt;
    return capacity->available;
}

void SafeDeleter::writeOutcome(const DeletionOutcome& outcome, bool dryRun) const {
    if (journalURL) DeletionJournal{*journalURL}.writeOutcome(outcome, dryRun);
}

void SafeDeleter::writeJournal(std::string_view line) const {
    if (journalURL) DeletionJournal{*journalURL}.writeLine(line);
}

std::expected<std::optional<std::string>, int> SafeDeleter::defaultTrash(const mac::OpenedItem& item) {
    return mac::moveToTrash(item, mac::homeFolder());
}

SafeDeleter::MountPoints SafeDeleter::mountedVolumePaths() { return mac::mountPoints(); }

// Whether a volume is mounted at the path or anywhere below it. The path must have no "/" at its
// end, except for the root: with "/a/b/", the mount "/a/b/c" would not be found.
bool SafeDeleter::containsMountPoint(const std::string& path, const std::vector<std::string>& mounts) {
    return std::ranges::any_of(mounts, [&](const std::string& mount) {
        // Everything lies on the root volume, so it says nothing about the path.
        if (mount == "/") return false;
        // The match must end where a name ends: for "/a/b", the mounts "/a/b" and "/a/b/c" count,
        // "/a/bc" doesn't. The root needs its own test, as its slash is already part of the match.
        return path == "/" || (mount.starts_with(path) && (mount.size() == path.size() || mount[path.size()] == '/'));
    });
}

} // namespace norvale
