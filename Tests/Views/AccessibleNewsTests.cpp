/*
 * Feeds successive lists of alerts, dialogs and progress to `news` and records in `told` which
 * identities are announced. Alerts are told later through the main queue, so tests call `waitFor`
 * before comparing; progress is told within `follow`.
 */
#include <gtest/gtest.h>

#include <Tasks/MainQueue.h>
#include <Views/AccessibleNews.h>

using namespace mac;

namespace {

struct AccessibleNewsTest : testing::Test {
    static AccessibleNode node(std::uint64_t identity, Role role, const std::string& label,
                               std::optional<double> number = {}) {
        return {.words = {.role = role, .label = label, .number = number}, .identity = identity};
    }
    /// The window's name and how many files it found.
    static std::vector<AccessibleNode> files(int count) {
        return {node(1, Role::alert, "Files"), node(2, Role::alert, std::to_string(count))};
    }
    void waitFor(std::size_t count) {
        ASSERT_TRUE(MainQueue::runUntil([&] { return told.size() >= count; })) << "not told";
    }

    // Stands before news, whose callback writes to it, so it outlives news on destruction.
    std::vector<std::uint64_t> told;
    AccessibleNews news{[this](std::uint64_t identity, Role) { told.push_back(identity); }};
    using Told = std::vector<std::uint64_t>;
};

} // namespace

TEST_F(AccessibleNewsTest, ATextIsToldOnceItRestsAndNotAgainAfterASheet) {
    // The counts follow without a pause, so 0 and 1 are replaced before they are told.
    for (int count : {0, 1, 2})
        news.follow(files(count));
    waitFor(2);
    EXPECT_EQ(told, (Told{1, 2}));

    news.follow({node(3, Role::dialog, "Remove 2 files?")});
    news.follow(files(0));
    waitFor(3);
    // An empty list, unlike a sheet, makes the window's texts new again: even the unchanged name
    // is told.
    news.follow({});
    news.follow(files(0));
    waitFor(5);
    EXPECT_EQ(told, (Told{1, 2, 2, 1, 2})) << "only the count was new behind the sheet";
}

TEST_F(AccessibleNewsTest, ATextThatASheetHidesIsToldAfterwards) {
    news.follow(files(0));
    news.follow({node(3, Role::dialog, "Remove 2 files?"), node(4, Role::alert, "In use")});
    waitFor(1);
    EXPECT_EQ(told, Told{4});
    news.follow(files(0));
    waitFor(3);
    EXPECT_EQ(told, (Told{4, 1, 2}));
}

TEST_F(AccessibleNewsTest, WhatABarBeginsWithIsNoNews) {
    auto text = [](std::uint64_t identity, const std::string& label) {
        auto inBar = node(identity, Role::alert, label);
        // Groups the texts under 9. The first ones stay untold; later the changed text 1 and the
        // added text 4 are told, the unchanged text 2 isn't.
        inBar.changesOf = 9;
        return inBar;
    };
    news.follow({text(1, "Check files"), text(2, "5 files"), node(3, Role::alert, "Files")});
    waitFor(1);
    news.follow({text(1, "1 file checked"), text(2, "5 files"), text(4, "The list has changed")});
    waitFor(3);
    EXPECT_EQ(told, (Told{3, 1, 4}));
}

TEST_F(AccessibleNewsTest, ANoticeIsToldOnceHoweverOftenItComesBack) {
    auto notice = node(1, Role::alert, "No access");
    notice.words.isToldOnce = true;
    for (std::uint64_t title : {2, 3}) {
        // The identity differs each round, so the notice can't be recognised by it. The title
        // doubles as the expected total: 2, then 3.
        notice.identity = title * 10;
        news.follow({notice, node(title, Role::alert, "Files")});
        waitFor(title);
    }
    EXPECT_EQ(told, (Told{20, 2, 3}));
}

TEST_F(AccessibleNewsTest, EachPercentOfATaskIsToldAtOnce) {
    // 0.101 and 0.102 are both 10 percent and are told once; 0.2 is told again.
    for (double done : {0.101, 0.102, 0.2})
        news.follow({node(1, Role::progress, "Scanning", done)});
    EXPECT_EQ(told, (Told{1, 1}));
}
