/*
 * Builds the sheet for a removal of leftovers, with one view for each stage of the flow. The
 * question lists the chosen groups and says what Finder must move and what stays; its buttons call
 * cancel() or confirm() on the flow. While the removal runs there is a waiting view without
 * buttons, and afterwards the result view joins the report with what the history knows about the
 * same removal. Its closing button goes through the session, not straight to the flow.
 */
#include "LeftoverFlowView.h"

#include "FlowSheet.h"
#include "Notes.h"
#include "UninstallerTexts.h"

#include <CommonUI/BoundedScroll.h>
#include <CommonUI/ByteText.h>
#include <CommonUI/PillButtons.h>
#include <SectionKit/TrashTexts.h>
#include <Text/Localized.h>

namespace norvale {
namespace {

constexpr auto leading = HorizontalAlignment::leading;

// Holds its own copy of the group, as the list it comes from is a temporary result of
// choices.groups().
struct GroupLine {
    LeftoverGroup group;
    std::int64_t bytes;

    View body(Context&) const {
        const bool isRecent = group.isRecent(now());
        // The parts are appended in a fixed order, for example "4 files · used recently" and then
        // the related app's text. Either of the last two also makes the footnote stand out.
        std::string detail = localized("%lld files", group.items.size());
        if (isRecent) detail += " · " + localized("used recently");
        if (group.relatedApp) detail += " · " + *group.relatedApp;
        return HStack{
            {},
            VStack{
                {.alignment = leading, .spacing = 1},
                Text(group.id).lineLimit(1).truncation(Truncation::middle),
                Footnote{detail, isRecent || group.relatedApp},
            },
            Spacer(),
            Text(ByteText::string(bytes)).monospacedDigits().foreground(Theme::textSecondary).fixedSize(),
        };
    }
};

struct ConfirmLeftoversView {
    UninstallerSession& session;

    View body(Context&) const {
        const LeftoverChoices& choices = session.leftoverChoices;
        // Read once for the whole body, so the title's count, the list and the state of the button
        // agree with each other.
        const auto groups = choices.groups();
        const auto line = [&](const LeftoverGroup& group) {
            return GroupLine{group, session.scan.findings().groupBytes(group)};
        };
        // Two different remainders: files that the user has to move in Finder, and files that
        // can't go at all. With 0 the note in question is left out.
        const int forFinder = choices.finderItemCount(), staying = choices.stayingItemCount();
        return VStack{
            {.alignment = leading, .spacing = 14},
            sheetTitle(localized("Move %lld leftovers to the Trash?", groups.size())),
            BoundedScroll{240,
                          VStack({.alignment = leading, .spacing = 8}, {ForEach(groups, &LeftoverGroup::id, line)})},
            when(forFinder > 0,
                 [&] {
                     return SymbolNote{"folder", localized("Norvale can't move %lld files. After removing, you move "
                                                           "them to the Trash in Finder.",
                                                           forFinder)};
                 }),
            when(staying > 0,
                 [&] {
                     return SymbolNote{"lock",
                                       localized("%lld files stay because they can't be removed now.", staying)};
                 }),
            Footnote{localized("Items go to the Trash. You can put them back from Recently Uninstalled. Disk space is "
                               "freed when you empty the Trash.")},
            HStack{
                {.spacing = 10},
                Spacer(),
                cancelButton([&removal = session.leftoverRemoval] { removal.cancel(); }),
                vividDefaultButton(localized("Move to Trash"),
                                   [&removal = session.leftoverRemoval] { removal.confirm(); })
                    .disabled(groups.empty()),
            },
        };
    }
};

// Shows the report as it was at the end of the removal, and beside it the state of the history,
// which can still change while the sheet is open, as when the files are put back.
struct LeftoverResultView {
    UninstallerSession& session;

    View body(Context&) const {
        // The next line dereferences the result, so without one the view stays empty.
        if (!session.leftoverRemoval.result()) return {};
        const auto& [report, recordID] = *session.leftoverRemoval.result();
        // Null if the removal has no entry in the history, or if nobody has tried to put it back
        // yet. The Finder notice, the restore text and the hint about disk space all depend on it.
        const RestoreReport* restored = session.history.restoreReport(recordID);
        return VStack{
            {.alignment = leading, .spacing = 14},
            sheetTitle(UninstallerTexts::resultTitle(report)),
            Text(localized("%@ · %lld of %lld files", ByteText::string(report.freedBytes()), report.handledCount(),
                           report.outcomes.size()))
                .monospacedDigits()
                .foreground(Theme::textSecondary),
            when(session.history.isUnwritten(recordID), [] { return Footnote{TrashTexts::unwritten(), true}; }),
            FinderStepNotice{report.finderURLs, restored},
            when(report.problemCount() > 0,
                 [&] {
                     // Says how many files had problems and leaves the single reasons to the log.
                     // With a count of 0 the line is absent.
                     return Footnote{
                         localized("%lld files were skipped. Details are in deletions.log.", report.problemCount()),
                         true};
                 }),
            ServiceStopSummary{report.services},
            when(restored != nullptr, [&] { return RestoreResultText{*restored, true}; }),
            when(!restored && !report.dryRun,
                 [] { return Footnote{localized("Disk space is freed when you empty the Trash.")}; }),
            ResultButtons{.history = session.history,
                          .recordID = recordID,
                          .putBackHelp = localized("Moves the files back from the Trash to where they were."),
                          .isDryRun = report.dryRun,
                          .done = [&owner = session] { owner.closeLeftoverResult(); }},
        };
    }
};

// The switch has no default, so a compiler that checks enums can warn when a stage is added and
// not handled here.
View stageView(UninstallerSession& session) {
    switch (session.leftoverRemoval.stage()) {
    case LeftoverStage::none: return {};
    case LeftoverStage::confirming: return ConfirmLeftoversView{session};
    case LeftoverStage::running: return waitingView(localized("Moving to Trash…"));
    case LeftoverStage::finished: return LeftoverResultView{session};
    }
    // Reached just for a value outside the enum; without it the function could end without
    // returning a view.
    return {};
}

} // namespace

View LeftoverFlowView::body(Context&) const {
    // The stage serves as the view's identity, so each step is built anew and takes over no state
    // from the one before, such as a scroll position.
    return stageView(session)
        .id(static_cast<int>(session.leftoverRemoval.stage()))
        .foreground(Theme::textPrimary)
        .padding(20)
        .frame({.width = 480});
}

} // namespace norvale
