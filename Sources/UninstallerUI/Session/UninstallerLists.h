#pragma once

#include "AppScan.h"
#include "UninstallerMode.h"
#include "UninstallerRows.h"

#include <Tasks/Derived.h>
#include <Views/TableColumns.h>

#include <cstdint>
#include <set>
#include <string>
#include <vector>

namespace norvale {

/// What the two tables show of the findings of a scan, and what is selected there. Apps are known by their paths,
/// leftovers by the id of their group. Answers fast enough for every redraw. Main thread only.
class UninstallerLists {
public:
    using Keys = std::set<std::string>;

    explicit UninstallerLists(const AppScan& scan) : scan_(scan) {}

    mac::Observed<std::string> searchText; ///< for both tables
    mac::Observed<SourceFilter> sourceFilter = SourceFilter::all;
    mac::Observed<mac::SortOrder> appOrder = mac::SortOrder{{AppRow::byName, true}};
    mac::Observed<mac::SortOrder> leftoverOrder = mac::SortOrder{{LeftoverRow::bySize, false}};
    mac::Observed<Keys> selectedApps, selectedLeftovers;

    const mac::Derived<std::vector<AppRow>> apps{[this] { return appRows(); }};
    const mac::Derived<std::vector<LeftoverRow>> leftovers{[this] { return leftoverRows(); }};

    /// The one selected app.
    const InstalledApp* selectedApp() const;
    const LeftoverGroup* selectedLeftover() const;

    // Of all apps, whatever the table shows
    int appCount(SourceFilter filter) const;
    const mac::Derived<std::int64_t> totalAppBytes{[this] { return appBytes(); }};

    /// Once the apps were listed anew.
    void deselectMissingApps();

private:
    std::vector<AppRow> appRows() const;
    std::vector<LeftoverRow> leftoverRows() const;
    std::int64_t appBytes() const;

    const AppScan& scan_;
};

} // namespace norvale
