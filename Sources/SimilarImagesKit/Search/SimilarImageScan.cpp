/*
 * Builds the groups of a level from matched pairs and logs a summary of the search. ImageMatcher
 * answers groups of image numbers, which makeGroups turns into shared images, gives a kind and
 * sorts. The numbers serve as indices into the images, so both must come from the same scan.
 */
#include "SimilarImageScan.h"

#include "ImageMatcher.h"
#include "Log.h"

#include <CoreKit/LogFormat.h>

#include <algorithm>
#include <unordered_set>

#include <fmt/format.h>

namespace norvale {
namespace {

// Packs two numbers into one without collisions; widening before the shift keeps the first from
// being lost. The order counts: (1, 2) gives 4294967298, (2, 1) gives 8589934593.
std::uint64_t key(std::uint32_t first, std::uint32_t second) { return std::uint64_t(first) << 32 | second; }

SimilarGroupKind kindOf(const SimilarImageGroup::Images& images, const std::unordered_set<std::uint64_t>& sameFrames) {
    const auto documents = std::ranges::count_if(images, [](const auto& image) { return image->isDocument; });
    // Half is enough: one document of two gives 2 >= 2, one of three gives 2 >= 3 and goes on to
    // the frames.
    if (documents * 2 >= std::ssize(images)) return SimilarGroupKind::documents;
    // Each pair must be of the same frame, not just a chain of them: four images need all six
    // pairs. The lookup puts the earlier member first, so members must stand in the order that the
    // pairs use.
    for (std::size_t second = 1; second < images.size(); ++second)
        for (std::size_t first = 0; first < second; ++first)
            if (!sameFrames.contains(key(images[first]->number, images[second]->number)))
                return SimilarGroupKind::similarShots;
    return SimilarGroupKind::samePhoto;
}

std::string levelSummary(SimilarityLevel level, const SimilarGroups& groups) {
    std::size_t extras = 0, largest = 0;
    std::int64_t bytes = 0;
    std::array<int, mac::allCases<SimilarGroupKind>.size()> kinds{};
    for (const auto& group : groups) {
        // Counts all images but one, so a group of three adds 2. An empty group would wrap around.
        extras += group->images().size() - 1;
        largest = std::max(largest, group->images().size());
        bytes += group->reclaimableBytes();
        ++kinds[std::size_t(group->kind())];
    }
    auto text = fmt::format("Level {}: groups={} extras={} extraBytes={} largest={}", mac::caseName(level),
                            groups.size(), extras, LogFormat::bytes(bytes), largest);
    for (const SimilarGroupKind kind : mac::allCases<SimilarGroupKind>)
        text += fmt::format(" {}={}", mac::caseName(kind), kinds[std::size_t(kind)]);
    return text;
}

} // namespace

SimilarGroups makeGroups(const std::vector<std::shared_ptr<const SimilarImage>>& images,
                         const std::vector<ImagePair>& pairs, SimilarityLevel level) {
    std::unordered_set<std::uint64_t> sameFrames;
    for (const ImagePair& pair : pairs)
        if (pair.isSameFrame) sameFrames.insert(key(pair.first, pair.second));
    SimilarGroups groups;
    for (const auto& numbers : ImageMatcher::groups(pairs, level)) {
        SimilarImageGroup::Images members;
        for (const std::uint32_t number : numbers)
            members.push_back(images[number]);
        // Must be found before the members are moved into the group.
        const auto kind = kindOf(members, sameFrames);
        groups.push_back(std::make_shared<const SimilarImageGroup>(kind, std::move(members)));
    }
    // Equal sizes are ordered by ID, so that the list doesn't depend on the order in which the
    // groups were made.
    std::ranges::sort(groups, [](const auto& one, const auto& other) {
        if (one->reclaimableBytes() != other->reclaimableBytes())
            return one->reclaimableBytes() > other->reclaimableBytes();
        return one->id() < other->id();
    });
    return groups;
}

void SimilarImageScan::logSummary() const {
    const auto companions = std::ranges::count_if(images, [](const auto& image) { return image->file.hasCompanion; });
    Log::similarImages.info(fmt::format(
        "Scan done: files={} unique={} cached={} unreadable={} pairs={} companions={} duration={} walk={} analyze={} "
        "match={} icloudFiles={} issues={}",
        fileCount, images.size(), cachedCount, unreadableCount, pairs.size(), companions, LogFormat::duration(duration),
        LogFormat::duration(report.duration), LogFormat::duration(analyzeDuration), LogFormat::duration(matchDuration),
        report.skippedDatalessFiles, report.issueCount));
    if (const auto note = report.privacyNote()) Log::similarImages.info(*note);
    // The groups are indexed by the level's value, so makeGroups must have filled them before.
    for (const SimilarityLevel level : mac::allCases<SimilarityLevel>)
        Log::similarImages.info(levelSummary(level, groups[std::size_t(level)]));
}

} // namespace norvale
