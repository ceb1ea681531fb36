/*
 * Runs the search for copies and derives from its result what the views show. A search starts from
 * reset(), finds and builds its rows on a worker, and hands them to finishScan() back on the main
 * thread. From there data flows one way: the found groups less the removed paths give the rows,
 * these give the totals and, with filter, search text and sort order, the visible rows. Selection
 * follows the visible rows, so the found groups must be set before a group is selected.
 */
#include "DuplicatesSession.h"

#include "DuplicatesExport.h"

#include <DuplicatesKit/Log.h>
#include <SectionKit/ProgressRelay.h>
#include <SectionKit/TableExporter.h>
#include <Text/Characters.h>
#include <Text/Localized.h>
#include <Views/SortRows.h>

#include <fmt/format.h>

namespace norvale {

using mac::localized;

// The places are built from the member access, which the class declares before them. Members are
// initialized in the order of their declaration, so that order matters.
DuplicatesSession::DuplicatesSession(AccessStore& store) :
    access(store),
    places(access, localized("Choose a folder or disk to search for duplicate files."), Log::duplicates),
    trash("duplicates-history.json", Log::duplicates, TrashNoun::file,
          [this](auto& record) { return DeletionServices::userFileRestorer(access, record, Log::duplicates); }),
    minimumSize_("Duplicates.minimumSize",
                 {DuplicateFinder::minimumSizeChoices.begin(), DuplicateFinder::minimumSizeChoices.end()},
                 DuplicateFinder::defaultMinimumSize) {
    // Losing the place clears the results, as they no longer belong to a selected place. Another
    // change searches again, but not while idle, where the user starts the first search.
    places.onChange = [this](ScanPlaces::Change change) {
        if (change == ScanPlaces::Change::lost)
            reset();
        else if (phase() != Phase::idle)
            startScan();
    };
    // Restored files leave the removed paths, so their copies come back into the groups without a
    // new search.
    trash.onRestored = [this](const std::vector<TrashedItem>& items) {
        updateRemovedPaths([&](auto& paths) {
            for (const TrashedItem& item : items)
                paths.erase(item.original);
        });
        if (phase() == Phase::loaded && rows->empty()) startScan(); // this search never saw them
    };
}

// The search

void DuplicatesSession::startScan() {
    const ScanLocation* place = places.selected();
    if (!place) return;
    // Runs before the access check, so a refused search does not leave old groups behind the error
    // text.
    reset();
    if (places.needsHomeAccess())
        return showFailure(localized("Norvale needs access to your Home folder to search it."));
    phase_ = Phase::scanning;
    // The place is passed by value: the search keeps its own copy when the selection changes while
    // it is suspended.
    task_ = mac::start(search(*place));
}

// Cancels first, so that the running search finds itself cancelled when it resumes and leaves the
// cleared state alone. Filter, search text, sort order and minimum size stay for the next search.
void DuplicatesSession::reset() {
    task_.cancel();
    scan_ = nullptr;
    found_ = DuplicateGroupRows();
    removedPaths_ = std::set<std::string>();
    marked_ = ItemSelection();
    progress_ = DuplicateProgress();
    selectGroup(std::nullopt);
    phase_ = Phase::idle;
}

static std::string failureMessage(const DuplicateSearchError& error, const std::string& place) {
    if (std::holds_alternative<ContentHashError>(error))
        return localized("Norvale could not protect the files' last-opened dates, so it did not read them.");
    return localized("%@ could not be read.", place);
}

static std::string logText(const DuplicateSearchError& error) {
    // Works for each kind of error in the variant as long as it has a code; a new kind needs one
    // too.
    return std::visit([](const auto& each) { return ScanIssue{{}, each.code}.message(); }, error);
}

/// Whoever cancels a search says what is shown then, and may have begun another one: a cancelled search changes
/// nothing.
mac::Task<> DuplicatesSession::search(ScanLocation place) {
    const ProgressRelay<DuplicateProgress> progress([this](const DuplicateProgress& now) { progress_.setSoon(now); });
    const auto skips = access.protectedPathsToSkip();
    const DuplicateFinder finder{.minimumSize = minimumSize_.bytes(),
                                 .privacyProtectedPaths = {skips.begin(), skips.end()}};
    std::shared_ptr<const DuplicateScan> scan;
    DuplicateGroupRows found;
    // The worker fills scan and found, which live in the coroutine's frame while it waits, and
    // returns an error or nothing. The home folder is captured by value before the switch.
    // Building the rows there as well keeps that work off the main thread.
    const auto error =
        co_await mac::onWorker([&, home = access.homeDirectory]() -> std::optional<DuplicateSearchError> {
            auto result = finder.find(place.url, home, [&](const auto& now) { progress.report(now); });
            if (!result) return result.error();
            scan = std::make_shared<const DuplicateScan>(std::move(*result));
            found = makeRows(scan);
            return std::nullopt;
        });
    // Must stay ahead of everything that stores a result, since the session may already belong to
    // a newer search.
    if (mac::isCancelled()) co_return;
    if (error) {
        Log::duplicates.error(fmt::format("Scan failed: {} {}", place.url, logText(*error)));
        showFailure(failureMessage(*error, place.name));
        co_return;
    }
    finishScan(std::move(scan), std::move(found));
}

void DuplicatesSession::finishScan(std::shared_ptr<const DuplicateScan> scan, DuplicateGroupRows found) {
    if (const auto bytes = scan->comparedBytes; bytes > 0) // a quick search is shown for longer than it takes
        progress_ = DuplicateProgress{.readBytes = bytes, .totalBytes = bytes, .isComparing = true};
    // Counted before the rows are moved away below. A copy's number is its place in this
    // selection, so old marks can't be carried over to new rows.
    marked_ = ItemSelection(copyCount(found));
    scan_ = std::move(scan);
    found_ = std::move(found);
    // The filter outlives a search, but its kind may have no groups now. It falls back to all
    // files, and only then is the first visible group selected.
    if (!totals->contains(filter_)) filter_ = DuplicateFilter();
    selectFirstGroup();
    phase_ = Phase::loaded;
}

void DuplicatesSession::showFailure(std::string text) {
    errorText_ = std::move(text);
    phase_ = Phase::failed;
}

void DuplicatesSession::stopScan() {
    if (phase() != Phase::scanning) return;
    Log::duplicates.info("Scan stopped by user");
    reset();
}

void DuplicatesSession::setMinimumSize(std::int64_t bytes) {
    if (minimumSize_.choose(bytes) && phase() != Phase::idle) startScan();
}

// The groups

DuplicateGroupRows DuplicatesSession::rowsLeft() const {
    // Without removals the found groups are returned as they are. Otherwise removing() gives what
    // is left of each group, and a group for which it gives null is dropped.
    if (removedPaths_->empty()) return found_;
    DuplicateGroupRows left;
    for (const auto& row : *found_)
        if (auto rest = removing(removedPaths_, row, scan()->report.root)) left.push_back(std::move(rest));
    return left;
}

std::map<DuplicateFilter, DuplicatesSession::Total> DuplicatesSession::filterTotals() const {
    std::map<DuplicateFilter, Total> sums{{DuplicateFilter(), {}}};
    for (const auto& row : *rows)
        for (const DuplicateFilter& each : {DuplicateFilter(), DuplicateFilter(row->kind)}) {
            ++sums[each].groups;
            sums[each].bytes += row->reclaimableBytes();
        }
    return sums;
}

DuplicateGroupRows DuplicatesSession::shownRows() const {
    const std::string query = mac::trimmed(*searchText_, mac::Blanks::spaces);
    const mac::TextSearch search(query);
    DuplicateGroupRows shown;
    // An empty filter lets all kinds through, and a query left empty by trimming matches all
    // groups.
    for (const auto& row : *rows)
        if ((!*filter_ || row->kind == **filter_) && (query.empty() || row->matches(search))) shown.push_back(row);
    using Row = DuplicateGroupRows::value_type;
    mac::sortRows<Row>(shown, *sortOrder,
                       {{"name", &DuplicateGroupRow::name},
                        {"kind", &DuplicateGroupRow::kindTitle},
                        {"copies", &DuplicateGroupRow::copyCount},
                        {"size", &DuplicateGroupRow::size},
                        {"canFree", &DuplicateGroupRow::reclaimableBytes}});
    return shown;
}

void DuplicatesSession::setFilter(DuplicateFilter filter) {
    if (filter == *filter_) return;
    filter_ = filter;
    selectFirstGroup();
}

void DuplicatesSession::setSearchText(std::string text) {
    searchText_ = std::move(text);
    // Keeps the selected group while it still matches, so typing doesn't move the selection. It
    // jumps to the first group only when the selected one is hidden.
    if (!*selectedRow) selectFirstGroup();
}

std::shared_ptr<const DuplicateGroupRow> DuplicatesSession::findSelectedRow() const {
    // The id can outlast its row, for instance when the search text hides the group, so a missing
    // row gives null and is no error.
    if (!*selectedGroupID_) return nullptr;
    const auto found =
        std::ranges::find(visibleRows.get(), **selectedGroupID_, [](const auto& row) -> auto& { return row->id(); });
    return found == visibleRows->end() ? nullptr : *found;
}

void DuplicatesSession::selectGroup(std::optional<std::string> id) {
    // Choosing the same group again returns early and keeps the selected files. Another group
    // clears them, because their paths belong to the old one.
    if (id == *selectedGroupID_) return;
    selectedGroupID_ = std::move(id);
    selectedFiles = std::set<std::string>();
}

void DuplicatesSession::selectFirstGroup() {
    selectGroup(visibleRows->empty() ? std::nullopt : std::optional(visibleRows->front()->id()));
}

void DuplicatesSession::quickLook(const std::set<std::string>& paths) {
    // The set is sorted, so this is the lowest path in string order and not the one clicked first.
    if (!paths.empty()) quickLookURL = *paths.begin();
}

void DuplicatesSession::exportAs(ExportFormat format) const {
    if (visibleRows->empty()) return TableExporter::sayNothingIsLeft();
    const ScanLocation* place = places.selected();
    // Names the size limit the scan was made with, and the chosen one only when there is no scan.
    TableExporter::exportTable(
        duplicatesTable(visibleRows, place ? place->name : "", scan() ? scan()->minimumSize : minimumSize_.bytes()),
        format, TableExporter::datedName(localized("Duplicates")));
}

} // namespace norvale
