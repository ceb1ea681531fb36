/*
 * Builds the last page of an uninstall from the result the session holds: a row for each app, the
 * notes that fit this outcome, and the buttons. The record's id is the key into the history, which
 * tells whether the record is unwritten and how a put back went. So a put back changes the notes
 * while the result itself stays as it was.
 */
#include "UninstallResultView.h"

#include "FlowSheet.h"
#include "Notes.h"
#include "UninstallerTexts.h"

#include <CommonUI/ByteText.h>
#include <SectionKit/TrashTexts.h>
#include <Text/Localized.h>

#include <algorithm>

namespace norvale {
namespace {

const std::string& pathOf(const AppUninstallOutcome& outcome) { return outcome.app.path(); }

// `restored` is null until a put back of this record has ended, but a blocked one leaves a report,
// too. The hint about emptying the Trash therefore goes after the first attempt. A dry run doesn't
// get it either.
Children notes(const UninstallReport& report, bool isUnwritten, const RestoreReport* restored) {
    // Only a returned bundle counts. If nothing but support files came back, the tiles left in the
    // Dock are still listed.
    const bool isAppBack = restored && std::ranges::any_of(restored->restored, &RestoreEntry::isBundle);
    return {
        when(isUnwritten, [] { return Footnote{TrashTexts::unwritten(), true}; }),
        FinderStepNotice{report.finderURLs, restored},
        when(report.wasCancelled,
             [] { return Text(localized("Stopped before all apps were removed.")).font(Font::callout); }),
        when(report.problemCount() > 0,
             [] { return Footnote{localized("Skipped items and their reasons are listed in deletions.log.")}; }),
        ServiceStopSummary{report.services},
        DockSummary{report.dockRemoved, isAppBack ? std::vector<std::string>() : report.dockLeft},
        when(restored != nullptr, [&] { return RestoreResultText{*restored, true}; }),
        when(!restored && !report.dryRun,
             [] { return Footnote{localized("Disk space is freed when you empty the Trash.")}; }),
    };
}

} // namespace

View UninstallResultView::body(Context&) const {
    if (!session.uninstall.result()) return {};
    const auto& [report, recordID] = *session.uninstall.result();
    // Copies the flag, so that the row holds no reference to the report.
    const auto row = [isDryRun = report.dryRun](const AppUninstallOutcome& outcome) {
        return appLine(outcome.app.name, fileIcon(outcome.app.path()).frame(24, 24),
                       Footnote{outcomeLine(outcome, isDryRun), !outcome.bundleRemoved()});
    };
    return FlowSheet{
        .title = UninstallerTexts::resultTitle(report),
        .summary = localized("%@ · %lld of %lld apps", ByteText::string(report.freedBytes()), report.removedAppCount(),
                             report.apps.size()),
        .rows = ForEach(report.apps, &pathOf, row),
        .notes = notes(report, session.history.isUnwritten(recordID), session.history.restoreReport(recordID)),
        .buttons = ResultButtons{.history = session.history,
                                 .recordID = recordID,
                                 .putBackHelp = localized("Moves the app and its files back from the Trash to "
                                                          "where they were."),
                                 .isDryRun = report.dryRun,
                                 .done = [&owner = session] { owner.closeUninstallResult(); }},
    };
}

} // namespace norvale
