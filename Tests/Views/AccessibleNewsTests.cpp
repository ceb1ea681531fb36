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

    std::vector<std::uint64_t> told;
    AccessibleNews news{[this](std::uint64_t identity, Role) { told.push_back(identity); }};
    using Told = std::vector<std::uint64_t>;
};

} // namespace

TEST_F(AccessibleNewsTest, ATextIsToldOnceItRestsAndNotAgainAfterASheet) {
    for (int count : {0, 1, 2})
        news.follow(files(count));
    waitFor(2);
    EXPECT_EQ(told, (Told{1, 2}));

    news.follow({node(3, Role::dialog, "Remove 2 files?")});
    news.follow(files(0));
    waitFor(3);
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

TEST_F(AccessibleNewsTest, EachPercentOfATaskIsToldAtOnce) {
    for (double done : {0.101, 0.102, 0.2})
        news.follow({node(1, Role::progress, "Scanning", done)});
    EXPECT_EQ(told, (Told{1, 1}));
}
