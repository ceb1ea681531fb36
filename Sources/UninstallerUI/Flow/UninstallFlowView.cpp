/*
 * Picks the page of the uninstall sheet that fits the current stage and puts it in a frame of
 * fixed size. The pages send clicks to UninstallFlow, which changes the stage, and the next page
 * follows from that; no page opens another by itself.
 */
#include "UninstallFlowView.h"

#include "ConfirmUninstallView.h"
#include "FlowSheet.h"
#include "Notes.h"
#include "UninstallResultView.h"

#include <CommonUI/TrashRemovalViews.h>
#include <Text/Lists.h>
#include <Text/Localized.h>

namespace norvale {
namespace {

// The same for all pages, so the sheet doesn't jump between stages. The padding of 20 lies within
// it and leaves 440 by 420 for a page.
constexpr Size sheetSize{480, 460};

struct QuitWaitView {
    UninstallFlow& uninstall;

    View body(Context&) const {
        // The names come from the stage, not from the question, so they are those the run reports.
        // Cancel gives up the uninstall, while the other button merely ends the waiting.
        return VStack{
            {.spacing = 14},
            Spinner(32),
            Text(localized("Waiting for apps to quit…")).font(Font::title3.weighing(Weight::semibold)),
            Text(joinedTexts(uninstall.stage().openApps, ", ")),
            Footnote{localized("If an app doesn't quit, quit it yourself. If you continue without it, that app and its "
                               "files are left untouched.")},
            HStack{
                {.spacing = 10},
                cancelButton([&owner = uninstall] { owner.cancel(); }),
                Button(localized("Continue Without Them"), [&owner = uninstall] { owner.continueWithoutQuitting(); }),
            },
        }
            .multilineAlignment(HorizontalAlignment::center)
            .frame({.maxWidth = infinity, .maxHeight = infinity});
    }
};

struct RunningView {
    UninstallFlow& uninstall;

    View body(Context&) const {
        // Bound by position: a field added to or moved within UninstallStage has to be followed
        // here.
        const auto& [kind, names, done, total] = uninstall.stage();
        // Cancelling leaves this page up until the run has returned.
        return View(CountedProgressView{done, total, localized("Stops after the current app."),
                                        [&owner = uninstall] { owner.cancel(); }})
            .frame({.maxWidth = infinity, .maxHeight = infinity});
    }
};

View stageView(UninstallerSession& session) {
    // Without a default, compilers can warn when a new stage has no page.
    switch (session.uninstall.stage().kind) {
    case UninstallStage::none: return {};
    case UninstallStage::confirming: return ConfirmUninstallView{session};
    case UninstallStage::stopping: return waitingView(localized("Stopping background services…"));
    case UninstallStage::quitting: return QuitWaitView{session.uninstall};
    case UninstallStage::running: return RunningView{session.uninstall};
    case UninstallStage::finished: return UninstallResultView{session};
    }
    return {};
}

} // namespace

View UninstallFlowView::body(Context&) const {
    return stageView(session)
        .id(static_cast<int>(session.uninstall.stage().kind))
        .foreground(Theme::textPrimary)
        .padding(20)
        .frame(sheetSize.width, sheetSize.height);
}

} // namespace norvale
