/*
 * Builds the page that asks before an uninstall: a row for each app, notes on side effects, and
 * the buttons that cancel or confirm. Its content comes from the Question that UninstallFlow::ask
 * stored, and confirm later runs the same stored plan, so what is listed here is what the run is
 * given.
 */
#include "ConfirmUninstallView.h"

#include "FlowSheet.h"
#include "Notes.h"
#include "UninstallerTexts.h"

#include <CommonUI/ByteText.h>
#include <CommonUI/PillButtons.h>
#include <Text/Lists.h>
#include <Text/Localized.h>

namespace norvale {
namespace {

// Identifies the rows by path, so two copies of an app with the same name remain two rows.
const std::string& pathOf(const UninstallJob& job) { return job.app.path(); }

View jobRow(const UninstallJob& job) {
    return appLine(job.app.name, fileIcon(job.app.path()).frame(28, 28), Footnote{UninstallerTexts::jobDetail(job)},
                   Text(ByteText::string(UninstallerTexts::jobBytes(job)))
                       .monospacedDigits()
                       .foreground(Theme::textSecondary)
                       .fixedSize());
}

// Collects the notes that apply, in a fixed order, and ends with the one on the Trash, which has
// no condition.
Children notes(const UninstallerSession& session) {
    // The condition governs what is shown, not what is computed: the text is an argument, so it is
    // built even for a hidden note and must cope with empty lists and a count of 0.
    const auto note = [](bool isShown, const char* symbol, const std::string& text, bool needsAttention = false) {
        return when(isShown, [&] { return SymbolNote{symbol, text, needsAttention}; });
    };
    const auto& [plan, openApps, dockNames] = session.uninstall.question();
    // This count is asked of the current choices while the page is drawn; the other notes rest on
    // the question as it was when asked.
    const int staying = session.appChoices.stayingItemCount();
    return {
        note(!plan.shared.empty(), "person.2",
             localized("%lld shared files are moved only if all apps using them are removed.", plan.shared.size())),
        note(staying > 0, "lock", localized("%lld related files stay because they can't be removed now.", staying)),
        note(plan.leftForFinderCount() > 0, "folder",
             localized("Norvale can't move %lld items. After uninstalling, you move them to the Trash in Finder.",
                       plan.leftForFinderCount())),
        note(!dockNames.empty() && !session.environment.access.needsFolderGrants(), "dock.rectangle",
             localized("%@ will also be removed from the Dock. The Dock restarts briefly.",
                       joinedTexts(dockNames, ", "))),
        note(!openApps.empty(), "exclamationmark.triangle",
             localized("Open apps will be asked to quit: %@.", joinedTexts(openApps, ", ")), true),
        Footnote{localized("Items go to the Trash. Right after uninstalling you can put everything back with Put "
                           "Back. Disk space is freed when you empty the Trash.")},
    };
}

} // namespace

View ConfirmUninstallView::body(Context&) const {
    // The names are bound by position, so the order of the fields in Question matters here. One
    // open app is enough to change the main button to "Quit and Move to Trash". With no jobs in
    // the plan the button is disabled, and cancelling is what remains.
    const auto& [plan, openApps, dockNames] = session.uninstall.question();
    return FlowSheet{
        .title = UninstallerTexts::confirmationTitle(plan),
        .rows = ForEach(plan.jobs, &pathOf, jobRow),
        .notes = notes(session),
        .buttons =
            HStack{
                {.spacing = 10},
                Spacer(),
                cancelButton([&uninstall = session.uninstall] { uninstall.cancel(); }),
                vividDefaultButton(openApps.empty() ? localized("Move to Trash") : localized("Quit and Move to Trash"),
                                   [&uninstall = session.uninstall] { uninstall.confirm(); })
                    .disabled(plan.jobs.empty()),
            },
    };
}

} // namespace norvale
