/*
 * Searches a place for photos, analyses those the cache doesn't know, and groups the ones that
 * look alike. Found files are first reduced to one entry per photo, then split into known and
 * unknown; only the unknown are read. The cache is saved before matching starts, so a failure
 * there doesn't lose the analyses. Exact copies are merged into numbered images, and pairs and
 * groups refer to images by these numbers.
 */
#include "SimilarImageFinder.h"

#include "ImageAnalyzer.h"
#include "ImageMatcher.h"
#include "Log.h"
#include "SimilarImageRules.h"

#include <DuplicatesKit/DuplicateStream.h>
#include <FileScanKit/CloneInfo.h>
#include <Files/Path.h>
#include <Text/Compare.h>

#include <algorithm>
#include <chrono>
#include <map>

#include <fmt/format.h>

namespace norvale {
namespace {

using Clock = std::chrono::steady_clock;

/// What a photo shares with its video or RAW file.
std::string stem(const std::string& path) { return mac::lowercased(mac::withoutExtension(path)); }

// Takes the facts of the walk and adds what needs another look at the path: the lock and, for a
// file with a single link, the clone set.
SimilarImageFile photoFile(const FoundFile& found, bool hasCompanion) {
    SimilarImageFile file{.path = found.path,
                          .fileID = found.fileID,
                          .logicalSize = found.logicalSize,
                          .allocatedSize = found.allocatedSize,
                          .freedAlone = DuplicateStream::freedAlone(found),
                          .modificationDate = found.modificationDate,
                          .addedDate = found.addedDate,
                          .lock = DuplicateLock::resolve(found.path),
                          .hasCompanion = hasCompanion};
    const auto clone = found.linkCount <= 1 ? CloneInfo::read(found.path) : std::nullopt;
    // Recorded only if there are at least two clones and all blocks are shared; a clone that was
    // partly rewritten counts as a file of its own.
    if (clone && clone->cloneCount > 1 && clone->sharesAllBlocks) file.cloneSet = {clone->cloneID, clone->cloneCount};
    return file;
}

/// Exact copies become one picture. Answers the analyses in the order of the pictures.
std::vector<ImageAnalysis> mergeCopies(std::vector<AnalyzedFile> photos, SimilarImageScan& scan) {
    struct Copies {
        std::vector<SimilarImageFile> files;
        // Points into photos, which is this function's own copy and isn't resized, so it stays
        // valid until the return.
        const ImageAnalysis* analysis = nullptr;
    };
    std::map<Sha256Digest, Copies> contents;
    for (AnalyzedFile& photo : photos) {
        Copies& copies = contents[photo.analysis.digest];
        copies.files.push_back(std::move(photo.file));
        // Equal digests mean equal bytes, so the first analysis stands for all copies. Only the
        // file was moved out of the photo; its analysis is still whole.
        if (!copies.analysis) copies.analysis = &photo.analysis;
    }
    std::vector<std::pair<SimilarImage, const ImageAnalysis*>> images;
    for (auto& [digest, copies] : contents)
        images.emplace_back(SimilarImage(std::move(copies.files), *copies.analysis), copies.analysis);
    // The map is in the order of the digests. Sorting has to come before the numbers are given, as
    // they follow the final order.
    std::ranges::sort(images, {}, [](const auto& image) -> const std::string& { return image.first.id(); });

    std::vector<ImageAnalysis> analyses;
    analyses.reserve(images.size());
    for (auto& [image, analysis] : images) {
        // The number is the index in both scan.images and the analyses, starting at 0. This holds
        // only if scan.images is empty at the start.
        image.number = std::uint32_t(analyses.size());
        scan.images.push_back(std::make_shared<const SimilarImage>(std::move(image)));
        analyses.push_back(*analysis);
    }
    return analyses;
}

} // namespace

std::vector<SimilarImageFile> SimilarImageFinder::photoFiles(std::vector<FoundFile> found) {
    std::unordered_set<std::string> companions;
    // Whatever isn't an image leaves the list and only its stem is kept. /a/IMG_1.MOV leaves
    // "/a/img_1", which is also the stem of /a/IMG_1.heic.
    std::erase_if(found, [&](const FoundFile& file) {
        if (SimilarImageRules::isImage(mac::lastComponent(file.path))) return false;
        companions.insert(stem(file.path));
        return true;
    });
    // Makes the choice among hard links predictable: the first path in this order is the one that
    // stays.
    std::ranges::sort(found, {}, &FoundFile::path);
    std::unordered_set<std::uint64_t> seenLinks;
    std::vector<SimilarImageFile> photos;
    // File IDs are remembered only for files with several links. If /a/x.jpg and /b/x.jpg share ID
    // 7, the first insert succeeds and the second fails, so /b/x.jpg is left out.
    for (const FoundFile& file : found)
        if (file.linkCount < 2 || seenLinks.insert(file.fileID).second)
            photos.push_back(photoFile(file, companions.contains(stem(file.path))));
    return photos;
}

std::expected<SimilarImageScan, SimilarImageError>
SimilarImageFinder::find(const std::string& home, const std::string& place,
                         const std::function<void(const SimilarImageProgress&)>& progress) const {
    const auto start = Clock::now();
    Log::similarImages.info(fmt::format("Scan start: root={} min={} workers={}", mac::realPath(place).value_or(place),
                                        minimumSize, reader.workerCount));
    const FileFinder walk{{.minimumAllocatedSize = minimumSize, .privacyProtectedPaths = privacyProtectedPaths},
                          std::make_shared<SimilarImageRules>(home)};
    auto report = walk.find(place);
    if (!report) return std::unexpected(report.error());
    auto files = photoFiles(std::move(report->files));

    // Photos that an earlier search knows aren't read again.
    const auto analyzeStart = Clock::now();
    auto cache = SimilarImageCache::load(cachePath);
    std::vector<AnalyzedFile> photos;
    std::vector<SimilarImageFile> unknown;
    std::vector<HashRequest> requests;
    SimilarImageScan scan{.root = report->root, .fileCount = std::ssize(files)};
    for (SimilarImageFile& file : files) {
        if (const auto* analysis = cache.analysis(file)) {
            photos.push_back({std::move(file), *analysis});
        } else if (file.logicalSize <= mac::Picture::largestFile) {
            // requests[i] and unknown[i] must belong together, and the request has to be made
            // before the file is moved. A photo above largestFile enters neither list and ends up
            // in unreadableCount.
            requests.push_back(file.readRequest());
            unknown.push_back(std::move(file));
        }
    }
    scan.cachedCount = std::ssize(photos);
    const auto reportDone = [&](std::int64_t done) {
        if (progress) progress({done, std::ssize(requests)});
    };
    // Also called when nothing has to be read: the total is then 0 and the fraction is nothing.
    reportDone(0);
    ImageAnalyzer analyzer;
    auto reads =
        reader.map(requests, reportDone, [&](std::span<const std::byte> bytes) { return analyzer.analyze(bytes); });
    // Leaves before update and save, so the stored cache stays as it was.
    if (!reads) return std::unexpected(reads.error());
    // Two things can be missing: the read may have no value, or the analyzer may have made nothing
    // of the bytes.
    for (std::size_t i = 0; i < reads->size(); ++i)
        if (const auto* analysis = (*reads)[i].value(); analysis && *analysis)
            photos.push_back({std::move(unknown[i]), **analysis});
    // Of 100 files with 80 cached and 15 newly analysed, 5 are left.
    scan.unreadableCount = scan.fileCount - std::ssize(photos);
    // Has to run before mergeCopies takes the photos.
    cache.update(scan.root, report->privacySkips, photos);
    cache.save(cachePath);

    const auto matchStart = Clock::now();
    const auto analyses = mergeCopies(std::move(photos), scan);
    auto pairs = ImageMatcher::match(analyses);
    if (!pairs) return std::unexpected(ContentHashError{});
    scan.pairs = std::move(*pairs);
    scan.report = std::move(*report);
    // Loading and saving the cache counts as analysis, merging the copies as matching.
    scan.analyzeDuration = matchStart - analyzeStart;
    scan.matchDuration = Clock::now() - matchStart;
    scan.duration = Clock::now() - start;
    // Needs the images and pairs in place. It runs after the durations are taken, so none of them
    // includes it.
    for (const SimilarityLevel level : mac::allCases<SimilarityLevel>)
        scan.groups[std::size_t(level)] = makeGroups(scan.images, scan.pairs, level);
    scan.logSummary();
    return scan;
}

} // namespace norvale
