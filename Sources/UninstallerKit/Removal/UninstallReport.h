#pragma once

#include "DockTile.h"
#include "InstalledApp.h"
#include "LaunchdService.h"
#include "UninstallRecord.h"

#include <SafeDelete/DeletionReport.h>

#include <chrono>
#include <cstddef>
#include <cstdint>
#include <optional>
#include <string>
#include <vector>

namespace norvale {

/// What became of one app.
struct AppUninstallOutcome {
    InstalledApp app;
    DeletionOutcome bundle;
    std::vector<DeletionOutcome> items;
    std::size_t notAttempted = 0;                ///< files that were never tried
    bool keptBundle = false;                     ///< the files were removed, the app itself is left for the Finder
    std::vector<std::string> openAtLoginRemoved; ///< what no longer opens at login: the app, or helpers inside it

    bool bundleRemoved() const { return bundle.result.isHandled(); }
    /// The app is done: what it shares with others may go.
    bool bundleHandled() const { return bundleRemoved() || keptBundle; }

    bool operator==(const AppUninstallOutcome&) const = default;
};

/// What became of a file that several apps shared.
struct SharedOutcome {
    DeletionOutcome outcome;
    std::vector<std::string> appPaths;

    bool operator==(const SharedOutcome&) const = default;
};

/// What an uninstall did, or would do.
struct UninstallReport {
    std::vector<AppUninstallOutcome> apps;
    std::vector<SharedOutcome> shared;
    std::size_t sharedNotAttempted = 0;
    bool dryRun = false;
    bool wasCancelled = false;
    std::chrono::nanoseconds duration{};
    std::vector<std::string> finderURLs; ///< what the user moves to the Trash in the Finder

    // Filled by who runs the steps around the removal.
    std::vector<ServiceStopOutcome> services;
    std::vector<std::string> dockRemoved;
    std::vector<std::string> dockLeft;

    /// App by app, each followed by its files; then what was shared.
    std::vector<DeletionOutcome> allOutcomes() const;
    std::int64_t freedBytes() const;
    std::size_t removedAppCount() const;
    std::size_t problemCount() const;

    /// What can be put back: files first, then apps. Reads the disk.
    std::vector<RestoreEntry> restoreEntries() const;
    /// The entry for the history; nothing when nothing can be put back. Reads the disk.
    std::optional<UninstallRecord> historyRecord(mac::Date date) const;

    bool operator==(const UninstallReport&) const = default;
};

} // namespace norvale
