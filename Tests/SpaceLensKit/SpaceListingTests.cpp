/*
 * Tests how the children of a folder become the entries of a listing: large ones first, equal ones
 * by name, and many small ones folded into a single last entry. When bytes of the disk are outside
 * the scan, an entry for them takes its place by size. Each test measures real files, builds the
 * listing of the root and compares its entries.
 */
#include "MeasuredFolder.h"

#include <SpaceLensKit/SpaceListing.h>
#include <gmock/gmock.h>
#include <gtest/gtest.h>

namespace norvale {
namespace {

using testing::ElementsAre;

/// "large", "small", "5 folded", "unscanned" …
std::vector<std::string> texts(const SpaceListing& listing, const DiskTree& tree) {
    std::vector<std::string> texts;
    for (const auto& entry : listing.entries) {
        if (auto* item = std::get_if<DiskTree::Item>(&entry))
            texts.push_back(tree.itemName(*item));
        else if (auto* smaller = std::get_if<SmallerItems>(&entry))
            texts.push_back(std::to_string(smaller->count) + " folded");
        else
            texts.push_back("unscanned");
    }
    return texts;
}

TEST(SpaceListing, FoldsManySmallChildren) {
    // A share of 1/150, about 0.67 percent, is enough to be listed, but 1/311, about 0.32, is not.
    // Then the first 12 stay and 299 are folded, which makes 13 entries. In the last two rows 10
    // small children are still listed one by one, while 11 become one entry.
    struct Case {
        int equalOnes, smallOnes;
        std::size_t entries;
        std::int64_t folded;
    } cases[] = {
        {12, 0, 12, 0},    // however small
        {150, 0, 150, 0},  // two thirds of a percent each
        {311, 0, 13, 299}, // too little each: only the first ones
        {12, 10, 22, 0},   // not worth folding
        {12, 11, 13, 11},
    };
    for (auto [equalOnes, smallOnes, entries, folded] : cases) {
        MeasuredFolder home;
        // With 50 blocks each, the twelve large files have a share far above the limit, and the
        // empty ones have none.
        for (int i = 0; i < equalOnes; ++i)
            home.writeBlocks("equal" + std::to_string(i), smallOnes ? 50 : 1);
        for (int i = 0; i < smallOnes; ++i)
            home.write("empty" + std::to_string(i), "");
        home.measure();
        auto listing = buildListing(DiskTree::root, *home.tree);
        EXPECT_EQ(listing.entries.size(), entries) << equalOnes << " " << smallOnes;
        EXPECT_EQ(listing.total, home.tree->directoryAllocatedBytes(DiskTree::root));
        auto* smaller = std::get_if<SmallerItems>(&listing.entries.back());
        // A listing without a folded entry has to match an expected count of 0.
        ASSERT_EQ(smaller ? smaller->count : 0, folded);
        if (!smaller) continue;
        auto items = smaller->items(*home.tree);
        ASSERT_EQ(std::ssize(items), folded);
        std::int64_t bytes = 0;
        // The folded entry must stand for exactly the items it can list, in number and in bytes.
        for (auto item : items)
            bytes += home.tree->itemAllocatedBytes(item);
        EXPECT_EQ(smaller->bytes, bytes);
    }
}

TEST(SpaceListing, OrdersByNameWhatIsEquallyLarge) {
    MeasuredFolder home;
    for (int i = 0; i < 400; ++i)
        home.writeBlocks("Item " + std::to_string(i), 1);
    home.measure();
    auto listing = buildListing(DiskTree::root, *home.tree);
    // Names are compared with their numbers, so "Item 2" comes before "Item 10". Of 400 equal
    // files 12 are shown, which leaves 388.
    EXPECT_EQ(texts(listing, *home.tree),
              (std::vector<std::string>{"Item 0", "Item 1", "Item 2", "Item 3", "Item 4", "Item 5", "Item 6", "Item 7",
                                        "Item 8", "Item 9", "Item 10", "Item 11", "388 folded"}));
    // The folded items carry on in the same order, from 12 to 399.
    auto items = std::get<SmallerItems>(listing.entries.back()).items(*home.tree);
    EXPECT_EQ(home.tree->itemName(items.front()), "Item 12");
    EXPECT_EQ(home.tree->itemName(items.back()), "Item 399");
}

TEST(SpaceListing, PlacesTheRestOfTheDiskByItsSize) {
    MeasuredFolder home;
    home.writeBlocks("large", 9);
    home.writeBlocks("small", 1);
    home.measure();
    // The two files take 36'864 and 4'096 bytes. Nothing unscanned adds no entry, a single byte
    // comes last, 20'000 falls between the files and 900'000 comes first.
    auto entries = [&](std::int64_t unscanned) {
        return texts(buildListing(DiskTree::root, *home.tree, unscanned), *home.tree);
    };
    EXPECT_THAT(entries(0), ElementsAre("large", "small"));
    EXPECT_THAT(entries(1), ElementsAre("large", "small", "unscanned"));
    EXPECT_THAT(entries(20'000), ElementsAre("large", "unscanned", "small"));
    EXPECT_THAT(entries(900'000), ElementsAre("unscanned", "large", "small"));
}

} // namespace
} // namespace norvale
