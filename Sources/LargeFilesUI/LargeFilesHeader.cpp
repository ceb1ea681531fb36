/*
 * Builds the head of the results from the session: the summary, the button to search again, the
 * choice of place and size, the search field and the export menu. It keeps no state of its own,
 * and the session's phase decides what the summary says and which controls can be used.
 */
#include "LargeFilesHeader.h"

#include "LargeFilesTexts.h"

#include <CommonUI/ExportMenu.h>
#include <CommonUI/MinimumSizeMenu.h>
#include <CommonUI/ModuleHeader.h>
#include <CommonUI/ModuleSearchField.h>
#include <CommonUI/ScanPlaceMenu.h>
#include <Text/Localized.h>

namespace norvale {

namespace {

using Phase = LargeFilesSession::Phase;

std::string summary(const LargeFilesSession& session) {
    const ScanLocation* selected = session.places.selected();
    const std::string place = selected ? selected->name : "";
    // Only the loaded phase is sure to have a scan, so the other phases must return before its
    // counts are read.
    if (session.phase() == Phase::failed) return place;
    if (session.phase() != Phase::loaded) return localized("Searching %@…", place);
    return LargeFilesTexts::summary({.shown = session.rows->size(),
                                     .found = session.scan()->files.size(),
                                     .minimumSize = session.scan()->minimumSize,
                                     .bytes = session.scan()->totalAllocatedBytes,
                                     .place = place});
}

} // namespace

View LargeFilesHeader::body(Context&) const {
    // Blocks the choice of place during a search. The size stays open to change, as a new size
    // cancels the running search and begins another.
    const bool isBusy = session.phase() == Phase::scanning;
    auto& shared = session;
    // The export names no paths, so it saves all the rows shown, whatever is selected.
    return ModuleHeader{
        .title = localized("Big & Forgotten"),
        .summary = summary(session),
        .scan = ModuleScan{.isBusy = isBusy,
                           .help = localized("Searches again for big and forgotten files."),
                           .action = [&shared] { shared.startScan(); }},
        .controls =
            HStack{
                {.spacing = 10},
                View(ScanPlaceMenu{session.places}).disabled(isBusy),
                LargeFilesSizePicker{session},
                ModuleSearchField{session.searchText, localized("Search")},
            },
        .actions = ExportMenu{.formats = {ExportFormat::csv, ExportFormat::rtf},
                              .disabled = session.phase() != Phase::loaded || session.rows->empty(),
                              .help = localized("Save the files shown as a spreadsheet (CSV) or a document (RTF)"),
                              .exportAs = [&shared](ExportFormat format) { shared.exportAs(format); }},
    };
}

// On the start screen a new size is only kept for the next search; in the other phases it begins
// one at once.
View LargeFilesSizePicker::body(Context&) const {
    return MinimumSizeMenu{session.minimumSize(), localized("Show files larger than this"),
                           [&shared = session](std::int64_t bytes) { shared.setMinimumSize(bytes); }};
}

} // namespace norvale
