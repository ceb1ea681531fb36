/*
 * Builds the head of the results from the session's phase, progress and totals, and hands what the
 * user does there back to the session. The controls hold no state of their own here: the search
 * text is a binding, and the other actions call the session, whose changed state then feeds the
 * next build.
 */
#include "DuplicatesHeader.h"

#include "DuplicatesTexts.h"

#include <CommonUI/ExportMenu.h>
#include <CommonUI/MinimumSizeMenu.h>
#include <CommonUI/ModuleHeader.h>
#include <CommonUI/ModuleSearchField.h>
#include <CommonUI/ScanPlaceMenu.h>
#include <Text/Localized.h>

namespace norvale {

namespace {

using Phase = DuplicatesSession::Phase;

std::string summary(const DuplicatesSession& session) {
    // No place may be selected, and then the name stays empty instead of a null pointer being
    // read.
    const ScanLocation* selected = session.places.selected();
    const std::string place = selected ? selected->name : "";
    if (session.phase() == Phase::scanning) return localized("Searching %@…", place);
    if (session.phase() != Phase::loaded) return place;
    // The empty filter is the key for all files, and filterTotals() puts it in even without
    // groups, so at() finds it. The bytes therefore cover all groups left, while the shown count
    // follows the filter and the search text.
    return DuplicatesTexts::summary({.shown = session.visibleRows->size(),
                                     .found = session.rows->size(),
                                     .freeableBytes = session.totals->at({}).bytes,
                                     .place = place});
}

} // namespace

View DuplicatesHeader::body(Context&) const {
    auto& shared = session;
    const bool isBusy = session.phase() == Phase::scanning;
    const Binding<std::string> searchText([&shared] { return shared.searchText(); },
                                          [&shared](std::string text) { shared.setSearchText(std::move(text)); });
    return ModuleHeader{
        .title = localized("Duplicates"),
        .summary = summary(session),
        .scan = ModuleScan{.isBusy = isBusy,
                           .progress = session.progress().fraction(),
                           .isEnabled = session.places.selected() != nullptr,
                           .help = localized("Searches again for duplicate files."),
                           .action = [&shared] { shared.startScan(); }},
        .controls =
            HStack{
                {.spacing = 10},
                View(ScanPlaceMenu{session.places}).disabled(isBusy),
                View(DuplicatesSizePicker{session}).disabled(isBusy),
                ModuleSearchField{searchText, localized("Search")},
            },
        .actions = ExportMenu{.formats = {ExportFormat::csv, ExportFormat::rtf},
                              .disabled = session.phase() != Phase::loaded || session.visibleRows->empty(),
                              .help = localized("Save the groups shown as a spreadsheet (CSV) or a document (RTF)"),
                              .exportAs = [&shared](ExportFormat format) { shared.exportAs(format); }},
    };
}

View DuplicatesSizePicker::body(Context&) const {
    // A new size goes through setMinimumSize(), which searches again unless the session is idle.
    return MinimumSizeMenu{session.minimumSize(), localized("Compare files larger than this"),
                           [&shared = session](std::int64_t bytes) { shared.setMinimumSize(bytes); }};
}

} // namespace norvale
