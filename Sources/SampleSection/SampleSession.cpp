#include "SampleSession.h"

#include "SampleSearch.h"

#include <Files/Path.h>
#include <SectionKit/TableExporter.h>
#include <TableExport/TableText.h>
#include <Text/Compare.h>
#include <Text/Localized.h>
#include <Views/SortRows.h>

namespace norvale {

using mac::localized;

namespace {

constexpr LogChannel sampleLog{"sample"};

} // namespace

SampleSession::SampleSession(AccessStore& store) :
    access(store),
    places(access, "Choose a folder or disk to search.", sampleLog),
    trash("sample-history.json", sampleLog, TrashNoun::file,
          [this] { return DeletionServices::userFileRestorer(access.homeDirectory, sampleLog); }) {
    places.onChange = [this](auto) {
        if (phase() != Phase::idle) startScan();
    };
    trash.onRestored = [this](auto& items) { didPutBack(items); };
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
    uncheckAll();
    selection = std::set<std::string>();
    scanTask_ = mac::start(scan(*place));
}

/// Whoever cancels a search says what is shown then, and may have begun another one: a cancelled search changes
/// nothing.
mac::Task<> SampleSession::scan(ScanLocation place) {
    const ProgressRelay<std::int64_t> progress([this](std::int64_t files) { filesSeen_.setSoon(files); });
    auto found = co_await mac::onWorker([&, skips = access.protectedPathsToSkip()] {
        return searchFiles(place.url, access.homeDirectory, skips, progress);
    });
    if (mac::isCancelled()) co_return;

    if (!found) co_return showFailure(localized("%@ could not be read.", place.name));
    show(std::move(*found));
    phase_ = Phase::loaded;
}

void SampleSession::show(SampleFindings found) {
    checked_ = removed_ = ItemSelection(found.files.size());
    findings_ = std::make_shared<const SampleFindings>(std::move(found));
}

void SampleSession::showFailure(std::string text) {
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

void SampleSession::setChecked(ItemNumber file, bool isOn) {
    checked_.edit([&](ItemSelection& files) { files.set(file, isOn); });
}

void SampleSession::uncheckAll() { checked_ = ItemSelection(findings().files.size()); }

// The removal

SafeDeleter SampleSession::makeDeleter(std::vector<std::string> roots) const {
    return DeletionServices::makeDeleter(DeletionScope::UserFiles{std::move(roots), access.homeDirectory});
}

void SampleSession::beginRemoval() {
    if (checkedFiles->empty() || !(removalStage() == TrashRemovalStage::none)) return;
    removalResult_ = std::nullopt;
    trash.setNotice(std::nullopt);
    removalStage_ = TrashRemovalStage::confirming;
}

void SampleSession::confirmRemoval() {
    if (!(removalStage() == TrashRemovalStage::confirming)) return;
    removalStage_ = TrashRemovalStage::running;
    removalTask_ = mac::start(runRemoval(*checkedFiles));
}

mac::Task<> SampleSession::runRemoval(std::vector<SampleFile> files) {
    const ProgressRelay<TrashRemovalProgress> progress(
        [this](auto& moved) { removalStage_.setSoon(TrashRemovalStage::runningWith(moved)); });
    const auto searched = findings_.get(); // another search may replace them while the worker reads these
    auto removal = co_await trash.removing(makeDeleter({searched->root}), [&](const SafeDeleter& deleter) {
        return moveToTrash(files, searched->root, deleter, progress);
    });

    const std::vector<std::string> moved(removal.handledPaths.begin(), removal.handledPaths.end());
    for (ItemNumber file : findings().numbers(moved)) {
        setChecked(file, false);
        removed_.edit([&](ItemSelection& gone) { gone.set(file, true); });
    }
    removalResult_ = std::move(removal);
    removalStage_ = TrashRemovalStage::finished;
}

void SampleSession::closeRemoval() {
    if (removalStage() == TrashRemovalStage::running)
        removalTask_.cancel();
    else
        removalStage_ = TrashRemovalStage::none;
}

const TrashRecord* SampleSession::putBackRecord() const {
    const auto& removal = removalResult();
    return removal && removal->record ? trash.record(removal->record->id) : nullptr;
}

void SampleSession::didPutBack(const std::vector<TrashedItem>& items) {
    std::vector<std::string> paths;
    std::ranges::transform(items, std::back_inserter(paths), &TrashedItem::original);
    removed_.edit([&](ItemSelection& gone) {
        for (ItemNumber file : findings().numbers(paths))
            gone.set(file, false);
    });
}

void SampleSession::exportAs(ExportFormat format) const {
    ExportTable table{"Sample Files", {"Name", "Folder", bytesColumn("Size")}, {}};
    for (const SampleFile& file : *rows)
        table.rows.push_back({file.name(), mac::parent(file.path), std::to_string(file.bytes)});
    TableExporter::exportTable(table, format, TableExporter::datedName(table.title));
}

std::int64_t totalBytes(const std::vector<SampleFile>& files) {
    return std::accumulate(files.begin(), files.end(), std::int64_t{0},
                           [](std::int64_t sum, const SampleFile& file) { return sum + file.bytes; });
}

} // namespace norvale
