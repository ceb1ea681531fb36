#include "UninstallerSession.h"

#include <SectionKit/HistoryFile.h>
#include <Services/Workspace.h>
#include <Text/Characters.h>
#include <Text/Compare.h>
#include <Views/SortRows.h>

#include <algorithm>

namespace norvale {
namespace {

bool accepts(SourceFilter filter, const InstalledApp& app) {
    return filter == SourceFilter::all || (filter == SourceFilter::appStore) == (app.source == AppSource::appStore);
}

/// The elements whose name holds what the user typed, all when he typed nothing.
template <class Element, class Name>
std::vector<Element> matching(const std::vector<Element>& elements, const std::string& typed, Name name) {
    const std::string query = mac::trimmed(typed, mac::Blanks::spaces);
    const mac::TextSearch search(query);
    std::vector<Element> found;
    std::ranges::copy_if(elements, std::back_inserter(found), [&](const Element& element) {
        return query.empty() || search.isIn(std::invoke(name, element));
    });
    return found;
}

} // namespace

UninstallerSession::UninstallerSession(AccessStore& accessStore, UninstallHelperProvider* helperProvider) :
    access(accessStore),
    helper(helperProvider),
    appRows_([this] {
        std::vector<AppRow> rows;
        for (const InstalledApp& app : matching(apps(), searchText, &InstalledApp::name))
            if (accepts(sourceFilter, app))
                rows.push_back({app, findings().totalBytes(app), mac::finderSortKey(app.name)});
        mac::sortRows<AppRow>(rows, sortOrder,
                              {{AppRow::byName, &AppRow::nameKey},
                               {AppRow::bySource, [](const AppRow& row) { return row.app.source; }},
                               {AppRow::byLastOpened, [](const AppRow& row) { return row.app.lastUsed; }},
                               {AppRow::bySize, &AppRow::size}});
        return rows;
    }),
    totalAppBytes_([this] {
        std::int64_t bytes = 0;
        for (const InstalledApp& app : apps())
            bytes += findings().totalBytes(app).value_or(0);
        return bytes;
    }),
    historyStore_(historyFile("uninstall-history.json")),
    history_(historyStore_.load()),
    catchingUp_(mac::start(catchUp())),
    leftoverRows_([this] {
        std::vector<LeftoverRow> rows;
        for (const LeftoverGroup& group : matching(leftovers(), searchText, &LeftoverGroup::id))
            rows.push_back({group, findings().groupBytes(group), mac::finderSortKey(group.id)});
        mac::sortRows<LeftoverRow>(
            rows, leftoverSortOrder,
            {{LeftoverRow::byName, &LeftoverRow::nameKey},
             {LeftoverRow::byFileCount, &LeftoverRow::fileCount},
             {LeftoverRow::byLastModified, [](const LeftoverRow& row) { return row.group.lastModified; }},
             {LeftoverRow::bySize, &LeftoverRow::size}});
        return rows;
    }) {}

UninstallerSession::~UninstallerSession() { catchingUp_.cancel(); }

int UninstallerSession::appCount(SourceFilter filter) const {
    return static_cast<int>(
        std::ranges::count_if(apps(), [&](const InstalledApp& app) { return accepts(filter, app); }));
}

const InstalledApp* UninstallerSession::selectedApp() const {
    return selection->size() == 1 ? findings().app(*selection->begin()) : nullptr;
}

void UninstallerSession::showInFinder(const std::vector<std::string>& paths) {
    if (!paths.empty()) mac::Workspace::shared().reveal(paths);
}

bool UninstallerSession::mustFinish() const {
    using enum UninstallStage::Kind;
    const UninstallStage& stage = uninstallStage();
    return stage == stopping || stage == quitting || stage == running || serviceStarts_ > 0 ||
           leftoverStage() == LeftoverStage::running || isRestoring();
}

void UninstallerSession::stopEarly() {
    if (uninstallStage() != UninstallStage::confirming) cancelUninstall();
}

} // namespace norvale
