/*
 * Keeps the list of places to search and which one is selected. Changed disks, a chosen folder or
 * newly found backup disks lead to a rebuilt list; the selection is kept by id, so it survives
 * that. Owners hear through onChange when the place changes, also when the selected one has
 * vanished.
 */
#include "ScanPlaces.h"

#include <Files/Path.h>
#include <Services/OpenPanel.h>
#include <Services/VolumeChanges.h>
#include <Text/Localized.h>

#include <algorithm>

namespace norvale {

ScanPlaces::ScanPlaces(AccessStore& access, std::string panelMessage, LogChannel log, Kind kind) :
    access_(access), panelMessage_(std::move(panelMessage)), log_(log), kind_(kind) {}

void ScanPlaces::start() {
    // A filled list means it has been started already.
    if (!locations_->empty()) return;
    volumeObserver_ = mac::observeVolumes([this] { refresh(); });
    // Nothing is selected yet, so this refresh reports no loss.
    refresh();
    selectedID_ = locations_->front().id();
}

const ScanLocation* ScanPlaces::selected() const {
    if (!*selectedID_) return nullptr;
    auto found = std::ranges::find(*locations_, **selectedID_, &ScanLocation::id);
    return found == locations_->end() ? nullptr : &*found;
}

bool ScanPlaces::needsHomeAccess() const {
    const ScanLocation* place = selected();
    // Chosen in the panel, it can be searched.
    return place && place->kind == ScanLocation::Kind::home && place->id() != chosenFolder_ &&
           access_.homeAccess() == HomeAccessState::missing;
}

void ScanPlaces::select(ScanLocation place) {
    // When access to a disk is refused, the old selection stays and nothing is reported.
    if (kind_ == Kind::userFiles && place.kind == ScanLocation::Kind::volume && !access_.hasVolumeAccess(place.url) &&
        !access_.grantVolumeAccess(place.url))
        return;
    selectedID_ = place.id();
    // Its disk may have been ejected while the menu was open.
    if (!selected()) refresh();
    // If the disk was gone, refresh has already fallen back to the first place and reported the
    // loss.
    if (*selectedID_ == place.id()) onChange(Change::selected);
}

void ScanPlaces::chooseFolder() {
    auto chosen = mac::OpenPanel::shared().choose({
        .message = panelMessage_,
        .prompt = kind_ == Kind::wholeDisks ? mac::localized("Map") : mac::localized("Search"),
        .choosesFiles = false,
        .choosesFolders = true,
    });
    if (chosen.empty()) return;
    chosenFolder_ = mac::realPath(chosen.front()).value_or(chosen.front());
    chosenFolderAccess_ = mac::FolderAccess(*chosenFolder_);
    locations_ = buildLocations();
    // buildLocations puts the chosen folder last, so back() is the new one.
    selectedID_ = locations_->back().id();
    onChange(Change::folderChosen);
}

void ScanPlaces::refresh() {
    locations_ = buildLocations();
    // A lookup still running is based on the disks as they were; a new one replaces it.
    looking_.cancel();
    looking_ = mac::start(leaveOutBackups());
    if (!*selectedID_ || selected()) return;
    const auto& first = locations_->front();
    log_.info("Selected location is gone; back to " + (kind_ == Kind::wholeDisks ? first.name : "Home"));
    selectedID_ = locations_->front().id();
    onChange(Change::lost);
}

/// Only a disk itself knows whether it is Time Machine's, and it may sleep: until it answers, it is in the list.
mac::Task<> ScanPlaces::leaveOutBackups() {
    if (mac::isCancelled()) co_return;
    auto found = co_await mac::onWorker(ScanLocations::backupDisks);
    if (mac::isCancelled() || found == backupDisks_) co_return;
    backupDisks_ = std::move(found);
    // This starts another lookup. It ends there if the answer is the same, because an unchanged
    // set doesn't refresh again.
    refresh();
}

// The backup disks known so far are left out; the chosen folder is added afterwards, so that
// filter never drops it.
std::vector<ScanLocation> ScanPlaces::buildLocations() const {
    auto places = ScanLocations::all(access_.homeDirectory, kind_ == Kind::wholeDisks);
    std::erase_if(places, [this](const ScanLocation& place) { return backupDisks_.contains(place.url); });
    if (chosenFolder_)
        places.push_back({ScanLocation::Kind::folder, *chosenFolder_, mac::lastComponent(*chosenFolder_)});
    return places;
}

} // namespace norvale
