/*
 * Builds small home folders with files of known block counts, measures them into a disk tree and
 * checks what a search by name finds there. The helper below turns matches into names, so expected
 * lists also fix the order: larger items first.
 */
#include "MeasuredFolder.h"

#include <SpaceLensKit/SpaceSearch.h>
#include <Tasks/Cancellation.h>
#include <gmock/gmock.h>
#include <gtest/gtest.h>

namespace norvale {
namespace {

std::vector<std::string> found(const MeasuredFolder& home, std::string_view text) {
    std::vector<std::string> names;
    for (const auto& match : SpaceSearch::search(text, *home.tree)->matches)
        names.push_back(home.tree->itemName(match.item));
    return names;
}

TEST(SpaceSearch, FindsPartsOfNames) {
    MeasuredFolder home;
    home.writeBlocks("Café Notes/README.md", 3);
    home.writeBlocks("Notes.app/notes inside", 2);
    home.writeBlocks("Threads.txt", 4);
    home.writeBlocks("Résumé.pdf", 1);
    home.measure();
    using Names = std::vector<std::string>;
    // The spaces around the text are dropped. Threads.txt, with 4 blocks, comes before README.md
    // with 3.
    EXPECT_EQ(found(home, " read "), (Names{"Threads.txt", "README.md"}));
    // "notes inside" is no match: what an app bundle holds is not listed.
    EXPECT_EQ(found(home, "notes"), (Names{"Café Notes", "Notes.app"}));
    EXPECT_EQ(found(home, "resume"), Names{"Résumé.pdf"});
    EXPECT_EQ(found(home, "CAFÉ"), Names{"Café Notes"});
    EXPECT_EQ(found(home, mac::lastComponent(home.path())), Names());
    EXPECT_EQ(SpaceSearch::search(" \t", *home.tree)->totalCount, 0);

    auto removed = home.item("Café Notes");
    home.tree = home.tree->removing(std::vector{DiskTree::Removal{removed.item, removed.parent}});
    EXPECT_EQ(found(home, "read"), Names{"Threads.txt"});
}

TEST(SpaceSearch, KeepsTheLargestAndCountsAll) {
    MeasuredFolder home;
    // The 600 odd numbers get one block each and item700 gets two, so 601 items have a size and no
    // empty one belongs among the 500 kept.
    for (int i = 0; i < 1200; ++i)
        home.writeBlocks("item" + std::to_string(i), i == 700 ? 2 : i % 2);
    home.measure();
    auto result = *SpaceSearch::search("ITEM", *home.tree);
    EXPECT_EQ(result.totalCount, 1200);
    ASSERT_EQ(result.matches.size(), 500u);
    EXPECT_EQ(home.tree->itemName(result.matches.front().item), "item700");
    EXPECT_EQ(home.tree->itemAllocatedBytes(result.matches.back().item), 4096);
    // A limit of zero still counts.
    EXPECT_EQ(SpaceSearch::search("item", *home.tree, 0)->totalCount, 1200);
    EXPECT_TRUE(SpaceSearch::search("item", *home.tree, 0)->matches.empty());

    // The scope makes the cancelled task the current one, so the search answers with no result at
    // all.
    auto task = std::make_shared<mac::RunningTask>();
    task->cancel();
    mac::RunningTask::Scope scope(task);
    EXPECT_FALSE(SpaceSearch::search("item", *home.tree));
}

} // namespace
} // namespace norvale
