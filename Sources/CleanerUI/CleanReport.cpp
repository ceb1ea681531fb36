/*
 * Turns the outcomes of a deletion into the figures and texts for the user. cleanReport() sorts
 * each outcome into failures, items kept by open apps or safety skips, and takes sizes from the
 * scan's findings by path. gonePaths() lists what no longer exists. Both look at the disk again
 * for skipped items, so what they say of those holds for the time of the call.
 */
#include "CleanReport.h"

#include <CoreKit/AppEnvironment.h>
#include <Files/Attributes.h>
#include <Files/ErrorCodes.h>
#include <SafeDelete/HomePaths.h>
#include <SafeDelete/PathRules.h>

#include <unordered_map>

namespace norvale {
namespace {

/// What the disk gained. Other programs write meanwhile, so the sizes found by the scan stand in where that says
/// nothing.
std::int64_t freedBytes(const DeletionReport& report, std::int64_t estimate) {
    // No measured gain counts as 0. A gain of 5 MB is told even if the scan expected 8 MB, while 0
    // or less, as when others wrote more than was freed, gives way to the 8 MB. In a sandbox the
    // estimate is always used.
    const std::int64_t gain = report.freedBytes().value_or(0);
    return gain > 0 && !AppEnvironment::detectSandbox() ? gain : estimate;
}

CleanReport::Failure failure(const DeletionOutcome& outcome, const std::string& home) {
    const DeletionResult& result = outcome.result;
    std::string reason = result.message;
    // Full stops at the end are cut off, so that the reason can stand inside a longer text.
    while (reason.ends_with('.'))
        reason.pop_back();
    // Only these two codes mean that rights were lacking, and so set `needsAdministrator`.
    const bool isRefused = result.code == mac::ErrorCode::notPermitted || result.code == mac::ErrorCode::accessDenied;
    return {displayPath(standardizedPath(outcome.request.url), home), std::move(reason), isRefused};
}

/// Whether the item was gone before its turn came. The reason alone doesn't tell: an item that can't be reached counts
/// as "not found", too.
bool wasMissing(const DeletionOutcome& outcome) {
    if (outcome.result.kind != DeletionResult::skipped) return false;
    // Only a clear "no such file" counts. If the status can't be read for another reason, such as
    // denied access, the item is taken to be there still.
    const auto status = mac::fileStatus(outcome.request.url);
    return !status && status.error() == mac::ErrorCode::noSuchFile;
}

// Items moved to the Trash count as removed, too, as they have left their place.
std::vector<std::string> removedPaths(const DeletionReport& report) {
    std::vector<std::string> paths;
    for (const DeletionOutcome& outcome : report.outcomes)
        if (outcome.result == DeletionResult::deleted || outcome.result == DeletionResult::trashed)
            paths.push_back(outcome.request.url);
    return paths;
}

/// The paths of the items that each open app kept, in the order in which the apps were met.
class SkippedPaths {
public:
    void add(const std::string& app, const std::string& path) {
        // The map holds each app's index in the list. For the apps A, B, A the indexes are 0, 1
        // and 0 again: try_emplace leaves a known app's index as it is, and the third path joins
        // the first.
        const auto [place, isNew] = placeOfApp_.try_emplace(app, pathsOfApps_.size());
        if (isNew) pathsOfApps_.push_back({app, {}});
        pathsOfApps_[place->second].second.push_back(path);
        all_.push_back(path);
    }
    const auto& ofApps() const { return pathsOfApps_; }
    const std::vector<std::string>& all() const { return all_; }

private:
    std::vector<std::pair<std::string, std::vector<std::string>>> pathsOfApps_;
    std::unordered_map<std::string, std::size_t> placeOfApp_;
    std::vector<std::string> all_;
};

} // namespace

// No path is listed twice for one outcome: the first list holds deleted and trashed items, the
// second only skipped ones.
std::vector<std::string> gonePaths(const DeletionReport& report) {
    auto paths = removedPaths(report);
    for (const DeletionOutcome& outcome : report.outcomes)
        if (wasMissing(outcome)) paths.push_back(outcome.request.url);
    return paths;
}

CleanReport cleanReport(const DeletionReport& report, const CleanupFindings& findings, const std::string& home) {
    const CleanupScanResult& found = findings.result();
    // The findings must still contain the removed items, or their sizes would be missing from the
    // estimate.
    const std::int64_t estimate = found.freedBytesOfPaths(removedPaths(report));
    CleanReport told{
        .freedBytes = freedBytes(report, estimate),
        .estimatedBytes = estimate,
        .removedCount = report.handledCount(),
        .wasCancelled = report.wasCancelled,
    };
    SkippedPaths skipped;
    // Items skipped because of a cancel, or because they were already gone, are counted nowhere:
    // neither is a problem to tell. Items of open apps are collected first, as their sizes are
    // added up by app afterwards.
    for (const DeletionOutcome& outcome : report.outcomes) {
        const DeletionResult& result = outcome.result;
        if (result.kind == DeletionResult::failed)
            told.failures.push_back(failure(outcome, home));
        else if (result.kind == DeletionResult::skipped && result.reason.kind == SkipReason::appRunning)
            skipped.add(result.reason.app, outcome.request.url);
        else if (result.kind == DeletionResult::skipped && result.reason.kind != SkipReason::cancelled &&
                 !wasMissing(outcome))
            ++told.safetySkipCount;
    }
    for (const auto& [app, paths] : skipped.ofApps())
        told.skippedApps.push_back({app, found.freedBytesOfPaths(paths)});
    // Stable, so apps of equal size stay in the order in which they were met.
    std::ranges::stable_sort(told.skippedApps, std::greater(), &CleanReport::SkippedApp::bytes);
    told.skippedAppBytes = found.freedBytesOfPaths(skipped.all());
    return told;
}

} // namespace norvale
