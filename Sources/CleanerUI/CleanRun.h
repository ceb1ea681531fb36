#pragma once

#include "CleanBatches.h"
#include <SectionKit/ProgressRelay.h>

#include <CleanupEngine/SystemCleaner.h>
#include <SafeDelete/DeletionScope.h>

namespace norvale {

/// Removes the chosen items, each batch through the remover that suits it. Whatever happens, also after a cancel, each
/// item has an outcome in the report.
class CleanRun {
public:
    /// Without a `systemCleaner`, system items fail. `progress` goes from 0 to 1.
    CleanRun(std::string home, SystemCleaner* systemCleaner, std::function<void(double)> progress);

    mac::Task<DeletionReport> run(CleanBatches batches);

private:
    using Requests = std::vector<DeletionRequest>;

    mac::Task<DeletionReport> emptyTrashAsAdministrator(DeletionReport report);
    mac::Task<DeletionReport> cleanVersions(Requests requests);
    mac::Task<DeletionReport> cleanPreferences(Requests requests);
    mac::Task<DeletionReport> cleanSessions(Requests requests);
    mac::Task<DeletionReport> cleanSystem(Requests requests);

    DeletionReport remove(DeletionScope scope, const Requests& requests);
    bool needsAdministrator(const DeletionOutcome& outcome) const;

    const std::string home_;
    SystemCleaner* const systemCleaner_;
    const ProgressRelay<double> progress_;
    std::vector<RunningAppInfo> runningApps_;
    std::unordered_map<std::string, std::uint64_t> trashed_; ///< see CleanBatches
    std::unordered_map<std::string, OlderVersions::Found> versions_;
    std::size_t stepsDone_ = 0, stepCount_ = 0;
};

} // namespace norvale
