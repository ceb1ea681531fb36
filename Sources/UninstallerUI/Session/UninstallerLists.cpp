/*
 * Builds the rows of both tables from the current findings: the search text narrows them first,
 * then sizes and sort keys are added, and the chosen column sorts them. The rows hold copies,
 * while the selected app and leftover are pointers into the findings. The app count and the byte
 * total go over all listed apps, whatever was typed or filtered.
 */
#include "UninstallerLists.h"

#include <Text/Characters.h>
#include <Text/Compare.h>
#include <Views/SortRows.h>

#include <algorithm>

namespace norvale {
namespace {

// Past `all`, both comparisons must agree. For an app from another source, `appStore` gives true
// == false and rejects it, while `other` gives false == false and accepts it.
bool accepts(SourceFilter filter, const InstalledApp& app) {
    return filter == SourceFilter::all || (filter == SourceFilter::appStore) == (app.source == AppSource::appStore);
}

/// The elements whose name holds what the user typed, all when he typed nothing.
template <class Element, class Name>
std::vector<Element> matching(const std::vector<Element>& elements, const std::string& typed, Name name) {
    // Trimmed before the test for emptiness, so typing only spaces still lists everything.
    const std::string query = mac::trimmed(typed, mac::Blanks::spaces);
    const mac::TextSearch search(query);
    std::vector<Element> found;
    std::ranges::copy_if(elements, std::back_inserter(found), [&](const Element& element) {
        return query.empty() || search.isIn(std::invoke(name, element));
    });
    return found;
}

} // namespace

std::vector<AppRow> UninstallerLists::appRows() const {
    const AppFindings& findings = scan_.findings();
    std::vector<AppRow> rows;
    // The size stays empty until the app is measured. The name key is worked out once per row
    // here, so that sorting needn't derive it again for each comparison.
    for (const InstalledApp& app : matching(findings.apps, searchText, &InstalledApp::name))
        if (accepts(sourceFilter, app)) rows.push_back({app, findings.totalBytes(app), mac::finderSortKey(app.name)});
    mac::sortRows<AppRow>(rows, appOrder,
                          {{AppRow::byName, &AppRow::nameKey},
                           {AppRow::bySource, [](const AppRow& row) { return row.app.source; }},
                           {AppRow::byLastOpened, [](const AppRow& row) { return row.app.lastUsed; }},
                           {AppRow::bySize, &AppRow::size}});
    return rows;
}

std::vector<LeftoverRow> UninstallerLists::leftoverRows() const {
    const AppFindings& findings = scan_.findings();
    std::vector<LeftoverRow> rows;
    // Leftovers are searched by their group's id, which also serves as their name for sorting. The
    // source filter has no say here.
    for (const LeftoverGroup& group : matching(findings.leftovers, searchText, &LeftoverGroup::id))
        rows.push_back({group, findings.groupBytes(group), mac::finderSortKey(group.id)});
    mac::sortRows<LeftoverRow>(
        rows, leftoverOrder,
        {{LeftoverRow::byName, &LeftoverRow::nameKey},
         {LeftoverRow::byFileCount, &LeftoverRow::fileCount},
         {LeftoverRow::byLastModified, [](const LeftoverRow& row) { return row.group.lastModified; }},
         {LeftoverRow::bySize, &LeftoverRow::size}});
    return rows;
}

const InstalledApp* UninstallerLists::selectedApp() const {
    // Null for no selection, for two or more, and also when the one selected path is no longer
    // among the findings.
    return selectedApps->size() == 1 ? scan_.findings().app(*selectedApps->begin()) : nullptr;
}

const LeftoverGroup* UninstallerLists::selectedLeftover() const {
    return selectedLeftovers->size() == 1 ? scan_.findings().leftover(*selectedLeftovers->begin()) : nullptr;
}

int UninstallerLists::appCount(SourceFilter filter) const {
    return static_cast<int>(
        std::ranges::count_if(scan_.findings().apps, [&](const InstalledApp& app) { return accepts(filter, app); }));
}

std::int64_t UninstallerLists::appBytes() const {
    std::int64_t bytes = 0;
    for (const InstalledApp& app : scan_.findings().apps)
        bytes += scan_.findings().totalBytes(app).value_or(0);
    return bytes;
}

void UninstallerLists::deselectMissingApps() {
    // Edits a copy and assigns it once, so the observed selection changes in one step and not once
    // per removed path.
    Keys selected = selectedApps;
    std::erase_if(selected, [&](const std::string& path) { return !scan_.findings().app(path); });
    selectedApps = std::move(selected);
}

} // namespace norvale
