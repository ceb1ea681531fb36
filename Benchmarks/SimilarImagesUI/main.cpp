/*
 * Drives the view of similar photos through a fixed script of level changes, clicks and typing,
 * and lets Frames measure each step. The invented scan is shown in the session before the view is
 * built, so the first frame already has all the groups. The steps build on one another: checks
 * made early are still there when the level changes again. The result of the report is the
 * program's exit status.
 */
#include <Frames/Frames.h>
#include <Services/Users.h>
#include <SimilarImagesUI/SimilarImagesRootView.h>

#include <filesystem>
#include <string>

// Uses the section with 10,000 groups of photos. Each answer must come within a frame.
namespace norvale {
namespace {

// Makes four images for each group, so 10,000 groups have 40,000 images.
SimilarImageScan inventScan(std::uint32_t groupCount) {
    SimilarImageScan scan{.root = "/Users/ann"};
    for (std::uint32_t number = 0; number < 4 * groupCount; ++number) {
        // Sizes from 1,000,000 to 1,976,000 bytes, which repeat after 977 images.
        const std::int64_t size = 1'000'000 + number % 977 * 1000;
        // 4000 images share a folder, so image 4001 is in "Year 1". Starting at 100,000 gives
        // every name six digits here.
        SimilarImage image({{.path = "/Users/ann/Pictures/Year " + std::to_string(number / 4000) + "/IMG_" +
                                     std::to_string(100'000 + number) + ".jpg",
                             .logicalSize = size,
                             .allocatedSize = size,
                             .freedAlone = size}},
                           {.pixelWidth = 4032, .pixelHeight = 3024});
        // The number equals the image's place in scan.images.
        image.number = number;
        scan.images.push_back(std::make_shared<const SimilarImage>(std::move(image)));
    }
    for (std::size_t level = 0; level < scan.groups.size(); ++level)
        for (std::uint32_t group = 0; group < groupCount; ++group) {
            // Each group has its own stretch of four images, whatever the level.
            const auto first = scan.images.begin() + 4 * group;
            // A group takes the first 2, 3 or 4 of its stretch, depending on the level, so it
            // never reaches into the next one. At level 1, group 5 holds images 20 to 22.
            scan.groups[level].push_back(std::make_shared<const SimilarImageGroup>(
                SimilarGroupKind::similarShots, SimilarImageGroup::Images(first, first + 2 + std::int64_t(level) % 3)));
        }
    return scan;
}

} // namespace
} // namespace norvale

int main() {
    using namespace norvale;
    mac::setHomeFolder(std::filesystem::temp_directory_path() / "norvale-benchmark"); // the level is stored there
    AccessStore access{Edition::direct};
    SimilarImagesSession session{access};
    session.show(inventScan(10'000));
    Frames frames(SimilarImagesRootView{session});
    frames.change("another level", [&] { session.setLevel(SimilarityLevel::somewhatSimilar); });
    frames.change("and back", [&] { session.setLevel(SimilarityLevel::verySimilar); });
    frames.click("Select All But Best");
    // Images 0 and 1, the first two of the first group, which are in it at every level.
    frames.click("Move IMG_100000.jpg to the Trash");
    frames.click("Move IMG_100001.jpg to the Trash");
    frames.change("another level with checked photos", [&] { session.setLevel(SimilarityLevel::looselySimilar); });
    frames.click("Search");
    // In lower case, though the names have capitals. It fits IMG_120000 to IMG_120099, a hundred
    // of the 40,000.
    frames.type("img_1200");
    return frames.report();
}
