/*
 * Puts together the section's header: title, status line, scan button, filters and export menu.
 * Everything is read from the session when body() runs, while the buttons' actions keep references
 * to the session or its scan, which must outlive them. The mode decides whether the source filter
 * is shown and which of the two lists is exported.
 */
#include "UninstallerHeader.h"

#include "UninstallerTables.h"
#include "UninstallerTexts.h"

#include <CommonUI/ExportMenu.h>
#include <CommonUI/ModuleHeader.h>
#include <CommonUI/ModuleSearchField.h>
#include <CommonUI/ModuleSegmentedControl.h>
#include <Data/CaseNames.h>
#include <Text/Localized.h>

#include <fmt/format.h>

namespace norvale {
namespace {

View controls(UninstallerSession& session) {
    UninstallerLists& lists = session.lists;
    std::vector<ModuleSegmentedControl<SourceFilter>::Option> sources;
    // Each label carries its count, as a title followed by 12 for twelve apps, so the options are
    // made anew with each call.
    for (const auto filter : allCases<SourceFilter>)
        sources.push_back({filter, fmt::format("{} {}", title(filter), lists.appCount(filter))});
    const View choices = HStack{
        {.spacing = 10},
        View(ModuleSegmentedControl<UninstallerMode>{session.mode,
                                                     {{UninstallerMode::apps, localized("Applications")},
                                                      {UninstallerMode::leftovers, localized("Leftovers")}}})
            .accessibilityLabel(localized("View")),
        when(session.mode == UninstallerMode::apps,
             [&] {
                 return View(ModuleSegmentedControl<SourceFilter>{lists.sourceFilter, sources})
                     .accessibilityLabel(localized("Source"));
             }),
    };
    const View search = ModuleSearchField{lists.searchText, localized("Search")};
    // The same two parts are offered side by side and stacked; the stacked form serves when the
    // width is too small for one row.
    return FirstThatFits({HStack{{.spacing = 10}, choices, search},
                          VStack{{.alignment = HorizontalAlignment::leading, .spacing = 10}, choices, search}});
}

View exportMenu(UninstallerSession& session) {
    const bool showsLeftovers = session.mode == UninstallerMode::leftovers;
    const bool isEmpty = showsLeftovers ? session.lists.leftovers->empty() : session.lists.apps->empty();
    // Turned off until the apps are ready and while the list of the current mode is empty, so no
    // table without rows is saved from here.
    return ExportMenu{
        .formats = {ExportFormat::csv, ExportFormat::rtf},
        .disabled = !session.scan.appsReady() || isEmpty,
        .help = localized("Save the list shown as a spreadsheet (CSV) or a document (RTF)"),
        .exportAs =
            [&session, showsLeftovers](ExportFormat format) {
                // The mode is copied when the menu is built, so the export fits the list its state
                // was worked out for. The rows are read only when the user exports. No keys are
                // passed, which means all listed rows.
                showsLeftovers ? UninstallerTables::exportLeftovers(session, format)
                               : UninstallerTables::exportApps(session, format);
            },
    };
}

} // namespace

View UninstallerHeader::body(Context&) const {
    // The scan button stays busy until the leftovers are done, the end of a longer wait than that
    // for the apps, which can be exported before.
    return ModuleHeader{
        .title = localized("Uninstaller"),
        .summary = UninstallerTexts::status(session),
        .scan = ModuleScan{.isBusy = !session.scan.leftoversReady(),
                           .help = localized("Looks for installed apps and their files again."),
                           .action = [&scan = session.scan] { scan.start(); }},
        .controls = controls(session),
        .actions = exportMenu(session),
    };
}

} // namespace norvale
