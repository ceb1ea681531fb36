#pragma once

#include "CleanupFindings.h"

#include <SafeDelete/DeletionReport.h>

namespace norvale {

/// How a clean went: the figures behind all that the user is told about it.
struct CleanReport {
    /// An open app whose items were left alone.
    struct SkippedApp {
        std::string name;
        std::int64_t bytes = 0;

        bool operator==(const SkippedApp&) const = default;
    };
    struct Failure {
        std::string place; ///< "~/Library/Caches/x"
        std::string reason;
        bool needsAdministrator = false;

        bool operator==(const Failure&) const = default;
    };

    std::int64_t freedBytes = 0;
    std::int64_t estimatedBytes = 0; ///< the same by the sizes that the scan found
    std::size_t removedCount = 0;
    std::vector<SkippedApp> skippedApps; ///< the largest first
    std::int64_t skippedAppBytes = 0;    ///< of all of them together
    std::size_t safetySkipCount = 0;     ///< items that are there, but failed a safety check
    std::vector<Failure> failures;
    bool wasCancelled = false;

    /// Something to tell the user that stopping the clean doesn't explain.
    bool hasProblems() const { return !skippedApps.empty() || safetySkipCount > 0 || !failures.empty(); }

    bool operator==(const CleanReport&) const = default;
};

/// `findings` still hold what was removed. Asks the disk: for workers.
CleanReport cleanReport(const DeletionReport& report, const CleanupFindings& findings, const std::string& home);

/// The paths of the items that are gone, also of those that were gone before. For workers, too.
std::vector<std::string> gonePaths(const DeletionReport& report);

} // namespace norvale
