/*
 * Shows the uninstalls that can still be put back, a row for each record, with buttons to export
 * the list and to close the sheet. The views keep no state: records, notice, reports and the
 * running put back are all read from the history, and a click only calls into it. Opening the
 * sheet also prunes the history, so rows can go shortly after they appear.
 */
#include "HistoryView.h"

#include "FlowSheet.h"
#include "Notes.h"
#include "UninstallerTables.h"
#include "UninstallerTexts.h"

#include <CommonUI/BoundedScroll.h>
#include <CommonUI/ByteText.h>
#include <CommonUI/ExportMenu.h>
#include <CommonUI/PillButtons.h>
#include <CommonUI/PutBackNotice.h>
#include <CommonUI/ThemeLine.h>
#include <Text/Dates.h>
#include <Text/Localized.h>

#include <algorithm>

namespace norvale {
namespace {

constexpr auto leading = HorizontalAlignment::leading;

// Uses the bundle's place in the Trash, because the app is no longer at its old path. With several
// apps the first bundle found gives the icon, and a record without a bundle gets that of the
// Applications folder.
std::string iconPath(const UninstallRecord& record) {
    const auto bundle = std::ranges::find_if(record.entries, &RestoreEntry::isBundle);
    return bundle == record.entries.end() ? "/Applications" : bundle->trashed;
}

// Holds references into the history's own list, so a row is good only as long as that list isn't
// replaced.
struct HistoryRow {
    UninstallHistory& history;
    const UninstallRecord& record;

    View body(Context&) const {
        const RestoreReport* report = history.restoreReport(record.id);
        // Counts what the record still holds. If 35 of 37 items came back, the record is shortened
        // and the row says 2 items.
        const std::string details = shortDateAndTime(record.date) + " · " + ByteText::string(record.bytes) + " · " +
                                    localized("%lld items", record.entries.size());
        // The button copies the record, because the history replaces its list during a put back
        // and when pruning, and a reference could outlive its row. The spinner shows only at the
        // record being put back, but the buttons of all rows are disabled meanwhile, as the
        // history runs one put back at a time.
        return HStack{
            {.alignment = VerticalAlignment::top, .spacing = 10},
            fileIcon(iconPath(record)).frame(32, 32),
            VStack{
                {.alignment = leading, .spacing = 3},
                Text(UninstallerTexts::historyTitle(record)).lineLimit(2),
                View(Footnote{details}).monospacedDigits(),
                when(report != nullptr, [&] { return RestoreResultText{*report, false}; }),
            },
            Spacer(),
            when(history.restoringID() == record.id, [] { return Spinner(); }),
            Button(localized("Put Back"), [&owner = history, entry = record] { owner.putBack(entry); })
                .disabled(!record.canBePutBack() || history.isRestoring()),
        }
            .accessibility({.ownsControls = true});
    }
};

View list(UninstallHistory& history) {
    if (history.records().empty())
        return Text(localized("Apps you uninstall with Norvale appear here. You can put them back while they are in "
                              "the Trash."))
            .foreground(Theme::textSecondary)
            .fixedSize(false, true);
    const auto row = [&history](const UninstallRecord& record) {
        return VStack{{.alignment = leading, .spacing = 12}, HistoryRow{history, record}, ThemeLine{}};
    };
    return BoundedScroll{
        380, VStack({.alignment = leading, .spacing = 12}, {ForEach(history.records(), &UninstallRecord::id, row)})};
}

// Done is disabled during a put back, which keeps the sheet open until the outcome can be shown.
// Escape is bound to the same button.
View buttons(UninstallHistory& history, const std::function<void()>& close) {
    return HStack{
        {},
        ExportMenu{.formats = {ExportFormat::csv, ExportFormat::rtf},
                   .disabled = history.records().empty(),
                   .help = localized("Save this list as a spreadsheet (CSV) or a document (RTF)"),
                   .exportAs = [&history](ExportFormat format) { UninstallerTables::exportHistory(history, format); }},
        Spacer(),
        vividDefaultButton(localized("Done"), close)
            .keyboardShortcut(Key::escape, close)
            .disabled(history.isRestoring()),
    };
}

} // namespace

// The notice stands above the list because a record that came back completely is removed, and its
// row with it. A blocked put back sets no notice; its report shows in the row, which stays.
// Starting another put back clears the old notice.
View HistoryView::body(Context&) const {
    const RestoreReport* last = history.lastRestoreReport();
    return VStack{
        {.alignment = leading, .spacing = 14},
        sheetTitle(localized("Recently Uninstalled")),
        when(history.notice().has_value(), [&] { return PutBackNotice{*history.notice()}; }),
        when(last != nullptr, [&] { return PutBackRequests{*last}; }),
        list(history),
        Footnote{localized("Only uninstalls that are still in the Trash are listed. Put Back moves the app and its "
                           "files back to where they were.")},
        buttons(history, close),
    }
        .foreground(Theme::textPrimary)
        .padding(20)
        .frame({.width = 540})
        .onAppear([&owner = history] { owner.prune(); });
}

} // namespace norvale
