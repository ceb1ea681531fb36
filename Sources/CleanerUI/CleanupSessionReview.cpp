/*
 * Handles what the user selects, above all in the review of one category by owner. Opening a
 * category builds its owners and replaces the selection with its safe items; presets and owner
 * boxes then change that selection section by section. The selection is one set of item numbers
 * for all categories, which the results, the review and the clean share. The log lines are written
 * after a change, as their totals are read from the current selection.
 */
#include "CleanupSession.h"

#include <CleanupEngine/Log.h>
#include <Data/CaseNames.h>
#include <SectionKit/TableExporter.h>
#include <Text/Lists.h>
#include <Text/Localized.h>

#include <fmt/format.h>

#include "ReviewExport.h"

namespace norvale {

void CleanupSession::toggle(const ItemList& items) {
    // A partly selected list counts as not selected: with 2 of 5 items selected, the first call
    // selects all 5 and the next clears them.
    const bool wereAllSelected = selection().stateOf(items) == SelectionState::all;
    selection_.edit([&](ItemSelection& selection) { selection.set(items, !wereAllSelected); });
}

std::vector<std::string> CleanupSession::criticalSelectionTitles() const {
    std::vector<std::string> titles;
    // Looks at all categories, not just the open one, because a clean removes whatever is selected
    // anywhere.
    for (const ReviewCategory& category : findings()->categories())
        for (const ReviewSection& section : category.sections)
            if (section.group->rule.risk == CleanupRule::Risk::critical && selection().countIn(section.items) > 0)
                titles.push_back(mac::localized(section.group->rule.title));
    return titles;
}

bool CleanupSession::selectsTrash() const {
    return std::ranges::any_of(*findings()->allItems(), [&](ItemNumber number) {
        return selection().contains(number) && findings()->item(number).isInTrash();
    });
}

void CleanupSession::openReview(const std::string& categoryID) {
    // Comes before the phase change, so the review has its owners and selection when it appears.
    selectReviewCategory(categoryID);
    phase_ = Phase::review;
}

void CleanupSession::leaveReview() {
    // Only the summary line goes; the selection made in the review still holds on the results
    // screen.
    showsCleanSummary_ = false;
    phase_ = Phase::results;
}

void CleanupSession::selectReviewCategory(const std::string& categoryID) {
    const auto& categories = findings()->categories();
    // Leaves the session as it was, and keeps front() below from being called on an empty list.
    if (categories.empty()) return;
    const ReviewCategory* named = findings()->category(categoryID);
    const ReviewCategory& category = named ? *named : categories.front();

    reviewCategoryID_ = category.id;
    // The namespace is needed: inside the class, the plain name finds the member function, which
    // takes no arguments.
    reviewOwners_ = norvale::reviewOwners(*findings(), category.sections);
    reviewOwnerID = reviewOwners().empty() ? std::nullopt : std::optional(reviewOwners().front().id);
    // Starting from an empty selection also drops what was selected in other categories, where the
    // review wouldn't show it.
    ItemSelection safe(findings()->allItems()->size());
    apply(SelectionPreset::safe, category.sections, safe);
    selection_ = std::move(safe);

    Log::cleanup.info(fmt::format("Cleaner review: open {}, safe selection={} of {} items", category.id,
                                  selectedTotalBytes(), selection().count()));
    logReviewOwners();
}

// Changes only items in this owner's sections; the selection elsewhere stays.
void CleanupSession::applyPreset(SelectionPreset preset, const ReviewOwner& owner) {
    selection_.edit([&](ItemSelection& selection) { apply(preset, owner.sections, selection); });
    logOwnerSelection(owner, fmt::format("set to {}", mac::caseName(preset)));
}

void CleanupSession::applyCategoryPreset(SelectionPreset preset) {
    selection_.edit([&](ItemSelection& selection) {
        // Reaches only the owners of the open category, and does nothing when there are none.
        for (const ReviewOwner& owner : reviewOwners())
            apply(preset, owner.sections, selection);
    });
    Log::cleanup.info(fmt::format("Cleaner review: {} category set to {}, total selected={} of {} items",
                                  reviewCategoryID().empty() ? "none" : reviewCategoryID(), mac::caseName(preset),
                                  selectedTotalBytes(), selection().count()));
}

bool CleanupSession::ownerMatches(SelectionPreset preset, const ReviewOwner& owner) const {
    return matches(preset, owner.sections, selection());
}

bool CleanupSession::categoryMatches(SelectionPreset preset) const {
    // Also true when there are no owners at all.
    return std::ranges::all_of(reviewOwners(), [&](const ReviewOwner& owner) { return ownerMatches(preset, owner); });
}

// Take an owner with 3 safe and 2 other items, none selected: the first toggle selects the 3 safe
// ones. Now all safe ones are selected, so the second clears all 5, including others the user had
// added.
void CleanupSession::toggleOwner(const ReviewOwner& owner) {
    const bool areSafeSelected = std::ranges::all_of(owner.sections, [&](const ReviewSection& section) {
        return !isSafe(*section.group) || selection().countIn(section.items) == section.items->size();
    });
    // An owner without safe items passes the first test at once. If one of its items is selected,
    // the toggle clears it; if none is, nothing changes, since the loop finds no safe section to
    // select.
    const bool clears = areSafeSelected && selection().countIn(owner.items) > 0;
    selection_.edit([&](ItemSelection& selection) {
        for (const ReviewSection& section : owner.sections)
            if (clears || isSafe(*section.group)) selection.set(section.items, !clears);
    });
    logOwnerSelection(owner, "box toggled");
}

void CleanupSession::exportReview(ExportFormat format) const {
    TableExporter::exportTable(reviewTable(*findings(), selection(), mac::now()), format,
                               TableExporter::datedName(mac::localized("Cleanup")));
}

void CleanupSession::logOwnerSelection(const ReviewOwner& owner, std::string_view change) const {
    Log::cleanup.info(fmt::format("Cleaner review: {} {}, owner selected={} of {}, total selected={}", owner.name,
                                  change, selectedBytes(owner.items), owner.freedBytes, selectedTotalBytes()));
}

void CleanupSession::logReviewOwners() const {
    // Keeps the log line short. The count in it is still that of all owners: with 40 of them it
    // says 40 and names 15.
    constexpr std::size_t namedCount = 15;
    std::vector<std::string> named;
    for (const ReviewOwner& owner : reviewOwners() | std::views::take(namedCount))
        named.push_back(owner.isLocked() ? owner.name + " (locked)"
                                         : fmt::format("{}={}{}", owner.name, owner.freedBytes,
                                                       owner.isNotInstalled ? " (not installed)" : ""));
    Log::cleanup.info(fmt::format("Cleaner review owners in {}: {} - {}", reviewCategoryID(), reviewOwners().size(),
                                  mac::joinedTexts(named, ", ")));
}

} // namespace norvale
