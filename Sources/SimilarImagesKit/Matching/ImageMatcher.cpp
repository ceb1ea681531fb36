/*
 * Compares the prints of all photos with each other and keeps the pairs that are close enough.
 * Workers fetch blocks of photos from a shared counter and write to the slot of their block only,
 * so the results need no lock and have the same order with any number of workers. In a block,
 * similarity alone sorts out most work before makePair looks at distance, time and gray pixels.
 * What is kept suits the loosest level; belongsTo narrows it down later without another
 * comparison.
 */
#include "ImageMatcher.h"

#include "PrintMatrix.h"

#include <Tasks/Cancellation.h>
#include <Tasks/Workers.h>

#include <algorithm>
#include <atomic>
#include <cmath>
#include <cstdlib>
#include <thread>

namespace norvale {
namespace {

// Matches the greatest distance in makePair: the root of 2 - 2 * 0.82 is 0.6. Change both
// together.
constexpr float leastSimilarity = 0.82F;
constexpr std::size_t mostPairs = 60, mostPendingPairs = 240; // of one photo with later ones

bool isSameFrame(const ImageAnalysis& one, const ImageAnalysis& other) {
    constexpr int leastMeanDifference = 2;
    int difference = 0;
    for (std::size_t pixel = 0; pixel < one.gray.size(); ++pixel)
        difference += std::abs(one.gray[pixel] - other.gray[pixel]);
    // Compares sums to avoid a division: with 1024 pixels the differences must add up to less than
    // 2048.
    return difference < leastMeanDifference * int(one.gray.size());
}

/// Nothing when the photos aren't alike enough for the time between them.
std::optional<ImagePair> makePair(std::span<const ImageAnalysis> photos, std::size_t first, std::size_t second,
                                  float similarity) {
    constexpr float mostNearDistance = 0.6F, mostDistance = 0.5F;
    constexpr double nearSeconds = 60;
    const auto &one = photos[first], &other = photos[second];
    // The distance of two prints of length 1 follows from their scalar product: 0.875 gives 0.5.
    // Rounding can lift the product of equal prints above 1, and the root of a negative number
    // would be NaN.
    ImagePair pair{std::uint32_t(first), std::uint32_t(second), std::sqrt(std::max(0.0F, 2 - 2 * similarity))};
    const bool areTimesKnown = one.captureTime && other.captureTime;
    pair.isNear = areTimesKnown && std::abs(*one.captureTime - *other.captureTime) <= nearSeconds;
    // Pictures taken at different times can't be the same one.
    pair.isSameFrame = (!areTimesKnown || *one.captureTime == *other.captureTime) && isSameFrame(one, other);
    // At the distance 0.5 a pair passes when it was taken within a minute, as 0.5 < 0.6, but not
    // otherwise, as the bound itself is excluded.
    if (!pair.isSameFrame && !(pair.distance < (pair.isNear ? mostNearDistance : mostDistance))) return {};
    return pair;
}

void keepNearest(std::vector<ImagePair>& pairs) {
    std::ranges::stable_sort(pairs, {}, &ImagePair::distance);
    // Callers must pass at least 60 pairs: with fewer, this would add empty ones instead of
    // cutting.
    pairs.resize(mostPairs);
}

/// The pairs of the photos from `start` on, as many as a block has, with all later ones.
std::vector<ImagePair> matchBlock(std::span<const ImageAnalysis> photos, const PrintMatrix& prints, std::size_t start) {
    const auto block = prints.block(start);
    std::vector<std::vector<ImagePair>> pairs(std::min(PrintMatrix::blockSize, photos.size() - start));
    PrintMatrix::Similarities similarities;
    for (std::size_t row = start; row < photos.size(); row += PrintMatrix::rowsAtOnce) {
        prints.compare(row, block, similarities);
        for (std::size_t second = row; second < std::min(row + PrintMatrix::rowsAtOnce, photos.size()); ++second) {
            // Only photos before the second one count, so each pair comes up once and no photo
            // meets itself. For the start 512 and the second photo 514 these are 512 and 513.
            const auto earlier = std::span(similarities[second - row]).first(std::min(pairs.size(), second - start));
            float largest = 0;
            for (const float similarity : earlier)
                largest = similarity > largest ? similarity : largest;
            // Skips the slower loop below for a photo that resembles none of the block.
            if (!(largest > leastSimilarity)) continue;
            for (std::size_t column = 0; column < earlier.size(); ++column) {
                if (!(earlier[column] > leastSimilarity)) continue;
                const auto pair = makePair(photos, start + column, second, earlier[column]);
                if (!pair) continue;
                pairs[column].push_back(*pair);
                // Cutting 240 pairs to 60 now and then bounds the memory. It loses nothing, since
                // a pair that is cut has 60 others at least as close.
                if (pairs[column].size() == mostPendingPairs) keepNearest(pairs[column]);
            }
        }
    }
    std::vector<ImagePair> all;
    for (auto& ofPhoto : pairs) {
        if (ofPhoto.size() > mostPairs) keepNearest(ofPhoto);
        all.insert(all.end(), ofPhoto.begin(), ofPhoto.end());
    }
    return all;
}

/// From which distance on photos no longer belong together.
struct Bounds {
    float near, otherwise;
};

// Photos taken close together may differ more at all levels but the strictest.
Bounds boundsOf(SimilarityLevel level) {
    switch (level) {
    case SimilarityLevel::almostIdentical: return {0.3F, 0.3F};
    case SimilarityLevel::verySimilar: return {0.4F, 0.3F};
    case SimilarityLevel::somewhatSimilar: return {0.5F, 0.4F};
    case SimilarityLevel::looselySimilar: break;
    }
    // The loosest level has the bounds of makePair, so every pair that match keeps belongs to it.
    return {0.6F, 0.5F};
}

} // namespace

bool ImagePair::belongsTo(SimilarityLevel level) const {
    const Bounds bounds = boundsOf(level);
    return isSameFrame || distance < (isNear ? bounds.near : bounds.otherwise);
}

std::optional<std::vector<ImagePair>> ImageMatcher::match(std::span<const ImageAnalysis> photos) {
    const PrintMatrix prints(photos);
    // Rounds up: 1000 photos make 2 blocks of 512, the second one partly filled.
    std::vector<std::vector<ImagePair>> blocks((photos.size() + PrintMatrix::blockSize - 1) / PrintMatrix::blockSize);
    std::atomic<std::size_t> next = 0;
    // The system may report 0 processors when it doesn't know their number.
    const auto workers = std::min(std::size_t(std::max(1U, std::thread::hardware_concurrency())), blocks.size());
    mac::parallel(int(workers), [&](int) {
        for (std::size_t block; !mac::isCancelled() && (block = next++) < blocks.size();)
            blocks[block] = matchBlock(photos, prints, block * PrintMatrix::blockSize);
    });
    // Blocks that were left out are empty and would look like photos without a match, so a partial
    // result isn't given out.
    if (mac::isCancelled()) return {};
    std::vector<ImagePair> pairs;
    for (const auto& block : blocks)
        pairs.insert(pairs.end(), block.begin(), block.end());
    return pairs;
}

} // namespace norvale
