/*
 * Searches the selected place and carries the result to the list, the checks, the Trash and an
 * export. startScan begins a coroutine that searches on a worker; afterwards show replaces the
 * findings together with two selections, one for checked and one for removed files. Both are
 * indexed by a file's number, so they must be as long as the findings they belong to. Removing or
 * restoring files flips these flags and leaves the findings as they are; the visible rows are
 * worked out from both.
 */
#include "SampleSession.h"

#include "SampleSearch.h"

#include <CommonUI/FileActions.h>
#include <Files/Path.h>
#include <SafeDelete/UserFileRules.h>
#include <SectionKit/TableExporter.h>
#include <TableExport/TableText.h>
#include <Text/Compare.h>
#include <Text/Localized.h>
#include <Views/SortRows.h>

namespace norvale {

using mac::localized;

namespace {

constexpr LogChannel sampleLog{"sample"};

void nameFolders(SampleFindings& findings) {
    for (SampleFile& file : findings.files)
        file.folder = FileActions::folderBreadcrumb(file.path, findings.root);
}

} // namespace

SampleSession::SampleSession(AccessStore& store) :
    access(store),
    places(access, localized("Choose a folder or disk to search."), sampleLog),
    trash("sample-history.json", sampleLog, TrashNoun::file,
          [this](auto& record) { return DeletionServices::userFileRestorer(access, record, sampleLog); }) {
    places.onChange = [this](auto) {
        // Before the first search, and after a stopped one, a new place waits for startScan; in
        // the other phases the results would belong to the old place.
        if (phase() != Phase::idle) startScan();
    };
    trash.onRestored = [this](const std::vector<TrashedItem>& items) {
        std::vector<std::string> paths;
        std::ranges::transform(items, std::back_inserter(paths), &TrashedItem::original);
        setRemoved(paths, false);
    };
}

// The search

void SampleSession::startScan() {
    scanTask_.cancel();
    const ScanLocation* place = places.selected();
    if (!place) return;
    if (places.needsHomeAccess())
        return showFailure(localized("Norvale needs access to your Home folder to search it."));
    phase_ = Phase::scanning;
    filesSeen_ = 0;
    unmarkAll();
    selection = std::set<std::string>();
    // The coroutine takes its own copy of the place: the pointer leads into a list that is rebuilt
    // when disks come and go.
    scanTask_ = mac::start(scan(*place));
}

/// Whoever cancels a search says what is shown then, and may have begun another one: a cancelled search changes
/// nothing.
mac::Task<> SampleSession::scan(ScanLocation place) {
    const ProgressRelay<std::int64_t> progress([this](std::int64_t files) { filesSeen_.setSoon(files); });
    // Home folder and skipped paths are read here, before the worker starts, and travel by value.
    auto found = co_await mac::onWorker([&, home = access.homeDirectory, skips = access.protectedPathsToSkip()] {
        auto findings = findSampleFiles(place.url, home, skips, progress);
        if (findings) nameFolders(*findings);
        return findings;
    });
    if (mac::isCancelled()) co_return;

    if (!found) co_return showFailure(localized("%@ could not be read.", place.name));
    show(std::move(*found));
    phase_ = Phase::loaded;
}

void SampleSession::show(SampleFindings found) {
    // Sizes first: the next line moves the findings away. ItemSelection doesn't check its index,
    // so each file number needs its slot.
    marked_ = removed_ = ItemSelection(found.files.size());
    findings_ = std::make_shared<const SampleFindings>(std::move(found));
}

void SampleSession::showFailure(std::string text) {
    // Empty findings clear the rows and marks of the search before, so no old file can be removed
    // from a failed state.
    show({});
    errorText_ = std::move(text);
    phase_ = Phase::failed;
}

void SampleSession::stopScan() {
    if (phase() != Phase::scanning) return;
    scanTask_.cancel();
    show({});
    phase_ = Phase::idle;
}

// The list and its checked files

std::vector<SampleFile> SampleSession::shownFiles() const {
    const mac::TextSearch search(*searchText);
    std::vector<SampleFile> shown;
    // Numbers index the removed flags; an empty search text lets every file through that isn't
    // removed.
    for (const SampleFile& file : findings().files)
        if (!removed_->contains(file.number) && (searchText->empty() || search.isIn(file.name())))
            shown.push_back(file);
    mac::sortRows<SampleFile>(shown, *sortOrder, {{"name", &SampleFile::nameRank}, {"size", &SampleFile::bytes}});
    return shown;
}

std::vector<SampleFile> SampleSession::filesOf(const ItemSelection& numbers) const {
    std::vector<SampleFile> files;
    if (numbers.count() == 0) return files;
    std::ranges::copy_if(findings().files, std::back_inserter(files),
                         [&](const SampleFile& file) { return numbers.contains(file.number); });
    return files;
}

void SampleSession::setMarked(ItemNumber file, bool isOn) {
    marked_.edit([&](ItemSelection& files) { files.set(file, isOn); });
}

void SampleSession::unmarkAll() { marked_ = ItemSelection(findings().files.size()); }

// The removal

void SampleSession::confirmRemoval() {
    const auto root = UserFileRoots::removalRoot(findings().root, access.homeDirectory);
    // The checked files are copied into the work, since setRemoved takes marks away once files are
    // handled, which changes markedFiles.
    removal.start(
        DeletionServices::userFileDeleter(root, access.homeDirectory),
        [files = *markedFiles, root](const SafeDeleter& deleter, const TrashRemovalFlow::Progress& progress) {
            return moveToTrash(files, root, deleter, progress);
        },
        [this](TrashRemoval removed) -> mac::Task<TrashRemoval> {
            setRemoved({removed.handledPaths.begin(), removed.handledPaths.end()}, true);
            co_return removed;
        });
}

/// What was refused keeps its mark: it can be tried again.
void SampleSession::setRemoved(const std::vector<std::string>& paths, bool isRemoved) {
    for (ItemNumber file : findings().numbers(paths)) {
        // Unchecked in both directions: a file that comes back from the Trash isn't up for removal
        // again.
        setMarked(file, false);
        removed_.edit([&](ItemSelection& gone) { gone.set(file, isRemoved); });
    }
}

void SampleSession::exportAs(ExportFormat format) const {
    // Exports the rows as filtered and sorted on screen, but with the real parent path and the
    // plain byte count.
    ExportTable table{localized("Sample Files"), {localized("Name"), localized("Folder"), bytesColumn("Size")}, {}};
    for (const SampleFile& file : *rows)
        table.rows.push_back({file.name(), mac::parent(file.path), std::to_string(file.bytes)});
    TableExporter::exportTable(table, format, TableExporter::datedName(table.title));
}

std::int64_t totalBytes(const std::vector<SampleFile>& files) {
    // The start value sets the type of the sum: with a plain 0, two files of 3,000,000,000 bytes
    // would not fit an int.
    return std::accumulate(files.begin(), files.end(), std::int64_t{0},
                           [](std::int64_t sum, const SampleFile& file) { return sum + file.bytes; });
}

} // namespace norvale
