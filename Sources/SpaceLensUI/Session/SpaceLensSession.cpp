/*
 * Runs a scan from the choice of a place to the map on screen, and keeps the way through the open
 * folders. A scan starts in startScan, which cancels the one before, checks access and clears the
 * old results. The coroutine scan then measures on a worker and hands the finished map to show.
 * State is kept in observed fields, with phase_ telling which of them count. Moves between folders
 * go through navigate, so selection, open rows and scroll place are reset in one spot.
 */
#include "SpaceLensSession.h"

#include <FileScanKit/Log.h>
#include <SafeDelete/SpaceLensLock.h>
#include <SectionKit/ProgressRelay.h>
#include <Text/Localized.h>
#include <fmt/format.h>

namespace norvale {

using mac::localized;

// Member order matters: access is declared first, so places and the restorer can use it. The
// callbacks hold this, so the session must stay at its address.
SpaceLensSession::SpaceLensSession(AccessStore& store) :
    access(store),
    places(access, localized("Choose a folder or disk to see what takes up space in it."), Log::diskAnatomy,
           ScanPlaces::Kind::wholeDisks),
    trash("space-lens-history.json", Log::diskAnatomy, TrashNoun::item, [this](auto& record) {
        auto restorer = DeletionServices::userFileRestorer(access, record, Log::diskAnatomy);
        restorer.isAllowedDestination = SpaceLensLocks::allowsRemoval;
        return restorer;
    }) {
    places.onChange = [this](ScanPlaces::Change change) {
        if (change != ScanPlaces::Change::lost) {
            // A new choice restarts the scan only if one was begun before; from idle, the user
            // starts it.
            if (phase() != Phase::idle) startScan();
            return;
        }
        scanTask_.cancel();
        clearResults();
        phase_ = Phase::idle;
    };
    // The map can drop items but not take them in again, so a put-back needs a new scan.
    trash.onRestored = [this](auto&) { rescanAfterPutBack(); };
}

// Measuring

bool SpaceLensSession::ensureAccess(const ScanLocation& place) {
    switch (place.kind) {
    // Home is only checked here and asked for in grantAccessAndScan. A disk is asked for right
    // here, but only if its access is missing.
    case ScanLocation::Kind::home: return !places.needsHomeAccess();
    case ScanLocation::Kind::startupDisk:
    case ScanLocation::Kind::volume: return access.hasVolumeAccess(place.url) || access.grantVolumeAccess(place.url);
    case ScanLocation::Kind::folder: break; // the panel gave it
    }
    return true;
}

void SpaceLensSession::grantAccessAndScan() {
    if (!places.selected()) return;
    if (places.selected()->kind == ScanLocation::Kind::home) access.grantHomeAccess();
    startScan();
}

void SpaceLensSession::startScan(std::optional<std::string> folderToOpen) {
    scanTask_.cancel();
    if (!places.selected()) return;
    // A copy, because the scan goes on after the selection may have changed.
    const ScanLocation place = *places.selected();
    const bool hasAccess = ensureAccess(place);
    clearResults();
    // Without access folderToOpen is dropped, and a scan after the grant opens at the top.
    phase_ = hasAccess ? Phase::scanning : Phase::needsAccess;
    if (hasAccess) scanTask_ = mac::start(scan(place, std::move(folderToOpen)));
}

/// Whoever cancels a scan says what is shown then, and may have begun another one: a cancelled scan changes nothing.
mac::Task<> SpaceLensSession::scan(ScanLocation place, std::optional<std::string> folderToOpen) {
    SpaceLensScanner scanner;
    const auto skips = access.protectedPathsToSkip();
    scanner.options.privacyProtectedPaths = {skips.begin(), skips.end()};
    const ProgressRelay<ScanProgress> progress([this](const ScanProgress& seen) { progress_.setSoon(seen); });
    using Map = std::expected<std::shared_ptr<const SpaceMap>, FileScanError>;
    // The worker gets its own copy of the home path, so it need not read the access store.
    auto found = co_await mac::onWorker([&, home = access.homeDirectory]() -> Map {
        auto scan = scanner.scan(place, [&](const ScanProgress& seen) { progress.report(seen); });
        if (!scan) return std::unexpected(scan.error());
        auto map = std::make_shared<const SpaceMap>(*std::move(scan), home);
        map->folder(DiskTree::root); // what is shown first
        map->chart(DiskTree::root);
        return map;
    });
    if (mac::isCancelled()) co_return;
    if (!found) {
        errorText_ = localized("“%@” could not be read.", place.name);
        phase_ = Phase::failed;
        Log::diskAnatomy.error(
            fmt::format("Scan failed: {} {}", place.url, ScanIssue{found.error().path, found.error().code}.message()));
        co_return;
    }
    show(*std::move(found), folderToOpen);
}

void SpaceLensSession::show(std::shared_ptr<const SpaceMap> map, const std::optional<std::string>& folderToOpen) {
    // The map goes in first, because all that follows reads it. The folder is opened before the
    // outline is restored, because restoreOutline compares its memory with the open folder.
    map_ = std::move(map);
    search.setTree(map_->get()->scan().tree);
    if (folderToOpen) returnTo(*folderToOpen);
    restoreOutline();
    phase_ = Phase::loaded;
}

void SpaceLensSession::stopScan() {
    if (phase() != Phase::scanning) return;
    scanTask_.cancel();
    Log::diskAnatomy.info("Scan cancelled by user");
    phase_ = Phase::idle; // the last result went when the scan began
}

void SpaceLensSession::clearResults() {
    // Must run before the map and the navigation are reset, as it reads both. If a second scan
    // begins while the first is running, there is no map and the older memory stays.
    if (map()) outlineMemory_ = rememberOutline();
    map_ = nullptr;
    progress_ = std::nullopt;
    navigation_ = SpaceNavigation();
    selectedRows = std::set<SpaceRow>();
    openRows_ = std::set<SpaceRow>();
    scrollPlace = {};
    clearMarks();
    search.setTree(nullptr);
    search.setText("");
}

void SpaceLensSession::returnTo(const std::string& folder) {
    const auto found = map()->tree().directoryAtPath(folder);
    // A folder that is gone or can't be opened leaves the navigation where it was.
    const bool canOpen = found && SpaceNavigation::canOpen(*found, map()->tree());
    if (canOpen) open(*found);
    Log::diskAnatomy.info(fmt::format("Return to folder: {} found={} opened={}", folder, found.has_value(), canOpen));
}

// The open folder

std::string SpaceLensSession::folderName(DiskTree::Directory directory) const {
    if (!map()) return {};
    return directory == DiskTree::root ? map()->scan().location.name : map()->tree().directoryName(directory);
}

void SpaceLensSession::navigate(const std::function<void(SpaceNavigation&)>& step) {
    if (!map()) return;
    // The step works on a copy, so the old folder can still be compared with the new one. A step
    // that ends in the same folder clears the selection but keeps open rows and scroll place.
    auto next = *navigation_;
    step(next);
    selectedRows = std::set<SpaceRow>();
    if (next.current != folder()) {
        openRows_ = std::set<SpaceRow>();
        scrollPlace = {};
    }
    navigation_ = std::move(next);
}

void SpaceLensSession::open(DiskTree::Directory directory) {
    if (!map() || (directory != DiskTree::root && !SpaceNavigation::canOpen(directory, map()->tree()))) return;
    navigate([&](SpaceNavigation& way) { way.open(directory); });
}

void SpaceLensSession::goUp() {
    // canGoUp rules out a missing map and the root, so there is a parent to dereference.
    if (canGoUp()) open(*map()->tree().parent(folder()));
}

void SpaceLensSession::goBack() { navigate(&SpaceNavigation::goBack); }
void SpaceLensSession::goForward() { navigate(&SpaceNavigation::goForward); }

} // namespace norvale
