#include "UninstallerHeader.h"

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
    std::vector<ModuleSegmentedControl<SourceFilter>::Option> sources;
    for (const auto filter : allCases<SourceFilter>)
        sources.push_back({filter, fmt::format("{} {}", title(filter), session.appCount(filter))});
    const View choices = HStack{
        {.spacing = 10},
        View(ModuleSegmentedControl<UninstallerMode>{session.mode,
                                                     {{UninstallerMode::apps, localized("Applications")},
                                                      {UninstallerMode::leftovers, localized("Leftovers")}}})
            .accessibilityLabel(localized("View")),
        when(session.mode == UninstallerMode::apps,
             [&] {
                 return View(ModuleSegmentedControl<SourceFilter>{session.sourceFilter, sources})
                     .accessibilityLabel(localized("Source"));
             }),
    };
    const View search = ModuleSearchField{session.searchText, localized("Search")};
    return FirstThatFits({HStack{{.spacing = 10}, choices, search},
                          VStack{{.alignment = HorizontalAlignment::leading, .spacing = 10}, choices, search}});
}

View exportMenu(UninstallerSession& session) {
    const bool showsLeftovers = session.mode == UninstallerMode::leftovers;
    const bool isEmpty = showsLeftovers ? session.leftoverRows().empty() : session.appRows().empty();
    return ExportMenu{
        .formats = {ExportFormat::csv, ExportFormat::rtf},
        .disabled = session.phase() != UninstallerSession::Phase::loaded || isEmpty,
        .help = localized("Save the list shown as a spreadsheet (CSV) or a document (RTF)"),
        .exportAs =
            [&session, showsLeftovers](ExportFormat format) {
                showsLeftovers ? session.exportLeftovers(format) : session.exportApps(format);
            },
    };
}

} // namespace

View UninstallerHeader::body(Context&) const {
    return ModuleHeader{
        .title = localized("Uninstaller"),
        .summary = UninstallerTexts::status(session),
        .scan = ModuleScan{.isBusy = isBusy(session),
                           .help = localized("Looks for installed apps and their files again."),
                           .action = [&owner = session] { owner.scan(); }},
        .controls = controls(session),
        .actions = exportMenu(session),
    };
}

bool isBusy(const UninstallerSession& session) {
    return session.phase() != UninstallerSession::Phase::loaded || session.isSizing() || session.isAnalyzing() ||
           session.isMeasuringLeftovers();
}

} // namespace norvale
