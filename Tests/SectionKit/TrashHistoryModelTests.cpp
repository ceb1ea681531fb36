#include <SectionKit/TrashHistoryModel.h>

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
    bool allowsPutBack = true;

    TrashHistoryModel makeModel(TrashNoun noun = TrashNoun::file) {
        return {"history.json", channel, noun, [this] {
                    return TrashRestorer{.home = home.path(),
                                         .isAllowedDestination = [this](auto&, auto&) { return allowsPutBack; },
                                         .log = channel};
                }};
    }

    /// What another start of the app would find.
    std::vector<TrashRecord> saved() { return makeModel().records(); }

    /// Files that lie in the Trash.
    TrashRecord record(const std::vector<std::string>& names) {
        TrashRecord result{.id = mac::Uuid::random(), .date = mac::dateFromUnix(int64_t{1'700'000'000})};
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
    for (int i = 0; i <= 30; ++i) {
        added.insert(added.begin(), record({"file" + std::to_string(i)}));
        model.add(added.front());
    }
    added.pop_back();
    EXPECT_EQ(model.records(), added);
    EXPECT_EQ(makeModel().records(), added);

    model.remove(added.front());
    mac::MainQueue::runUntil([&] { return !model.record(added.front().id); });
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
    EXPECT_EQ(model.notice(), "Put back 2 of 2 copies.");
}

TEST_F(TrashHistoryModelTest, ABlockedPutBackMovesNothing) {
    auto model = makeModel();
    auto removed = record({"a.txt", "b.txt", "c.txt"});
    model.add(removed);
    model.onRestored = [](auto&) { FAIL(); };
    allowsPutBack = false;

    putBack(model, removed);
    EXPECT_EQ(model.notice(), "“a.txt” can't be put back to its original place. (and 2 more)");
    EXPECT_THAT(model.records(), ElementsAre(removed));
    EXPECT_TRUE(home.has(".Trash/a.txt"));
}

TEST_F(TrashHistoryModelTest, RunsOnePutBackAtATime) {
    auto model = makeModel();
    auto first = record({"a.txt"}), second = record({"b.txt"});
    model.putBack(first);
    model.putBack(second);
    EXPECT_TRUE(model.isRestoring());
    mac::MainQueue::runUntil([&] { return !model.isRestoring(); });
    EXPECT_TRUE(home.has("a.txt"));
    EXPECT_TRUE(home.has(".Trash/b.txt"));
}

TEST_F(TrashHistoryModelTest, AKilledPutBackCanBeFinished) {
    auto removed = record({"a.txt", "b.txt"}), done = record({"c.txt"});
    {
        auto killed = makeModel();
        killed.add(removed);
        killed.add(done);
    }
    for (const TrashedItem& file : {removed.files[0], done.files[0]})
        std::filesystem::rename(file.trashed, file.original);

    auto model = makeModel();
    mac::MainQueue::runUntil([&] { return model.records().size() == 1; });
    EXPECT_THAT(model.records()[0].files, ElementsAre(removed.files[1]));
    EXPECT_EQ(saved(), model.records());
    putBack(model, model.records()[0]);
    EXPECT_EQ(model.notice(), "Put back 1 of 1 file.");
    EXPECT_THAT(saved(), IsEmpty());
}

TEST_F(TrashHistoryModelTest, AFileCanBePutBackWhileTheNextOneMoves) {
    struct Result {
        std::optional<TrashRecord> record;
    };
    auto model = makeModel();
    SafeDeleter deleter(DeletionScope::UserFiles{{home.path()}, home.path()}, {}, {});
    std::vector<TrashRecord> afterKill;
    auto move = [&](const SafeDeleter& tracked) {
        for (const char* name : {"a.txt", "b.txt"}) {
            tracked.onOutcome({{.url = home / name, .expectedBytes = 10},
                               DeletionResult::trashed,
                               home / (std::string(".Trash/") + name)});
            for (int i = 0; i < 500 && afterKill.empty(); ++i) {
                std::this_thread::sleep_for(std::chrono::milliseconds(10));
                afterKill = saved();
            }
        }
        EXPECT_TRUE(model.mustFinish());
        return Result{record({"a.txt", "b.txt"})};
    };
    auto result = mac::runToEnd(model.removing(deleter, move));

    ASSERT_EQ(afterKill.size(), 1u);
    EXPECT_THAT(afterKill[0].files, ElementsAre(Field(&TrashedItem::original, home / "a.txt")));
    EXPECT_EQ(afterKill[0].id, result.record->id);
    EXPECT_THAT(model.records(), ElementsAre(*result.record));
    EXPECT_EQ(saved()[0].files, result.record->files);
    EXPECT_FALSE(model.mustFinish());
}
