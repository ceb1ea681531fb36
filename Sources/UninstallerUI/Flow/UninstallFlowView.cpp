#include "UninstallFlowView.h"

#include "FlowSheet.h"
#include "Notes.h"
#include "UninstallerTexts.h"

#include <CommonUI/ByteText.h>
#include <CommonUI/PillButtons.h>
#include <CommonUI/TrashRemovalViews.h>
#include <Text/Lists.h>
#include <Text/Localized.h>

namespace norvale {
namespace {

constexpr auto leading = HorizontalAlignment::leading;
constexpr Size sheetSize{480, 460};

/// An app in a list of the sheet, with a line about it.
View appLine(const InstalledApp& app, double iconSize, View detail, View trailing = {}) {
    return HStack{
        {.spacing = 10},
        fileIcon(app.path()).frame(iconSize, iconSize),
        VStack{{.alignment = leading, .spacing = 1}, Text(app.name).lineLimit(1), detail},
        Spacer(),
        trailing,
    };
}

struct ConfirmUninstallView {
    UninstallerSession& session;

    View body(Context&) const {
        const UninstallPlan plan = session.pendingPlan().value_or(UninstallPlan());
        const bool quitsApps = !session.pendingRunningNames().empty();
        return FlowSheet{
            .title = UninstallerTexts::confirmationTitle(plan),
            .list = VStack({.alignment = leading, .spacing = 10}, {ForEach(plan.jobs, &pathOf, jobRow)}),
            .notes = notes(plan),
            .buttons =
                HStack{
                    {.spacing = 10},
                    Spacer(),
                    cancelButton([&owner = session] { owner.cancelUninstall(); }),
                    vividDefaultButton(quitsApps ? localized("Quit and Move to Trash") : localized("Move to Trash"),
                                       [&owner = session] { owner.confirmUninstall(); })
                        .disabled(plan.jobs.empty()),
                },
        };
    }

    static const std::string& pathOf(const UninstallJob& job) { return job.app.path(); }

    static View jobRow(const UninstallJob& job) {
        return appLine(job.app, 28, Footnote{UninstallerTexts::jobDetail(job)},
                       Text(ByteText::string(UninstallerTexts::jobBytes(job)))
                           .monospacedDigits()
                           .foreground(Theme::textSecondary)
                           .fixedSize());
    }

    Children notes(const UninstallPlan& plan) const {
        const auto note = [](bool isShown, const char* symbol, const std::string& text, bool needsAttention = false) {
            return when(isShown, [&] { return SymbolNote{symbol, text, needsAttention}; });
        };
        const int staying = session.stayingItemCount();
        const auto& dockNames = session.pendingDockNames();
        const auto& running = session.pendingRunningNames();
        return {
            note(!plan.shared.empty(), "person.2",
                 localized("%lld shared files are moved only if all apps using them are removed.", plan.shared.size())),
            note(staying > 0, "lock",
                 localized("%lld related files stay because they can't be removed now.", staying)),
            note(plan.leftForFinderCount() > 0, "folder",
                 localized("Norvale can't move %lld items. After uninstalling, you move them to the Trash in Finder.",
                           plan.leftForFinderCount())),
            note(!dockNames.empty() && !session.access.needsFolderGrants(), "dock.rectangle",
                 localized("%@ will also be removed from the Dock. The Dock restarts briefly.",
                           joined(dockNames, ", "))),
            note(!running.empty(), "exclamationmark.triangle",
                 localized("Open apps will be asked to quit: %@.", joined(running, ", ")), true),
            Footnote{localized("Items go to the Trash. Right after uninstalling you can put everything back with Put "
                               "Back. Disk space is freed when you empty the Trash.")},
        };
    }
};

struct QuitWaitView {
    UninstallerSession& session;
    std::vector<std::string> names;

    View body(Context&) const {
        return VStack{
            {.spacing = 14},
            Spinner(32),
            Text(localized("Waiting for apps to quit…")).font(Font::title3.weighing(Weight::semibold)),
            Text(joined(names, ", ")),
            Footnote{localized("If an app doesn't quit, quit it yourself. If you continue without it, that app and its "
                               "files are left untouched.")},
            HStack{
                {.spacing = 10},
                cancelButton([&owner = session] { owner.cancelUninstall(); }),
                Button(localized("Continue Without Them"), [&owner = session] { owner.continueWithoutQuitting(); }),
            },
        }
            .multilineAlignment(HorizontalAlignment::center)
            .frame({.maxWidth = infinity, .maxHeight = infinity});
    }
};

struct RunningView {
    UninstallerSession& session;

    View body(Context&) const {
        const auto& [kind, names, done, total] = session.uninstallStage();
        return View(CountedProgressView{done, total, localized("Stops after the current app."),
                                        [&owner = session] { owner.cancelUninstall(); }})
            .frame({.maxWidth = infinity, .maxHeight = infinity});
    }
};

struct UninstallResultView {
    UninstallerSession& session;

    View body(Context&) const {
        if (!session.uninstallReport()) return {};
        const UninstallReport& report = *session.uninstallReport();
        const auto row = [isDryRun = report.dryRun](const AppUninstallOutcome& outcome) {
            return appLine(outcome.app, 24, Footnote{outcomeLine(outcome, isDryRun), !outcome.bundleRemoved()});
        };
        return FlowSheet{
            .title = UninstallerTexts::resultTitle(report),
            .summary = localized("%@ · %lld of %lld apps", ByteText::string(report.freedBytes()),
                                 report.removedAppCount(), report.apps.size()),
            .list = VStack({.alignment = leading, .spacing = 10}, {ForEach(report.apps, &pathOf, row)}),
            .notes = notes(report),
            .buttons = ResultButtons{session, report.dryRun, session.lastRecord(), session.lastRestoreReport(),
                                     [&owner = session] { owner.dismissUninstallResult(); }},
        };
    }

    static const std::string& pathOf(const AppUninstallOutcome& outcome) { return outcome.app.path(); }

    Children notes(const UninstallReport& report) const {
        const RestoreReport* restored = session.lastRestoreReport();
        return {
            FinderStepNotice{report.finderURLs},
            when(report.wasCancelled,
                 [] { return Text(localized("Stopped before all apps were removed.")).font(Font::callout); }),
            when(report.problemCount() > 0,
                 [] { return Footnote{localized("Skipped items and their reasons are listed in deletions.log.")}; }),
            ServiceStopSummary{report.services},
            DockSummary{report.dockRemoved, report.dockLeft},
            when(restored != nullptr, [&] { return RestoreResultText{*restored, true}; }),
            when(!restored && !report.dryRun,
                 [] { return Footnote{localized("Disk space is freed when you empty the Trash.")}; }),
        };
    }
};

View stageView(UninstallerSession& session) {
    const UninstallStage& stage = session.uninstallStage();
    switch (stage.kind) {
    case UninstallStage::none: return {};
    case UninstallStage::confirming: return ConfirmUninstallView{session};
    case UninstallStage::stopping: return waitingView(localized("Stopping background services…"));
    case UninstallStage::quitting: return QuitWaitView{session, stage.openApps};
    case UninstallStage::running: return RunningView{session};
    case UninstallStage::finished: return UninstallResultView{session};
    }
    return {};
}

} // namespace

View UninstallFlowView::body(Context&) const {
    return stageView(session)
        .id(static_cast<int>(session.uninstallStage().kind))
        .foreground(Theme::textPrimary)
        .padding(20)
        .frame(sheetSize.width, sheetSize.height);
}

} // namespace norvale
