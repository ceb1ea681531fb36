#pragma once

#include "DockTile.h"
#include "LaunchdService.h"
#include "RestoreEntry.h"
#include "UninstalledApp.h"

#include <Data/Dates.h>
#include <Data/Uuid.h>
#include <SafeDelete/TrashRecord.h>

#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <utility>
#include <vector>

namespace norvale {

/// One uninstall, for as long as it can be put back.
struct UninstallRecord {
    enum class Availability : std::uint8_t { inTrash, partial, gone };

    mac::Uuid id;
    mac::Date date{};
    std::vector<UninstalledApp> apps;
    std::int64_t bytes = 0;
    std::vector<RestoreEntry> entries;
    std::optional<bool> isLeftovers;
    std::optional<std::vector<LaunchdService>> services; ///< stopped, and gone with their files
    std::optional<std::vector<std::string>> openAtLogin; ///< apps that opened at login, or helpers in them
    std::optional<std::vector<DockTile>> dockTiles;
    std::optional<bool> hadFinderItems;      ///< the user was asked to move more to the Trash himself, in the Finder
    std::optional<bool> isPutBackUnfinished; ///< services, Open at Login or the Dock still wait for it

    bool operator==(const UninstallRecord&) const = default;

    /// Of all apps, or the identifiers of leftovers: "Example, Other".
    std::string names() const;
    /// Whether the entries are still in the Trash. What can't be examined counts as being there. Reads the disk.
    Availability availability() const;
    /// Whether all entries can return, or are back already through a put back that was cut short. Reads the disk.
    bool canBePutBack() const;
    /// The record without these entries; nothing when none is left.
    std::optional<UninstallRecord> removingEntries(const std::vector<RestoreEntry>& removed) const;
    /// What came of a planned uninstall that got no further than these items; nothing when none of it went.
    std::optional<UninstallRecord> limitedTo(const std::vector<TrashedItem>& moved) const;
    /// The entries that are no longer in the Trash while something lies at their old place: a put back that was cut
    /// short moved them. Reads the disk.
    std::vector<RestoreEntry> returnedEntries() const;
    /// Whether more than files was taken away.
    bool hasMoreThanEntries() const { return services || openAtLogin || dockTiles; }
    /// Apps that the user moved to the Trash himself, in the Finder.
    std::vector<UninstalledApp> finderApps(const std::function<bool(const std::string&)>& exists) const;

    // What else comes back with the restored entries.
    std::vector<DockTile> dockTilesToRestore(const std::vector<RestoreEntry>& restored) const;
    /// Paths and names.
    std::vector<std::pair<std::string, std::string>>
    openAtLoginToRestore(const std::vector<RestoreEntry>& restored) const;
    std::vector<LaunchdService> servicesToRestart(const std::vector<RestoreEntry>& restored) const;

    /// The services to remember: those that stay stopped because their files, or their app, went to the Trash.
    static std::optional<std::vector<LaunchdService>> recordedServices(const std::vector<ServiceStopOutcome>& outcomes,
                                                                       const std::vector<RestoreEntry>& entries);

    mac::Json toJson() const;
    static std::expected<UninstallRecord, std::string> fromJson(const mac::Json& json);
};

} // namespace norvale
