#pragma once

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

/// What the removal of leftovers did, or would do.
struct LeftoverReport {
    std::vector<std::string> groups; ///< their ids
    std::vector<DeletionOutcome> outcomes;
    bool dryRun = false;
    bool wasCancelled = false;
    std::chrono::nanoseconds duration{};
    std::vector<ServiceStopOutcome> services;
    std::vector<std::string> finderURLs; ///< what the user moves to the Trash in the Finder

    std::int64_t freedBytes() const;
    std::size_t handledCount() const;
    std::size_t problemCount() const;

    /// The entry for the history; nothing when nothing can be put back. Reads the disk.
    std::optional<UninstallRecord> historyRecord(mac::Date date) const;

    bool operator==(const LeftoverReport&) const = default;
};

} // namespace norvale
