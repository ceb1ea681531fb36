/*
 * Builds the sentences of the screen from scans, rows and counts. Each function gets all it needs
 * as arguments and keeps no state, so the same input gives the same text in the same language.
 * Sizes go through ByteText and wording through localized. Row texts depend on the row's kind, and
 * a kind with nothing to tell gives an empty string.
 */
#include "SpaceLensTexts.h"

#include <AccessKit/PrivacyProtectedFolders.h>
#include <CommonUI/ByteText.h>
#include <SafeDelete/SpaceLensLock.h>
#include <Text/Localized.h>
#include <Text/Numbers.h>

namespace norvale {

using mac::localized;

std::string SpaceLensTexts::mapping(const std::string& place, const std::optional<ScanProgress>& progress) {
    const std::string text = localized("Mapping %@", place);
    // Before the first progress there are no numbers, so the line ends in an ellipsis.
    if (!progress) return text + "…";
    return localized("%@ · %lld files · %@", text, progress->filesScanned, ByteText::string(progress->allocatedBytes));
}

std::string SpaceLensTexts::measured(const ScanProgress& progress) {
    return localized("%@ files · %@", mac::grouped(progress.filesScanned), ByteText::string(progress.allocatedBytes));
}

std::string SpaceLensTexts::summary(const SpaceLensScan& scan) {
    return localized("%@ in %@ files · %@", ByteText::string(scan.scannedBytes()),
                     mac::grouped(scan.tree->directoryTotals(DiskTree::root).fileCount), scan.location.name);
}

std::string SpaceLensTexts::totals(const DiskTree& tree, DiskTree::Directory folder) {
    const SizeTotals totals = tree.directoryTotals(folder);
    return localized("%@ · %@ files", ByteText::string(totals.allocatedBytes), mac::grouped(totals.fileCount));
}

std::string SpaceLensTexts::firstGrant(const std::string& place) {
    return localized("The first time, Norvale asks for access to “%@”.", place);
}

std::string SpaceLensTexts::needsAccess(const ScanLocation* place) {
    // No place selected gives no text; home has its own sentence, as it is not chosen by name in a
    // window.
    if (!place) return {};
    if (place->kind == ScanLocation::Kind::home)
        return localized("To see what takes up space in your Home folder, Norvale needs access to it.");
    return localized("To see what takes up space on “%@”, Norvale needs access to it. Select “%@” in the next window "
                     "and click Grant Access.",
                     place->name, place->name);
}

std::optional<std::string> SpaceLensTexts::notMeasured(const SpaceLensScan& scan, const AccessStore& access) {
    const auto protectedOnes =
        PrivacyProtectedFolders::notScannedMessage(scan.tree->privacySkips(), access.homeDirectory);
    // With full access granted, the advice at the end would be pointless, so only the message on
    // protected folders is left, if there is one.
    if (access.fullDiskAccess() == FullDiskAccessState::granted) return protectedOnes;
    const auto count = scan.unreadableCount();
    if (!protectedOnes && count == 0) return std::nullopt;
    // Up to three sentences, each of the first two bringing its own space. With 3 unreadable
    // folders and no protected ones: "3 folders could not be read, so their size is missing. With
    // Full Disk Access Norvale can measure them."
    return (protectedOnes ? *protectedOnes + " " : "") +
           (count > 0 ? localized("%lld folders could not be read, so their size is missing.", count) + " " : "") +
           localized("With Full Disk Access Norvale can measure them.");
}

// One source for this name, so the outline and the exported table call it the same.
std::string SpaceLensTexts::systemAndUnreadable() { return localized("System & unreadable"); }

std::string SpaceLensTexts::name(const SpaceRow& row, const SpaceMap& map) {
    if (auto item = row.selection()) return map.tree().itemName(item->item);
    if (row.kind == SpaceRow::Kind::unscanned) return systemAndUnreadable();
    // What is left is a group, and its folder must still have one in this map, as smaller is
    // dereferenced unchecked.
    return smallerItems(map.folder(row.parent).smaller->count);
}

namespace {

// Pairs a state with its text. The text is kept untranslated and goes through localized when
// status picks it.
struct DirectoryStatus {
    DirectoryState state;
    std::string_view text;
};

/// The first that holds is shown.
constexpr DirectoryStatus directoryStatuses[] = {
    {DirectoryState::privacyProtected, "Protected by macOS"},
    {DirectoryState::unreadable, "Not readable"},
    {DirectoryState::mountPoint, "Another disk"},
    {DirectoryState::dataless, "In the cloud"},
    {DirectoryState::skippedByRule, "Counted through its other paths"},
};

} // namespace

// One status at most. A file that is both in the cloud and a hard link counted elsewhere is shown
// as in the cloud. For a folder the order of directoryStatuses decides: protected and unreadable
// gives "Protected by macOS".
std::string SpaceLensTexts::status(const SpaceRow& row, const DiskTree& tree) {
    if (row.kind == SpaceRow::Kind::file) {
        const FileState state = tree.fileState({row.index});
        if (state.contains(FileState::dataless)) return localized("In the cloud");
        if (state.contains(FileState::countedElsewhere)) return localized("Hard link, counted elsewhere");
    }
    if (row.kind == SpaceRow::Kind::directory)
        for (const auto& [state, text] : directoryStatuses)
            if (tree.directoryState({row.index}).contains(state)) return localized(text);
    return {};
}

// A folder counts the files in its whole subtree, a group counts its items. A file or unscanned
// space has no number to show.
std::string SpaceLensTexts::files(const SpaceRow& row, const SpaceMap& map) {
    if (row.kind == SpaceRow::Kind::directory) return mac::grouped(map.tree().directoryTotals({row.index}).fileCount);
    if (row.kind == SpaceRow::Kind::smaller) return localized("%lld items", map.folder(row.parent).smaller->count);
    return {};
}

std::string SpaceLensTexts::help(const SpaceRow& row, const DiskTree& tree) {
    if (row.kind == SpaceRow::Kind::unscanned)
        return localized("Used space that is not in the list: other system volumes (Preboot, VM), files only macOS "
                         "itself can read, folders macOS protects when Norvale has no Full Disk Access, and file "
                         "system data. It includes purgeable space that macOS frees when needed.");
    if (row.kind != SpaceRow::Kind::directory) return {};
    // Protection is checked first, because it explains the folder better than a count of
    // unreadable ones inside.
    if (tree.directoryState({row.index}).contains(DirectoryState::privacyProtected))
        return message(SpaceLensLock::privacyProtected);
    // Counts the whole subtree, so a folder that can be read itself still tells of unreadable ones
    // deep inside.
    const auto count = tree.subtreeUnreadableCount({row.index});
    if (count < 1) return {};
    return localized("%lld folders inside could not be read; their size is not included.", count);
}

std::string SpaceLensTexts::fileCount(std::int64_t count) { return localized("%@ files", mac::grouped(count)); }
std::string SpaceLensTexts::smallerItems(std::int64_t count) { return localized("%lld smaller items", count); }

std::string SpaceLensTexts::share(std::int64_t bytes, std::int64_t total) {
    // A total of zero gives 0% instead of a division by zero. Otherwise 45 of 1000 bytes is 0.045,
    // shown with one decimal as 4.5%.
    const double fraction = total < 1 ? 0 : static_cast<double>(bytes) / static_cast<double>(total);
    return ByteText::string(bytes) + " · " + mac::percent(fraction, 1);
}

std::string SpaceLensTexts::found(const std::optional<SpaceSearchResult>& result, const std::string& place) {
    // No result means that the search is still running; a search that found nothing has a result
    // with a count of 0.
    if (!result) return localized("Searching…");
    // The search may keep fewer matches than it counted. With 500 kept of 1842 the text says so
    // and suggests typing more; with 12 of 12 it gives just the count.
    if (std::ssize(result->matches) < result->totalCount)
        return localized("Showing the largest %lld of %lld items in %@. Type more to narrow the search.",
                         result->matches.size(), result->totalCount, place);
    return localized("%lld items in %@", result->totalCount, place);
}

std::string SpaceLensTexts::checked(std::size_t count, std::int64_t bytes) {
    // With nothing checked, the line tells what checking is for instead of showing a zero.
    if (count == 0) return localized("Check items to move them to the Trash");
    return localized("%lld items checked · %@", count, ByteText::string(bytes));
}

} // namespace norvale
