/*
 * Tests the list of trashed files with real files in a test home: what it keeps and saves, and
 * what putting a record back does to the files, the list and the notice. A put back ends later on
 * the main queue, so the tests have to run that queue before they look at the outcome.
 */
#include <CommonUI/TrashHistoryModel.h>

#include <CoreKit/LogRecorder.h>
#include <Support/TestHome.h>
#include <gmock/gmock.h>

using namespace norvale;
using namespace testing;

namespace {

constexpr LogChannel channel{"test"};

struct TrashHistoryModelTest : Test {
    TestHome home;
    LogRecorder log;
    // Read through the fixture each time a destination is checked, so a test can change it after
    // making the model.
    bool allowsPutBack = true;

    // Every model uses the same file name, so a second one made in a test stands for the next
    // launch.
    TrashHistoryModel makeModel(TrashNoun noun = TrashNoun::file) {
        return {"history.json", channel, noun, [this] {
                    return TrashRestorer{.home = home.path(),
                                         .isAllowedDestination = [this](auto&, auto&) { return allowsPutBack; },
                                         .log = channel};
                }};
    }

    /// Files that lie in the Trash.
    TrashRecord record(const std::vector<std::string>& names) {
        TrashRecord result{.id = mac::Uuid::random(), .date = mac::dateFromUnix(int64_t{1'700'000'000})};
        // Each file holds its own name, so that a test can tell which one came back. Nothing lies
        // at the original place yet.
        for (const auto& name : names)
            result.files.push_back({home / name, home.write(".Trash/" + name, name), 10});
        return result;
    }

    void putBack(TrashHistoryModel& model, const TrashRecord& record) {
        model.putBack(record);
        mac::MainQueue::runUntil([&] { return !model.isRestoring(); });
    }
};

} // namespace

TEST_F(TrashHistoryModelTest, KeepsTheLatestThirtyAcrossLaunches) {
    auto model = makeModel();
    std::vector<TrashRecord> added;
    // Counts from 0 to 30, which makes 31 records, one more than the list keeps. The newest goes
    // in front, so the one to fall out is file0, at the back.
    for (int i = 0; i <= 30; ++i) {
        added.insert(added.begin(), record({"file" + std::to_string(i)}));
        model.add(added.front());
    }
    added.pop_back();
    EXPECT_EQ(model.records(), added);
    EXPECT_EQ(makeModel().records(), added);

    model.remove(added.front());
    EXPECT_EQ(model.record(added.front().id), nullptr);
    // Removing a record only forgets it. The file stays in the Trash.
    EXPECT_TRUE(home.has(".Trash/file30"));
}

TEST_F(TrashHistoryModelTest, PutsAllFilesBackAndForgetsThem) {
    auto model = makeModel(TrashNoun::copy);
    auto removed = record({"a.txt", "b.txt"});
    model.add(removed);
    std::vector<TrashedItem> restored;
    model.onRestored = [&](auto& items) { restored = items; };

    putBack(model, removed);
    EXPECT_EQ(home.read("a.txt"), "a.txt");
    EXPECT_TRUE(home.has("b.txt"));
    EXPECT_EQ(restored, removed.files);
    EXPECT_THAT(model.records(), IsEmpty());
    // The noun given to the model words the notice.
    EXPECT_EQ(model.notice(), "Put back 2 of 2 copies.");
}

TEST_F(TrashHistoryModelTest, ABlockedPutBackMovesNothing) {
    auto model = makeModel();
    auto removed = record({"a.txt", "b.txt", "c.txt"});
    model.add(removed);
    model.onRestored = [](auto&) { FAIL(); };
    allowsPutBack = false;

    putBack(model, removed);
    // Every destination is refused, but the notice names only the first file and counts the other
    // two.
    EXPECT_EQ(model.notice(), "“a.txt” can't be put back to its original place. (and 2 more)");
    // The record stays in the list, so the files can still be put back later.
    EXPECT_THAT(model.records(), ElementsAre(removed));
    EXPECT_TRUE(home.has(".Trash/a.txt"));
}

TEST_F(TrashHistoryModelTest, RunsOnePutBackAtATime) {
    auto model = makeModel();
    auto first = record({"a.txt"}), second = record({"b.txt"});
    model.putBack(first);
    // Comes while the first is still running and is dropped, not queued: b.txt is still in the
    // Trash after the first has ended.
    model.putBack(second);
    EXPECT_TRUE(model.isRestoring());
    mac::MainQueue::runUntil([&] { return !model.isRestoring(); });
    EXPECT_TRUE(home.has("a.txt"));
    EXPECT_TRUE(home.has(".Trash/b.txt"));
}
