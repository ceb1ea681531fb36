/*
 * Finds files with equal content in ever more costly steps: a walk collects files, then they are
 * sorted out by size, by both ends and at last by their whole content. Each step passes on only
 * the streams that still have a possible match, and adds to the counts in one DuplicateScan. Sets
 * that free something become groups, and the others are just counted. An error in the walk or the
 * comparison ends the search without a result, and a finished scan is logged.
 */
#include "DuplicateFinder.h"

#include "DuplicateRules.h"
#include "Log.h"
#include "SameContent.h"
#include "SameSize.h"

#include <CoreKit/LogFormat.h>
#include <Tasks/Cancellation.h>
#include <Tasks/ContinuousClock.h>

#include <algorithm>
#include <fmt/format.h>
#include <numeric>
#include <ranges>

namespace norvale {
namespace {

std::string groupLine(const DuplicateGroup& group) {
    const auto files = group.files();
    return fmt::format("Group: {} x{} streams={} locked={} frees={} {}", LogFormat::bytes(group.size()), files.size(),
                       group.streams.size(),
                       std::ranges::count_if(files, [](auto* file) { return file->lock.has_value(); }),
                       LogFormat::bytes(group.reclaimableBytes), group.id());
}

// Expects finished groups in their final order, so that the 15 logged one by one are those that
// free most.
void logSummary(const DuplicateScan& scan) {
    const auto& log = Log::duplicates;
    const FindReport& walk = scan.report;
    std::size_t fileCount = 0;
    for (const DuplicateGroup& group : scan.groups)
        fileCount += group.files().size();
    log.info(fmt::format("Scan done: groups={} files={} reclaimable={} sharedGroups={} duration={} walk={} compare={}",
                         scan.groups.size(), fileCount, LogFormat::bytes(scan.reclaimableBytes()),
                         scan.sharedGroupCount, LogFormat::duration(scan.duration), LogFormat::duration(walk.duration),
                         LogFormat::duration(scan.compareDuration)));
    log.info(fmt::format("Compared: candidates={} read={} unreadable={} · walked files={} dirs={} excludedDirs={} "
                         "excludedFiles={} icloudFiles={} issues={}",
                         scan.candidateCount, LogFormat::bytes(scan.comparedBytes), scan.unreadableCount,
                         walk.filesScanned, walk.directoriesScanned, walk.excludedDirectories, walk.excludedFiles,
                         walk.skippedDatalessFiles, walk.issueCount));
    if (const auto note = walk.privacyNote()) log.info(*note);
    for (const DuplicateGroup& group : scan.groups | std::views::take(15))
        log.info(groupLine(group));
}

/// Fills in the groups and what the comparison counted.
std::expected<void, ContentHashError> compare(const std::vector<FoundFile>& files, const ContentHasher& hasher,
                                              const DuplicateProgressHandler& progress, DuplicateScan& scan) {
    // Only the streams are moved out of this result below. Its counts are still read at the end.
    auto sameSize = SameSize::among(files);
    if (mac::isCancelled()) return std::unexpected(ContentHashError{});
    auto sameEnds = SameContent::among(std::move(sameSize.streams), HashScope::ends, hasher);
    if (!sameEnds) return std::unexpected(sameEnds.error());

    // The sets are joined into one list, so that whole files are read in one pass with one total
    // for the progress. Streams that differ only in the middle are parted again by that pass.
    std::vector<DuplicateStream> streams;
    for (auto& set : sameEnds->sets)
        std::ranges::move(set, std::back_inserter(streams));
    // One file stands for its stream: a stream of three files of 10 MB each adds 10 MB, not 30.
    // The sum must be complete before the pass starts, since the handler reports it as the total.
    for (const DuplicateStream& stream : streams)
        scan.comparedBytes += stream.files.front().logicalSize;
    HashProgressHandler report;
    // Left empty when nobody listens. It refers to locals and parameters, so it must not be called
    // after this function returns.
    if (progress)
        report = [&](std::int64_t bytes) {
            progress({.readBytes = bytes, .totalBytes = scan.comparedBytes, .isComparing = true});
        };
    auto same = SameContent::among(std::move(streams), HashScope::whole, hasher, report);
    if (!same) return std::unexpected(same.error());

    for (auto& set : same->sets) {
        // This must come before the group is made, as the first file of the first stream gives the
        // group its id.
        std::ranges::sort(set, {}, [](const DuplicateStream& stream) -> auto& { return stream.files.front().path; });
        DuplicateGroup group(std::move(set));
        if (group.reclaimableBytes > 0)
            scan.groups.push_back(std::move(group));
        else
            ++scan.sharedGroupCount;
    }
    // The amounts are swapped between the two sides and the ids aren't, so amounts fall while ids
    // rise: 9 MB comes before 5 MB, and of two groups with 9 MB the one with the smaller path
    // comes first.
    std::ranges::sort(scan.groups, [](const DuplicateGroup& first, const DuplicateGroup& second) {
        return std::tie(second.reclaimableBytes, first.id()) < std::tie(first.reclaimableBytes, second.id());
    });
    scan.candidateCount = sameSize.fileCount;
    // Added to what the loop above has counted, not assigned.
    scan.sharedGroupCount += sameSize.clonesOnly + sameEnds->clonesOnly + same->clonesOnly;
    scan.unreadableCount = sameEnds->unreadableCount + same->unreadableCount;
    return {};
}

} // namespace

std::expected<DuplicateScan, DuplicateSearchError>
DuplicateFinder::find(const std::string& root, const std::string& home,
                      const DuplicateProgressHandler& progress) const {
    const auto start = mac::ContinuousClock::now();
    Log::duplicates.info(fmt::format("Scan start: root={} min={} workers={}", root, minimumSize, hasher.workerCount));
    const FileFinder walk{{.minimumAllocatedSize = minimumSize, .privacyProtectedPaths = privacyProtectedPaths},
                          std::make_shared<DuplicateRules>(home)};
    FindProgressHandler walked;
    // Leaves isComparing false, so fraction() has no value during the walk.
    if (progress) walked = [&](const FindProgress& now) { progress({.filesScanned = now.filesScanned}); };
    auto report = walk.find(root, walked);
    if (!report) return std::unexpected(report.error());

    DuplicateScan scan{.root = root, .minimumSize = minimumSize};
    const auto compareStart = mac::ContinuousClock::now();
    if (auto compared = compare(report->files, hasher, progress, scan); !compared)
        return std::unexpected(compared.error());
    // The report can be moved only now, because the comparison reads its files. The list of all
    // walked files is then dropped, so that the scan doesn't keep it in memory.
    scan.report = std::move(*report);
    scan.report.files = {};
    const auto end = mac::ContinuousClock::now();
    scan.compareDuration = end - compareStart;
    scan.duration = end - start;
    logSummary(scan);
    return scan;
}

} // namespace norvale
