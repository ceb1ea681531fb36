/*
 * Runs the search for similar photos and keeps what is shown of it: phase, progress, the groups of
 * each level, filter, search text and selection. A search works on a worker thread and ends in
 * show() or showFailure(), unless it is cancelled. Starting or stopping one goes through reset(),
 * which drops what belonged to the old result. The visible groups derive from level, filter and
 * text, and the selected group is looked up among them, so setters change their value first and
 * settle the selection afterwards.
 */
#include "SimilarImagesSession.h"

#include <SectionKit/ProgressRelay.h>
#include <Services/Settings.h>
#include <SimilarImagesKit/Log.h>
#include <Text/Characters.h>
#include <Text/Compare.h>
#include <Text/Localized.h>

#include <algorithm>

#include <fmt/format.h>

namespace norvale {

using mac::localized;

namespace {

constexpr std::string_view levelKey = "SimilarImages.level";

SimilarityLevel storedLevel() {
    // An unset level becomes -1, which fails the range check below just as a number past the last
    // level does; both give the default.
    const auto number = mac::Settings::standard().integer(levelKey).value_or(-1);
    const bool isLevel = number >= 0 && number < std::ssize(mac::allCases<SimilarityLevel>);
    return isLevel ? SimilarityLevel(number) : SimilarityLevel::verySimilar;
}

std::string failureMessage(const SimilarImageError& error, const std::string& place) {
    if (std::holds_alternative<ContentHashError>(error))
        return localized("Norvale could not protect the photos' last-opened dates, so it did not read them.");
    return localized("%@ could not be read.", place);
}

} // namespace

SimilarImagesSession::SimilarImagesSession(AccessStore& store) :
    access(store),
    places(access, localized("Choose a folder or disk to search for similar images."), Log::similarImages),
    trash("similar-images-history.json", Log::similarImages, TrashNoun::file,
          [this](auto& record) { return DeletionServices::userFileRestorer(access, record, Log::similarImages); }),
    level_(storedLevel()) {
    // A new place starts a search only if one was begun before; in the idle phase the choice alone
    // does nothing. A lost place takes its results with it.
    places.onChange = [this](ScanPlaces::Change change) {
        if (change == ScanPlaces::Change::lost)
            reset();
        else if (phase() != Phase::idle)
            startScan();
    };
    trash.onRestored = [this](const std::vector<TrashedItem>& items) {
        // Restored files leave the set of removed paths, and the groups are made again from the
        // scan, which still has them.
        updateRemovedPaths([&](PathSet& paths) {
            for (const TrashedItem& item : items)
                paths.erase(item.original);
        });
        if (phase() == Phase::loaded && groups().empty()) startScan(); // this search never saw them
    };
}

// The search

void SimilarImagesSession::startScan() {
    const ScanLocation* place = places.selected();
    if (!place) return;
    // Clears the old search before anything else, so a failure for lack of access isn't shown
    // beside old groups.
    reset();
    if (places.needsHomeAccess())
        return showFailure(localized("Norvale needs access to your Home folder to search it."));
    phase_ = Phase::scanning;
    scanTask_ = mac::start(search(*place));
}

// Cancels before clearing, so that the old search can't fill in its result later. Marks go too,
// since they are numbers of photos in one scan and mean nothing in the next. Level, filter and
// search text stay.
void SimilarImagesSession::reset() {
    scanTask_.cancel();
    scan_ = nullptr;
    groupsByLevel_ = SimilarImageScan::Levels();
    removedPaths_.clear();
    marked_ = ItemSelection();
    progress_ = std::nullopt;
    quickLookPath = std::nullopt;
    selectGroup(std::nullopt);
    phase_ = Phase::idle;
}

/// Whoever cancels a search says what is shown then, and may have begun another one: a cancelled search changes
/// nothing.
mac::Task<> SimilarImagesSession::search(ScanLocation place) {
    const ProgressRelay<SimilarImageProgress> progress([this](const auto& now) { progress_.setSoon(now); });
    SimilarImageFinder finder;
    const auto skips = access.protectedPathsToSkip();
    finder.privacyProtectedPaths = {skips.begin(), skips.end()};
    // The home directory is copied before the work leaves the main thread. The finder, the place
    // and the relay are borrowed from this coroutine's frame.
    auto found = co_await mac::onWorker([&, home = access.homeDirectory] {
        return finder.find(home, place.url, [&](const auto& now) { progress.report(now); });
    });
    if (mac::isCancelled()) co_return;
    if (found) {
        show(std::move(*found));
        co_return;
    }
    const auto problem = std::visit([](const auto& each) { return ScanIssue{{}, each.code}.message(); }, found.error());
    Log::similarImages.error(fmt::format("Scan failed: {} {}", place.url, problem));
    showFailure(failureMessage(found.error(), place.name));
}

// Marks and groups are taken from `scan` before it is moved away. The marks have room for every
// photo of the scan, as they are kept by photo number. Removed paths are left as they are, so
// reset() must have come first.
void SimilarImagesSession::show(SimilarImageScan scan) {
    marked_ = ItemSelection(scan.images.size());
    groupsByLevel_ = scan.groups;
    scan_ = std::make_shared<const SimilarImageScan>(std::move(scan));
    if (progress()) // a quick search is shown for longer than it takes
        progress_ = SimilarImageProgress{progress()->total, progress()->total};
    phase_ = Phase::loaded;
    showFilledFilter();
    selectFirstGroup();
}

void SimilarImagesSession::showFailure(std::string text) {
    errorText_ = std::move(text);
    phase_ = Phase::failed;
}

void SimilarImagesSession::stopScan() {
    if (phase() != Phase::scanning) return;
    Log::similarImages.info("Scan stopped by user");
    reset();
}

// The groups

void SimilarImagesSession::setLevel(SimilarityLevel level) {
    if (level == level_) return;
    // Held as a shared pointer, because the group may not exist at the new level and its photos
    // are still needed to find their new group.
    const auto before = selectedGroup.get();
    level_ = level;
    mac::Settings::standard().setInteger(levelKey, int(level));
    // Another level groups the photos differently, so a group could now be checked as a whole;
    // this must be put right before anything is shown.
    pruneMarks();
    showFilledFilter();
    selectGroupWith(before.get());
}

void SimilarImagesSession::setFilter(SimilarFilter filter) {
    if (filter == filter_.get()) return;
    filter_ = filter;
    selectFirstGroup();
}

void SimilarImagesSession::setSearchText(std::string text) {
    if (text == searchText()) return;
    searchText_ = std::move(text);
    // The selected group is null when the text hides it, and only then does the first visible one
    // take over. Otherwise typing leaves the selection alone.
    if (!*selectedGroup) selectFirstGroup();
}

// A text of blanks alone counts as none. One photo with a matching path is enough to show its
// whole group.
SimilarGroups SimilarImagesSession::shownGroups() const {
    const std::string query = mac::trimmed(*searchText_, mac::Blanks::spaces);
    const mac::TextSearch search(query);
    SimilarGroups shown;
    std::ranges::copy_if(groups(), std::back_inserter(shown), [&](const auto& group) {
        if (filter() && group->kind() != *filter()) return false;
        return query.empty() ||
               std::ranges::any_of(group->images(), [&](const auto& image) { return search.isIn(image->file.path); });
    });
    return shown;
}

SimilarImagesSession::Totals SimilarImagesSession::totalsOf(const SimilarGroups& groups) {
    Totals totals{.groups = groups.size()};
    for (const auto& group : groups) {
        // One photo of each group stays, so a group of four adds three. Counts on groups having at
        // least one photo.
        totals.extras += group->images().size() - 1;
        totals.reclaimableBytes += group->reclaimableBytes();
        ++totals.ofKind[std::size_t(group->kind())];
    }
    return totals;
}

bool SimilarImagesSession::hasLooserGroups() const {
    // Starts one past the current level: at index 1 it looks from index 2 on. At the last level
    // nothing is left to look at, and the answer is no.
    const auto looser = std::span(*groupsByLevel_).subspan(std::size_t(level()) + 1);
    return std::ranges::any_of(looser, [](const SimilarGroups& groups) { return !groups.empty(); });
}

/// A kind without groups has no row to choose another one by.
void SimilarImagesSession::showFilledFilter() {
    if (totals->count(filter()) == 0) setFilter(std::nullopt);
}

// The selected group and photo

void SimilarImagesSession::selectGroup(std::optional<std::string> id) {
    // The same group again keeps the selected photo; another group drops it.
    if (id == *selectedGroupID_) return;
    selectedGroupID_ = std::move(id);
    selectedImageID = std::nullopt;
}

void SimilarImagesSession::selectFirstGroup() {
    selectGroup(visibleGroups->empty() ? std::nullopt : std::optional(visibleGroups->front()->id()));
}

/// The one that holds a photo of a group that another level had.
void SimilarImagesSession::selectGroupWith(const SimilarImageGroup* before) {
    // Photo numbers hold across the levels of a scan, so they link the old group to a new one. The
    // photos are tried in the old group's order, and the first that is still visible decides.
    if (before)
        for (const auto& image : before->images())
            for (const auto& group : *visibleGroups)
                for (const auto& other : group->images())
                    if (other->number == image->number) return selectGroup(group->id());
    selectFirstGroup();
}

std::shared_ptr<const SimilarImageGroup> SimilarImagesSession::findSelectedGroup() const {
    if (!*selectedGroupID_) return nullptr;
    const auto found =
        std::ranges::find(*visibleGroups, **selectedGroupID_, [](const auto& group) { return group->id(); });
    return found == visibleGroups->end() ? nullptr : *found;
}

void SimilarImagesSession::moveImageSelection(int offset) {
    const auto group = selectedGroup.get();
    if (!group) return;
    const auto& images = group->images();
    const auto selected =
        std::ranges::find_if(images, [&](const auto& image) { return image->id() == selectedImageID.get(); });
    // With no photo selected, any offset goes to the first. Otherwise the move stops at the ends:
    // in a group of five, index 3 and offset 4 give 7, which is cut to 4.
    const auto next = selected == images.end()
                          ? 0
                          : std::clamp<std::ptrdiff_t>(selected - images.begin() + offset, 0, std::ssize(images) - 1);
    selectedImageID = images[std::size_t(next)]->id();
}

void SimilarImagesSession::toggleQuickLook() {
    if (*quickLookPath) {
        quickLookPath = std::nullopt;
        return;
    }
    const auto group = selectedGroup.get();
    if (!group) return;
    // The selected photo may have left the group, and then the best one is shown instead.
    const bool isSelected =
        std::ranges::any_of(group->images(), [&](const auto& image) { return image->id() == selectedImageID.get(); });
    quickLook(isSelected ? **selectedImageID : group->bestImage().id());
}

void SimilarImagesSession::quickLook(const std::string& path) {
    selectedImageID = path;
    quickLookPath = path;
}

} // namespace norvale
