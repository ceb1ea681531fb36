#pragma once

#include "AppScan.h"
#include "UninstallEnvironment.h"

#include <UninstallerKit/UninstallLocks.h>
#include <UninstallerKit/UninstallPlanner.h>
#include <UninstallerKit/UninstallRules.h>

#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <vector>

namespace norvale {

/// What the user chose to uninstall: apps, and which of their files go with them. What can't go now doesn't count as
/// chosen. Main thread only.
class AppChoices {
public:
    AppChoices(const UninstallEnvironment& environment, const AppScan& scan) : environment_(environment), scan_(scan) {}

    std::optional<AppLock> lock(const InstalledApp& app) const;
    bool isMarked(const InstalledApp& app) const;
    /// Ignored for an app that can't be uninstalled.
    void setMarked(const InstalledApp& app, bool isMarked);

    std::optional<ItemLock> lock(const RelatedItem& item) const;
    bool canChoose(const RelatedItem& item) const;
    bool isChosen(const RelatedItem& item) const;
    void setChosen(const RelatedItem& item, bool isChosen);
    /// The user moves it to the Trash in the Finder.
    bool isLeftForFinder(const RelatedItem& item) const;

    // What an uninstall would take
    std::vector<InstalledApp> apps() const;
    std::int64_t bytes() const;
    /// Files of these apps that can't be removed now.
    int stayingItemCount() const;
    UninstallPlan plan() const;

    void clear();
    /// Once the apps were listed anew.
    void forgetMissingApps();

private:
    bool isChosen(const RelatedItem& item, const UninstallContext& context) const;
    UninstallPlanner::Selection selection(const InstalledApp& app, const UninstallContext& context) const;

    const UninstallEnvironment& environment_;
    const AppScan& scan_;
    mac::Observed<UninstallRules::AppPaths> marked_;
    mac::Observed<std::map<std::string, bool>> itemChoices_; ///< by path, where the user chose otherwise
};

} // namespace norvale
