/*
 * Measures folders with known block counts, lays them out as rings and compares the segments as
 * short texts. Sizes are chosen so that shares come out as plain hundredths of a turn, and the
 * expected lists fix the order of segments too: a folder's own segments come right after it,
 * before its next sibling.
 */
#include "MeasuredFolder.h"

#include <SpaceLensKit/SunburstLayout.h>
#include <gmock/gmock.h>
#include <gtest/gtest.h>

namespace norvale {
namespace {

using testing::ElementsAre;

/// "name depth/family start-end", in hundredths of a turn.
std::vector<std::string> texts(const SunburstLayout& layout, const DiskTree& tree) {
    std::vector<std::string> texts;
    for (const auto& segment : layout.segments) {
        std::string name = "unscanned";
        if (auto* item = segment.item()) name = tree.itemName(item->item);
        if (auto* others = std::get_if<OtherItems>(&segment.content)) name = std::to_string(others->count) + " others";
        auto hundredths = [](double turn) { return std::to_string(std::lround(turn * 100)); };
        texts.push_back(name + " " + std::to_string(segment.depth) + "/" + std::to_string(segment.family) + " " +
                        hundredths(segment.start) + "-" + hundredths(segment.end));
    }
    return texts;
}

TEST(SunburstLayout, GivesEachChildItsShare) {
    MeasuredFolder home;
    home.writeBlocks("photos/holiday/a", 30);
    home.writeBlocks("photos/b", 30);
    home.writeBlocks("Tool.app/inside", 20);
    home.writeBlocks("file", 20);
    home.write("empty", "");
    home.measure();
    auto layout = layoutSunburst(DiskTree::root, *home.tree);
    // Of 100 blocks photos has 60, so it ends at 60. Equal sizes go by name, b before holiday. The
    // app is one piece without its contents, and the empty file gets no segment.
    EXPECT_THAT(texts(layout, *home.tree), ElementsAre("photos 1/0 0-60", "b 2/0 0-30", "holiday 2/0 30-60",
                                                       "a 3/0 30-60", "file 1/1 60-80", "Tool.app 1/2 80-100"));
    EXPECT_EQ(layout.segmentIndex(1, 0), 0u);
    // A border belongs to the segment that begins there: 0.3 is holiday, not b.
    EXPECT_EQ(layout.segmentIndex(2, 0.3), 2u);
    EXPECT_EQ(layout.segmentIndex(2, 0.6), std::nullopt);
    EXPECT_EQ(layout.segmentIndex(home.item("photos/b")), 1u);

    // With 50 unscanned blocks the total is 150, so photos shrinks to 60/150 = 40 hundredths. The
    // unscanned part takes its place by size, and a depth of 1 leaves out the inner folders.
    auto disk = layoutSunburst(DiskTree::root, *home.tree, 50 * 4096, 1);
    EXPECT_EQ(disk.total, 150 * 4096);
    EXPECT_THAT(texts(disk, *home.tree),
                ElementsAre("photos 1/0 0-40", "unscanned 1/1 40-73", "file 1/2 73-87", "Tool.app 1/3 87-100"));
    EXPECT_TRUE(layoutSunburst(home.folder("Tool.app"), *home.tree, 0, 0).segments.empty());
}

TEST(SunburstLayout, FoldsWhatIsTooSmall) {
    MeasuredFolder home;
    home.writeBlocks("folder/large", 1000);
    for (auto name : {"folder/x", "folder/y", "z"})
        home.writeBlocks(name, 1);
    home.measure();
    // One block of 1003 is folded even when it is alone, like z. Inside a folder the rest keeps
    // the folder's family; at the top it has -1.
    EXPECT_THAT(texts(layoutSunburst(DiskTree::root, *home.tree), *home.tree),
                ElementsAre("folder 1/0 0-100", "large 2/0 0-100", "2 others 2/0 100-100", "1 others 1/-1 100-100"));
}

} // namespace
} // namespace norvale
