/*
 * Walks a folder for files above a minimum size and turns each find into a LargeFile with its
 * kind, dates and lock. The walk comes first, then the lookups for each file, then sorting and the
 * total, and last the summary in the log. A failed walk or a cancelled task gives an error and no
 * partial list.
 */
#include "LargeFileFinder.h"

#include "LargeFileRules.h"
#include "Log.h"

#include <CoreKit/LogFormat.h>
#include <Files/Path.h>
#include <Tasks/Cancellation.h>
#include <Tasks/ContinuousClock.h>
#include <Text/Lists.h>

#include <algorithm>
#include <fmt/format.h>
#include <map>
#include <ranges>

namespace norvale {
namespace {

/// "music=3 tv=1"
template <class Value>
std::string counts(const std::vector<LargeFile>& files, Value value) {
    // A map ordered by name, so that the log lists the entries alphabetically. Files without a
    // value aren't counted.
    std::map<std::string, int> byName;
    for (const LargeFile& file : files)
        if (auto found = value(file)) ++byName[std::string(mac::caseName(*found))];
    std::vector<std::string> entries;
    for (const auto& [name, count] : byName)
        entries.push_back(fmt::format("{}={}", name, count));
    return mac::joinedTexts(entries, " ");
}

std::string lastUseText(const LargeFile& file) {
    if (!file.lastUse) return "unknown";
    return fmt::format("{} ({})", mac::encodeDate(file.lastUse->date), mac::caseName(file.lastUse->source));
}

// Expects a finished scan: the total, the durations and the walk's report must be filled in, and
// the files sorted.
void logSummary(const LargeFileScan& scan) {
    const auto& log = Log::bigAndForgotten;
    const FindReport& walk = scan.report;
    log.info(fmt::format("Scan done: found={} total={} duration={} find={} spotlight={}", scan.files.size(),
                         LogFormat::bytes(scan.totalAllocatedBytes), LogFormat::duration(scan.duration),
                         LogFormat::duration(walk.duration), LogFormat::duration(scan.spotlightDuration)));
    log.info(fmt::format("Walk: files={} dirs={} excludedDirs={} excludedFiles={} icloudFiles={} mounts={} "
                         "icloudDirs={} issues={}",
                         walk.filesScanned, walk.directoriesScanned, walk.excludedDirectories, walk.excludedFiles,
                         walk.skippedDatalessFiles, walk.skippedMountPoints, walk.skippedDatalessDirectories,
                         walk.issueCount));
    // With no locked file the text is empty and the line is left out.
    if (const auto locked = counts(scan.files, [](const LargeFile& file) { return file.lock; }); !locked.empty())
        log.info("Locked (app data): " + locked);
    // A file without a known last use is counted here under the modified source, so that the
    // counts add up to the number of files.
    const auto sources = counts(scan.files, [](const LargeFile& file) {
        return std::optional(file.lastUse ? file.lastUse->source : UsageSource::modified);
    });
    log.info(fmt::format(
        "Last use from: {} · spotlightOpened={}/{}", sources,
        std::ranges::count_if(scan.files, [](const LargeFile& file) { return file.dates.opened.has_value(); }),
        scan.files.size()));
    if (const auto note = walk.privacyNote()) log.info(*note);
    for (const ScanIssue& issue : walk.issues | std::views::take(5))
        log.info(fmt::format("Issue: {} ({})", issue.path, issue.message()));
    // The list is sorted by now, so these are the 15 largest files.
    for (const LargeFile& file : scan.files | std::views::take(15))
        log.info(fmt::format("File: {} {} last={} {}", LogFormat::bytes(file.allocatedSize), mac::caseName(file.kind),
                             lastUseText(file), file.path));
}

} // namespace

// Combines what the walk found with what the name, the last-opened lookup and the path tell.
LargeFile LargeFileFinder::makeFile(const FoundFile& found) const {
    const auto [kind, typeIdentifier] = classify(mac::lastComponent(found.path));
    // These values are matched by position, so their order must follow the fields of UsageDates.
    // Several have the same type, and a swap could go unnoticed by the compiler.
    const UsageDates dates{lastOpened(found.path), found.accessDate, found.modificationDate, found.addedDate,
                           found.creationDate};
    return {.path = found.path,
            .allocatedSize = found.allocatedSize,
            .logicalSize = found.logicalSize,
            .kind = kind,
            .typeIdentifier = typeIdentifier,
            .dates = dates,
            .lastUse = dates.lastUse(),
            .fileID = found.fileID,
            .linkCount = found.linkCount,
            .lock = appDataLock(found.path)};
}

std::expected<LargeFileScan, FileScanError> LargeFileFinder::find(const std::string& root, const std::string& home,
                                                                  FindProgressHandler progress) const {
    const auto start = mac::ContinuousClock::now();
    const FileFinder finder{{.minimumAllocatedSize = minimumSize,
                             .workerCount = workerCount,
                             .privacyProtectedPaths = privacyProtectedPaths},
                            std::make_shared<LargeFileRules>(home)};
    Log::bigAndForgotten.info(fmt::format("Scan start: root={} min={} workers={}", root, minimumSize, workerCount));
    // Blocks for the whole walk. An error is passed on before any lookup is made.
    auto report = finder.find(root, std::move(progress));
    if (!report) return std::unexpected(report.error());

    LargeFileScan scan{.root = root, .minimumSize = minimumSize};
    // Taken after the walk, to time the loop below on its own. That time includes finding kind and
    // lock, not just the Spotlight dates.
    const auto walked = mac::ContinuousClock::now();
    for (const FoundFile& found : report->files) {
        // Checked before each file, as a lookup for every find can take long. The files made so
        // far are dropped.
        if (mac::isCancelled()) return std::unexpected(FileScanError{});
        scan.files.push_back(makeFile(found));
    }
    scan.spotlightDuration = mac::ContinuousClock::now() - walked;
    std::ranges::sort(scan.files, [](const LargeFile& first, const LargeFile& second) {
        // The sizes are swapped between the two sides and the paths are not, which puts larger
        // files first and equal sizes in order of path. With sizes 200 and 100 it compares 100 <
        // 200, so the 200 comes first.
        return std::tie(second.allocatedSize, first.path) < std::tie(first.allocatedSize, second.path);
    });
    scan.totalAllocatedBytes = LargeFileScan::allocatedTotal(scan.files);
    // Moved only now, because the loop above still reads the report's files.
    scan.report = std::move(*report);
    // They live on as scan.files; emptying the list avoids keeping each file twice.
    scan.report.files = {};
    // Covers the walk, the lookups and the sorting, but not the logging that follows.
    scan.duration = mac::ContinuousClock::now() - start;
    logSummary(scan);
    return scan;
}

} // namespace norvale
