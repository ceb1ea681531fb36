/*
 * Runs the search and holds what the section's views show. A new search cancels the one before,
 * clears progress, selection and marks, and works on a worker; its end goes through one function
 * for a result and one for a failure, and both set the phase last. The rows shown and the filter
 * totals are derived from the found rows without the removed ones. Marks and removals are sets of
 * row numbers, which mean something only for the rows they were made for, so a new result replaces
 * them all together.
 */
#include "LargeFilesSession.h"

#include "LargeFilesExport.h"

#include <LargeFilesKit/LargeFileFinder.h>
#include <LargeFilesKit/Log.h>
#include <SectionKit/ProgressRelay.h>
#include <SectionKit/TableExporter.h>
#include <Text/Characters.h>
#include <Text/Compare.h>
#include <Text/Localized.h>
#include <Views/SortRows.h>

#include <fmt/format.h>

namespace norvale {

using mac::localized;

LargeFilesSession::LargeFilesSession(AccessStore& store) :
    access(store),
    places(access, localized("Choose a folder or disk to search for large files."), Log::bigAndForgotten),
    trash("large-files-history.json", Log::bigAndForgotten, TrashNoun::file,
          [this](auto& record) { return DeletionServices::userFileRestorer(access, record, Log::bigAndForgotten); }),
    minimumSize_("LargeFiles.minimumSize",
                 {LargeFileFinder::minimumSizeChoices.begin(), LargeFileFinder::minimumSizeChoices.end()},
                 LargeFileFinder::defaultMinimumSize) {
    const auto searchAgain = [this](const auto&) {
        // While idle there is no result to bring up to date, so a changed place or a restored file
        // starts nothing then.
        if (phase() != Phase::idle) startScan();
    };
    places.onChange = searchAgain;
    trash.onRestored = searchAgain;
}

// The search

void LargeFilesSession::startScan() {
    // Comes first, as the old search could otherwise still deliver its result over the new one.
    task_.cancel();
    const ScanLocation* place = places.selected();
    if (!place) return;
    if (places.needsHomeAccess())
        return showFailure(localized("Norvale needs access to your Home folder to search it."));
    phase_ = Phase::scanning;
    progress_ = Progress();
    selection = std::set<std::string>();
    // The old rows are still there until the new result is shown, so the cleared marks are sized
    // for them.
    unmarkAll();
    task_ = mac::start(search(*place));
}

/// Whoever cancels a search says what is shown then, and may have begun another one: a cancelled search changes
/// nothing.
mac::Task<> LargeFilesSession::search(ScanLocation place) {
    const ProgressRelay<Progress> progress([this](const Progress& now) { progress_.setSoon(now); });
    const auto skips = access.protectedPathsToSkip();
    const LargeFileFinder finder{.minimumSize = minimumSize().bytes(),
                                 .privacyProtectedPaths = {skips.begin(), skips.end()}};
    LargeFileRows found;
    // The worker uses these locals by reference, which holds because the coroutine keeps them
    // until the await is over. The rows are made there too, since ranking many files would hold up
    // the interface.
    auto scan = co_await mac::onWorker([&, home = access.homeDirectory] {
        auto result = finder.find(
            place.url, home, [&](const FindProgress& now) { progress.report({now.filesScanned, now.foundCount}); });
        if (result) found = makeRows(*result);
        return result;
    });
    // Checked after the wait, because the worker may finish although the search was cancelled in
    // the meantime.
    if (mac::isCancelled()) co_return;
    if (scan) {
        show(std::move(*scan), std::move(found));
        co_return;
    }
    // The log gets the cause, while the user is told only which place failed.
    const ScanIssue issue{scan.error().path, scan.error().code};
    Log::bigAndForgotten.error(fmt::format("Scan failed: {} {}", place.url, issue.message()));
    showFailure(localized("%@ could not be read.", place.name));
}

void LargeFilesSession::showFailure(std::string text) {
    scan_ = nullptr;
    found_ = LargeFileRows();
    errorText_ = std::move(text);
    phase_ = Phase::failed;
}

void LargeFilesSession::show(LargeFileScan scan, LargeFileRows found) {
    scan_ = std::make_shared<const LargeFileScan>(std::move(scan));
    // Sized for the new rows, with nothing marked or removed yet.
    marked_ = removed_ = ItemSelection(found.size());
    // Taken once for each result, so that the filters and their totals put a file into the same
    // age bucket however long the result stays open.
    ages_ = AgeBuckets(mac::now());
    found_ = std::move(found);
    // Needs the rows and ages set above. A filter kept from the last search may hold no files now
    // and would leave the table empty, so it gives way to all files.
    if (totals->fileCount(filter) == 0) filter = FileFilter();
    phase_ = Phase::loaded;
}

void LargeFilesSession::stopScan() {
    // Keeps a late press of the button from throwing away a result that has just loaded.
    if (phase() != Phase::scanning) return;
    task_.cancel();
    scan_ = nullptr;
    found_ = LargeFileRows();
    phase_ = Phase::idle;
    Log::bigAndForgotten.info("Scan stopped by user");
}

void LargeFilesSession::setMinimumSize(std::int64_t bytes) {
    if (minimumSize_.choose(bytes) && phase() != Phase::idle) startScan();
}

// The list

LargeFileRows LargeFilesSession::shownRows() const {
    // Trimmed so that a query of nothing but spaces counts as empty and hides no rows.
    const std::string query = mac::trimmed(*searchText, mac::Blanks::spaces);
    const mac::TextSearch search(query);
    LargeFileRows shown;
    // Removed files stay among the found rows, so that a row's number remains its index, and are
    // skipped here instead.
    for (const auto& row : *found_)
        if (!removed_->contains(row->number) && filter->matches(row->file, ages_) &&
            (query.empty() || search.isIn(row->name())))
            shown.push_back(row);
    using Row = LargeFileRows::value_type;
    // Text columns sort by their ranks. An unknown last use counts as the latest possible date, so
    // it comes after the known ones in ascending order.
    mac::sortRows<Row>(shown, *sortOrder,
                       {{"name", &LargeFileRow::nameRank},
                        {"folder", &LargeFileRow::folderRank},
                        {"kind", &LargeFileRow::kindRank},
                        {"lastUsed", &LargeFileRow::lastUsedDate},
                        {"size", &LargeFileRow::size}});
    return shown;
}

FilterTotals LargeFilesSession::filterTotals() const {
    FilterTotals sums;
    // Leaves the filter and the search text aside, so choosing one filter does not change the
    // numbers beside the others.
    for (const auto& row : *found_)
        if (!removed_->contains(row->number)) sums.add(row->file, ages_);
    return sums;
}

void LargeFilesSession::quickLook(const std::set<std::string>& paths) {
    // Previews one file only, the first in the order of the set.
    if (!paths.empty()) quickLookURL = *paths.begin();
}

void LargeFilesSession::exportAs(ExportFormat format, const std::set<std::string>& paths) const {
    LargeFileRows exported;
    // Goes through the rows shown, which keeps their order in the export and drops paths that are
    // no longer among them.
    std::ranges::copy_if(rows.get(), std::back_inserter(exported),
                         [&](const auto& row) { return paths.empty() || paths.contains(row->file.path); });
    if (exported.empty()) return TableExporter::sayNothingIsLeft();
    const ScanLocation* place = places.selected();
    TableExporter::exportTable(
        largeFilesTable(exported, place ? place->name : "", scan() ? scan()->minimumSize : minimumSize().bytes()),
        format, TableExporter::datedName("Big & Forgotten"));
}

// The checked files

void LargeFilesSession::setMarked(ItemNumber file, bool isOn) {
    // Locked files are refused here too, not just in the table. The number must belong to the
    // current rows, as one beyond them throws.
    if (!found_->at(file)->file.lock) marked_.edit([&](ItemSelection& files) { files.set(file, isOn); });
}

void LargeFilesSession::setMarked(const std::set<std::string>& paths, bool isOn) {
    marked_.edit([&](ItemSelection& files) {
        // Paths that are locked or not among the found files have no effect.
        for (const auto& row : *found_)
            if (!row->file.lock && paths.contains(row->file.path)) files.set(row->number, isOn);
    });
}

void LargeFilesSession::unmarkAll() { marked_ = ItemSelection(found_->size()); }

std::vector<LargeFile> LargeFilesSession::filesOf(const ItemSelection& numbers) const {
    std::vector<LargeFile> files;
    if (numbers.count() == 0) return files;
    // The files come in the order in which they were found, not in that of the table.
    for (const auto& row : *found_)
        if (numbers.contains(row->number)) files.push_back(row->file);
    return files;
}

} // namespace norvale
