/*
 * Measures a place, and derives later scans from an earlier one. scan() walks the tree, wraps it
 * so that a worker frees it, adds the usage of the volume and logs the result. removing() makes a
 * new scan from a reduced tree and carries the trashed bytes along, on which unaccountedBytes()
 * depends.
 */
#include "SpaceLensScan.h"

#include <CoreKit/LogFormat.h>
#include <FileScanKit/Log.h>
#include <Tasks/Workers.h>
#include <algorithm>
#include <fmt/format.h>
#include <fmt/ranges.h>
#include <ranges>
#include <string_view>

namespace norvale {
namespace {

std::string_view kindName(ScanLocation::Kind kind) {
    using enum ScanLocation::Kind;
    switch (kind) {
    case startupDisk: return "startupDisk";
    case home: return "home";
    case volume: return "volume";
    case folder: return "folder";
    }
    return "";
}

bool coversVolume(ScanLocation::Kind kind) {
    return kind == ScanLocation::Kind::startupDisk || kind == ScanLocation::Kind::volume;
}

void logSummary(const SpaceLensScan& scan) {
    auto totals = scan.tree->directoryTotals(DiskTree::root);
    auto line = fmt::format("Scan done: {} duration={} files={} dirs={} scanned={} unreadable={}", scan.location.url,
                            LogFormat::duration(scan.tree->duration()), totals.fileCount, totals.directoryCount,
                            LogFormat::bytes(scan.scannedBytes()), scan.unreadableCount());
    if (scan.usage)
        line += fmt::format(" used={} of {} purgeable≈{}", LogFormat::bytes(scan.usage->used()),
                            LogFormat::bytes(scan.usage->total), LogFormat::bytes(scan.usage->purgeable()));
    if (auto bytes = scan.unaccountedBytes()) line += " unscanned=" + LogFormat::bytes(*bytes);
    Log::diskAnatomy.info(line);
    if (!scan.tree->privacySkips().empty())
        Log::diskAnatomy.info(fmt::format("Not scanned (macOS privacy, no Full Disk Access): {}",
                                          fmt::join(scan.tree->privacySkips(), ", ")));
}

/// The same tree, which a worker lets go of at its end: with millions of entries that takes longer than a frame.
std::shared_ptr<const DiskTree> releasedByWorker(std::shared_ptr<const DiskTree> tree) {
    // Read before the lambda takes the pointer over, which leaves `tree` null.
    const auto* address = tree.get();
    return {address, [tree = std::move(tree)](const DiskTree*) mutable {
                // The deleter holds the real owner. When the last outer copy goes, it hands that
                // owner to a worker, and setting it to null there frees the tree if nothing else
                // holds it.
                mac::runOnWorker([last = std::move(tree)]() mutable { last = nullptr; });
            }};
}

} // namespace

std::optional<std::int64_t> SpaceLensScan::unaccountedBytes() const {
    if (!usage || !coversVolume(location.kind)) return std::nullopt;
    // Trashed items have left the tree but still fill the disk, so without subtracting them they
    // would show up as unscanned. With 500 used, 420 scanned and 30 trashed, 50 remain. A scan
    // that adds up to more than the used space gives 0.
    return std::max<std::int64_t>(0, usage->used() - scannedBytes() - trashedBytes);
}

SpaceLensScan SpaceLensScan::removing(std::span<const SpaceSelection> items, std::int64_t bytes) const {
    std::vector<DiskTree::Removal> removals;
    for (const auto& [item, parent] : items)
        removals.push_back({item, parent});
    // The usage stays as first measured. As long as `bytes` matches what left the tree, the
    // unscanned figure doesn't move.
    return {location, releasedByWorker(tree->removing(removals)), usage, trashedBytes + bytes};
}

std::expected<SpaceLensScan, FileScanError> SpaceLensScanner::scan(const ScanLocation& location,
                                                                   ScanProgressHandler progress) const {
    Log::diskAnatomy.info(fmt::format("Scan start: {} ({}) kind={} workers={}", location.name, location.url,
                                      kindName(location.kind), options.workerCount));
    auto tree = TreeScanner{options}.scan(location.url, std::move(progress));
    if (!tree) return std::unexpected(tree.error());
    SpaceLensScan scan{location, releasedByWorker(*std::move(tree)), VolumeUsage::of(location.url)};
    logSummary(scan);
    return scan;
}

} // namespace norvale
