/*
 * Chooses a sentence by noun from constant tables and has it localized, with counts and names
 * filled in. The tables hold whole sentences for each noun, not a noun to insert, so each can be
 * translated by itself. Two functions do more: removedNames shortens a list of files, and
 * putBackOutcome decides which part of a report the user gets to read. Nothing here keeps state.
 */
#include "TrashTexts.h"

#include <Files/Path.h>
#include <Text/Lists.h>
#include <Text/Localized.h>

#include <string_view>

namespace norvale {

using mac::localized;

namespace {

/// One sentence for each noun.
struct Worded {
    // The tables below fill these by position, so their sentences must come in the order file,
    // item, copy.
    std::string_view file, item, copy;

    std::string_view operator[](TrashNoun noun) const {
        switch (noun) {
        case TrashNoun::file: return file;
        case TrashNoun::item: return item;
        case TrashNoun::copy: break;
        }
        return copy;
    }
};

// These English sentences are what `localized` receives, so rewording one here also changes the
// text that it is asked to translate.
constexpr Worded emptyHistoryTexts{
    "Files you move to the Trash here appear in this list. You can put them back while they are in the Trash.",
    "Items you move to the Trash here appear in this list. You can put them back while they are in the Trash.",
    "Copies you move to the Trash here appear in this list. You can put them back while they are in the Trash."};
constexpr Worded footerTexts{
    "Put Back moves the files back to where they were. After you empty the Trash, they can't be put back.",
    "Put Back moves the items back to where they were. After you empty the Trash, they can't be put back.",
    "Put Back moves the copies back to where they were. After you empty the Trash, they can't be put back."};
constexpr Worded partlyGoneTexts{"Some of these files are no longer in the Trash.",
                                 "Some of these items are no longer in the Trash.",
                                 "Some of these copies are no longer in the Trash."};
constexpr Worded helpTexts{"Moves the files back.", "Moves the items back.", "Moves the copies back."};
constexpr Worded partlyGoneHelpTexts{"Some files are no longer in the Trash.", "Some items are no longer in the Trash.",
                                     "Some copies are no longer in the Trash."};
// The first number is what came back, the second the total; putBackOutcome passes them in this
// order. The tables below take a single count.
constexpr Worded putBackTexts{"Put back %lld of %lld files.", "Put back %lld of %lld items.",
                              "Put back %lld of %lld copies."};
constexpr Worded dryRunTexts{"Dry run: %lld files would be moved", "Dry run: %lld items would be moved",
                             "Dry run: %lld copies would be moved"};
constexpr Worded movedTexts{"Moved %lld files to the Trash", "Moved %lld items to the Trash",
                            "Moved %lld copies to the Trash"};
constexpr Worded stoppedTexts{"Stopped. %lld checked files were not moved.",
                              "Stopped. %lld checked items were not moved.",
                              "Stopped. %lld checked copies were not moved."};

} // namespace

std::string TrashTexts::emptyHistory(TrashNoun noun) { return localized(emptyHistoryTexts[noun]); }
std::string TrashTexts::historyFooter(TrashNoun noun) { return localized(footerTexts[noun]); }
std::string TrashTexts::partlyGone(TrashNoun noun) { return localized(partlyGoneTexts[noun]); }
std::string TrashTexts::putBackHelp(TrashNoun noun) { return localized(helpTexts[noun]); }
std::string TrashTexts::putBackHelpWhenPartlyGone(TrashNoun noun) { return localized(partlyGoneHelpTexts[noun]); }
std::string TrashTexts::dryRun(TrashNoun noun, std::size_t count) { return localized(dryRunTexts[noun], count); }
std::string TrashTexts::moved(TrashNoun noun, std::size_t count) { return localized(movedTexts[noun], count); }
std::string TrashTexts::stopped(TrashNoun noun, std::int64_t count) { return localized(stoppedTexts[noun], count); }

std::string TrashTexts::unwritten() {
    return localized("Norvale couldn't write down how to put this back. Your disk may be full. Until it can, Put Back "
                     "works only while Norvale is open.");
}

// Names the first three files by the last part of their old paths. Five files give three names and
// "and 2 more"; exactly three give the names alone.
std::string TrashTexts::removedNames(const TrashRecord& record) {
    constexpr std::size_t shown = 3;
    std::vector<std::string> names;
    for (const TrashedItem& file : record.files)
        if (names.size() < shown) names.push_back(mac::lastComponent(file.original));
    auto text = mac::joinedTexts(names, ", ");
    // The subtraction is unsigned and would wrap around for fewer than three files, so it depends
    // on this condition.
    if (record.files.size() > shown) text += " " + localized("and %lld more", record.files.size() - shown);
    return text;
}

// Tells the most important thing only: what blocked the put back comes before single failures, and
// these before the plain count. A single blocked text stands alone; of three, the first is shown
// with "and 2 more". While anything is blocked, the number of restored files isn't mentioned.
std::string TrashTexts::putBackOutcome(TrashNoun noun, const TrashRestoreReport& report, std::size_t total) {
    if (report.blocked.size() == 1) return report.blocked.front();
    if (!report.blocked.empty())
        return localized("%@ (and %lld more)", report.blocked.front(), report.blocked.size() - 1);
    if (report.failed.empty()) return localized(putBackTexts[noun], report.restored.size(), total);
    // There is at least one failure here, as the line above has returned otherwise. With 3 of 5
    // files back and 2 failed, the text gives 3, 5 and 2, then the name and reason of the first
    // failure as an example for the rest.
    const auto& first = report.failed.front();
    return localized("Put back %lld of %lld; %lld could not be moved (%@: %@).", report.restored.size(), total,
                     report.failed.size(), first.name, first.reason);
}

} // namespace norvale
