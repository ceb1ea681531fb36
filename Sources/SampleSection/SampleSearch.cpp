/*
 * Searches a place for files and moves chosen ones to the Trash, blocking the calling thread. The
 * search sorts by size, then numbers the files, then ranks their names; later code can use a
 * number as an index into the list because nothing is reordered afterwards. The removal handles
 * one file at a time, so that it can stop and report between files.
 */
#include "SampleSearch.h"

#include <LargeFilesKit/LargeFileRules.h>
#include <Text/Compare.h>

namespace norvale {

// Sorts indices instead of the files, which keep their order by size. For the names c, a, b the
// sorted order is 1, 2, 0, which gives the files the ranks 2, 0, 1.
static void rankNames(std::vector<SampleFile>& files) {
    std::vector<ItemNumber> order(files.size());
    std::iota(order.begin(), order.end(), 0);
    mac::sortLikeFinder(order, [&](ItemNumber file) { return files[file].name(); });
    for (std::uint32_t rank = 0; rank < order.size(); ++rank)
        files[order[rank]].nameRank = rank;
}

std::expected<SampleFindings, FileScanError> findSampleFiles(const std::string& root, const std::string& home,
                                                             const std::set<std::string>& foldersToSkip,
                                                             const ProgressRelay<std::int64_t>& progress) {
    const FileFinder finder{
        {.minimumAllocatedSize = 0, .privacyProtectedPaths = {foldersToSkip.begin(), foldersToSkip.end()}},
        std::make_shared<LargeFileRules>(home)};
    auto report = finder.find(root, [&](const FindProgress& found) { progress.report(found.filesScanned); });
    if (!report) return std::unexpected(report.error());

    // Has to come before the numbering below, since a file's number is its place in this order.
    std::ranges::sort(report->files, std::greater(), &FoundFile::logicalSize);
    SampleFindings findings{.root = report->root, .privacySkips = report->privacySkips};
    for (FoundFile& file : report->files) {
        // The size before the append is the index that the new file gets: 0 for the first.
        findings.files.push_back(
            {.number = ItemNumber(findings.files.size()), .path = std::move(file.path), .bytes = file.logicalSize});
    }
    rankNames(findings.files);
    return findings;
}

TrashRemoval moveToTrash(const std::vector<SampleFile>& files, const std::string& root, const SafeDeleter& deleter,
                         const std::function<void(const TrashRemovalProgress&)>& progress) {
    TrashTally tally;
    std::int64_t total = 0;
    for (const SampleFile& file : files)
        total += file.bytes;
    for (const SampleFile& file : files) {
        // Cancelling takes effect between files; what has been moved by then stays in the tally.
        if (mac::isCancelled()) break;
        ++tally.triedCount;
        const auto moved = tally.moveToTrash({{file.path, file.bytes}}, root, false, deleter);
        if (!moved.empty()) tally.freedBytes += file.bytes;
        // Reported after failed files too, so the freed bytes may end below the total.
        progress({tally.freedBytes, total});
    }
    // Gets the count of all files asked for, which exceeds triedCount after a cancellation.
    return tally.finish(false, std::int64_t(files.size()));
}

} // namespace norvale
