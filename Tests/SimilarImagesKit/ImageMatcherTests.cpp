/*
 * Checks how photos are paired by the distance of their prints and by their capture times, and how
 * pairs become groups. The matcher takes analyses and returns pairs of indices with a distance and
 * two flags, isNear and isSameFrame. Groups are then formed from the pairs alone for a chosen
 * level, so another level needs no new comparison. The analyses are made by hand, which sets
 * distances exactly.
 */
#include <SimilarImagesKit/ImageMatcher.h>

#include <Data/CaseNames.h>
#include <Tasks/Cancellation.h>
#include <cmath>
#include <gmock/gmock.h>

namespace norvale {
namespace {

using namespace testing;
using enum SimilarityLevel;

/// A photo whose print lies that far from the print at 0, measured as pairs are.
ImageAnalysis photo(double distance, std::optional<double> time = {}, std::uint8_t gray = 0) {
    // Two unit vectors at an angle a lie 2 * sin(a / 2) apart, and this is solved for a. For 1.2
    // the angle is about 1.287, which gives the elements 9175 and 31456. The distance may be 2 at
    // most.
    const double angle = 2 * std::asin(distance / 2);
    ImageAnalysis analysis{.captureTime = time};
    analysis.print[0] = std::int16_t(std::lround(std::cos(angle) * 32767));
    analysis.print[200] = std::int16_t(std::lround(std::sin(angle) * 32767));
    analysis.gray.fill(gray);
    return analysis;
}

std::vector<ImagePair> match(const std::vector<ImageAnalysis>& photos) { return *ImageMatcher::match(photos); }

TEST(ImageMatcherTest, LooksAtLikenessAndTime) {
    // At 0.55 two photos need times no more than 60 seconds apart to be a pair, while 0.45 is
    // enough without a common time. The same frame allows a gray difference of 1 but not of 2, and
    // two known times that differ rule it out even for equal pictures.
    const struct {
        const char* what;
        ImageAnalysis one, other;
        bool isPair, isNear, isSameFrame;
    } cases[] = {
        {"the same picture", photo(0), photo(0), true, false, true},
        {"too different", photo(0), photo(0.61, 0), false, false, false},
        {"a minute apart", photo(0, 0), photo(0.55, 60), true, true, false},
        {"more than a minute apart", photo(0, 0), photo(0.55, 61), false, false, false},
        {"without a time", photo(0), photo(0.45, 5, 90), true, false, false},
        {"the same moment and frame", photo(0, 7, 10), photo(0.55, 7, 11), true, true, true},
        {"the same moment, another frame", photo(0, 7, 10), photo(0.55, 7, 12), true, true, false},
        {"other moments can't be the same frame", photo(0, 7), photo(0, 8), true, true, false},
    };
    for (const auto& each : cases) {
        SCOPED_TRACE(each.what);
        const auto pairs = match({each.one, each.other});
        ASSERT_EQ(pairs.size(), std::size_t(each.isPair));
        if (pairs.empty()) continue;
        EXPECT_EQ(pairs[0].isNear, each.isNear);
        EXPECT_EQ(pairs[0].isSameFrame, each.isSameFrame);
    }
    EXPECT_THAT(match({}), IsEmpty());
    EXPECT_THAT(match({photo(0)}), IsEmpty());
}

TEST(ImageMatcherTest, ComparesEveryTwoPhotosOnceAndKeepsTheNearest) {
    // Two scenes in turns. Photos are compared in blocks of 512.
    std::vector<ImageAnalysis> photos;
    // Even photos drift slowly from 0 to about 0.33, odd ones all lie at 1.2, so pairs form within
    // a scene but not across. Times 1000 seconds apart keep the photos from being near in time.
    for (int i = 0; i < 1100; ++i)
        photos.push_back(photo(i % 2 == 0 ? 0.0003 * i : 1.2, 1000 * i));
    const auto pairs = match(photos);
    std::map<std::uint32_t, std::vector<std::uint32_t>> partners;
    for (const ImagePair& pair : pairs)
        partners[pair.first].push_back(pair.second);
    // Photo 0 resembles all 549 later even photos, but just the nearest 60 are kept: 2, 4 and so
    // on up to 120.
    EXPECT_THAT(partners[0], SizeIs(60));
    EXPECT_THAT(partners[0], UnorderedElementsAreArray([] {
                    std::vector<std::uint32_t> nearest;
                    for (std::uint32_t i = 1; i <= 60; ++i)
                        nearest.push_back(2 * i);
                    return nearest;
                }()));
    // A pair is listed under its lower index, so photo 1000 has the 49 partners 1002 to 1098, and
    // 1098, the last of its scene, has none.
    EXPECT_THAT(partners[1000], SizeIs(49));
    EXPECT_THAT(partners[1098], IsEmpty());
    EXPECT_TRUE(std::ranges::is_sorted(pairs, {}, &ImagePair::first));
}

TEST(ImageMatcherTest, GroupsPhotosThatAreAllAlike) {
    // Photos 0 and 2 both resemble photo 1, but without a pair of their own they may not share a
    // group. The nearer pair then wins and photo 2 is left out.
    const ImagePair near{0, 1, 0.1F}, far{1, 2, 0.2F}, both{0, 2, 0.25F};
    EXPECT_THAT(ImageMatcher::groups(std::vector{near, far}, verySimilar), ElementsAre(ElementsAre(0, 1)));
    EXPECT_THAT(ImageMatcher::groups(std::vector{near, far, both}, verySimilar), ElementsAre(ElementsAre(0, 1, 2)));
    EXPECT_THAT(ImageMatcher::groups({}, verySimilar), IsEmpty());
}

TEST(ImageMatcherTest, LevelsAreStricterWithoutACommonMoment) {
    // Writes one mark for each level, in the order of allCases, from the strictest to the loosest.
    const auto levels = [](const ImagePair& pair) {
        std::string levels;
        for (const auto level : mac::allCases<SimilarityLevel>)
            levels += pair.belongsTo(level) ? "x" : "-";
        return levels;
    };
    EXPECT_EQ(levels({0, 1, 0.45F, true}), "--xx");
    EXPECT_EQ(levels({0, 1, 0.45F, false}), "---x");
    EXPECT_EQ(levels({0, 1, 0.3F, true}), "-xxx");
    // The same frame belongs to all levels, whatever its distance.
    EXPECT_EQ(levels({0, 1, 0.59F, false, true}), "xxxx");
}

} // namespace
} // namespace norvale
