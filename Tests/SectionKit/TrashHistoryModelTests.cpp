/*
 * Follows removed files from the Trash entry made for them to their way back, including what is
 * left when the app is killed in between. The model keeps its records in history.json, and the
 * fixture reads that file through a store of its own, so saved() shows what a later start would
 * find. Loading, checking and putting back finish on the main queue, so tests run it until a
 * condition holds. A removal also leaves a file beside the history, from which finishKilled()
 * makes the missing entry.
 */
#include <SectionKit/TrashHistoryModel.h>

#include <CoreKit/LogRecorder.h>
#include <Files/Listing.h>
#include <Files/Path.h>
#include <SectionKit/HistoryFile.h>
#include <Support/RunFor.h>
#include <Support/SilentDisk.h>
#include <Support/TestHome.h>

#include <csignal>
#include <fstream>
#include <gmock/gmock.h>
#include <sys/wait.h>
#include <unistd.h>

using namespace norvale;
using namespace testing;

namespace {

constexpr LogChannel channel{"test"};

struct TrashHistoryModelTest : Test {
    TestHome home;
    LogRecorder log;
    bool allowsPutBack = true;
    const RecordStore<TrashRecord> history{historyFile("history.json"), 30, channel, "History"};
    SafeDeleter deleter{DeletionScope::UserFiles{{home.path()}, home.path()}, {}, {}};

    TrashHistoryModel makeModel(TrashNoun noun = TrashNoun::file) {
        return {"history.json", channel, noun, [this](auto&) {
                    return TrashRestorer{.home = home.path(),
                                         .isAllowedDestination = [this](auto&, auto&) { return allowsPutBack; },
                                         .log = channel};
                }};
    }

    /// What another start of the app would find.
    std::vector<TrashRecord> saved() const { return history.load(); }

    /// Files that lie in the Trash.
    TrashRecord record(const std::vector<std::string>& names) {
        // Puts the files into the Trash but saves nothing; a test hands the record to a model or
        // store. The records share one date, so their order in a list can't come from it.
        TrashRecord result{.id = mac::Uuid::random(), .date = mac::dateFromUnix(int64_t{1'700'000'000})};
        for (const auto& name : names)
            result.files.push_back({home / name, home.write(".Trash/" + name, name), 10});
        return result;
    }

    /// For new files of these names.
    std::vector<DeletionRequest> requests(const std::vector<std::string>& names) {
        std::vector<DeletionRequest> made;
        for (const auto& name : names)
            made.push_back({.url = home.write(name, name), .root = home.path()});
        return made;
    }

    // The model's own putBack() returns while the work is still going on, so the notice and the
    // files may be looked at only after this wait.
    void putBack(TrashHistoryModel& model, const TrashRecord& record) {
        model.putBack(record);
        mac::MainQueue::runUntil([&] { return !model.isRestoring(); });
    }
};

} // namespace

TEST_F(TrashHistoryModelTest, KeepsTheLatestThirtyAcrossLaunches) {
    auto model = makeModel();
    std::vector<TrashRecord> added;
    // Makes 31 records, file0 to file30, one more than the limit. The newest is put in front, so
    // pop_back() below drops file0, the one the model must have let go.
    for (int i = 0; i <= 30; ++i) {
        added.insert(added.begin(), record({"file" + std::to_string(i)}));
        model.add(added.front());
    }
    added.pop_back();
    EXPECT_EQ(model.records(), added);
    EXPECT_EQ(saved(), added);

    model.remove(added.front());
    // Waits for the entry to go and for the model to have nothing left to finish. Forgetting an
    // entry must not delete its file, so file30 is still in the Trash afterwards.
    mac::MainQueue::runUntil([&] { return !model.record(added.front().id) && !model.mustFinish(); });
    EXPECT_TRUE(home.has(".Trash/file30"));
}

TEST_F(TrashHistoryModelTest, AListThatArrivesLateHidesNoRemoval) {
    const auto earlier = record({"a.txt"}), removed = record({"b.txt"});
    history.add(earlier);
    auto model = makeModel();
    // This turn lets the model begin to load. The queue then stands still during the sleep, so the
    // list, though read, can only be delivered after add() and must be merged below the new record
    // instead of replacing it.
    mac::MainQueue::turn();
    std::this_thread::sleep_for(std::chrono::milliseconds(50)); // a worker has read the list
    model.add(removed);
    mac::MainQueue::runUntil([&] { return model.records().size() == 2; });
    EXPECT_THAT(model.records(), ElementsAre(removed, earlier));
}

TEST_F(TrashHistoryModelTest, AListThatCouldNotBeReadIsThereWhenItIsShown) {
    const auto earlier = record({"a.txt"});
    history.add(earlier);
    const std::string file = history.fileURL(), away = home / "away";
    std::filesystem::rename(file, away);
    // A link to itself fails to open with an error other than "no such file", so the history
    // counts as unreadable and not as empty.
    std::filesystem::create_symlink(file, file); // leads nowhere, for want of a disk that fails
    auto model = makeModel();
    runFor(std::chrono::milliseconds(200));
    EXPECT_THAT(model.records(), IsEmpty());

    // rename() replaces the link itself, so it need not be removed first.
    std::filesystem::rename(away, file);
    // Showing the model makes it try again to read the list.
    model.setShown(true);
    mac::MainQueue::runUntil([&] { return !model.records().empty(); });
    EXPECT_THAT(model.records(), ElementsAre(earlier));
    model.setShown(false);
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
    // Nothing was restored, so the callback must not run at all, not even with an empty list.
    model.onRestored = [](auto&) { FAIL(); };
    allowsPutBack = false;

    putBack(model, removed);
    // Three blocked files give one notice: the first reason, then a count of the other two.
    EXPECT_EQ(model.notice(), "“a.txt” can't be put back to its original place. (and 2 more)");
    EXPECT_THAT(model.records(), ElementsAre(removed));
    EXPECT_TRUE(home.has(".Trash/a.txt"));
}

TEST_F(TrashHistoryModelTest, RunsOnePutBackAtATime) {
    auto model = makeModel();
    auto first = record({"a.txt"}), second = record({"b.txt"});
    model.putBack(first);
    // Comes while the first is under way and is dropped, not queued: b.txt is still in the Trash
    // once the first has ended.
    model.putBack(second);
    EXPECT_TRUE(model.isRestoring());
    mac::MainQueue::runUntil([&] { return !model.isRestoring(); });
    EXPECT_TRUE(home.has("a.txt"));
    EXPECT_TRUE(home.has(".Trash/b.txt"));
}

TEST_F(TrashHistoryModelTest, AKilledPutBackCanBeFinished) {
    auto removed = record({"a.txt", "b.txt"}), done = record({"c.txt"});
    {
        // This model is gone at the end of the block, so the next one knows only what was written
        // to the file.
        auto killed = makeModel();
        killed.add(removed);
        killed.add(done);
    }
    // Moving the files by hand imitates a put back killed before it could update the history. The
    // entry for a.txt and b.txt shrinks to b.txt, and the one for c.txt has nothing left and
    // disappears, which leaves one record.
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

TEST_F(TrashHistoryModelTest, ADiskThatNeverAnswersKeepsNobodyWaiting) {
    const SilentDisk server(home.makeFolder("Server"));
    if (!server.isThere()) GTEST_SKIP() << "this system allows no such disk";
    const auto here = record({"a.txt", "b.txt"});
    const TrashRecord there{
        .id = mac::Uuid::random(), .date = here.date, .files = {{"/Volumes/Server/c", server.path() + "/c", 1}}};
    // The entry on the silent disk comes first, so a check that went through the records one after
    // another would never reach the second.
    history.save({there, here});
    std::filesystem::rename(here.files[0].trashed, here.files[0].original); // in the Finder

    auto model = makeModel();
    const auto waitFor = [](auto isTrue) { ASSERT_TRUE(mac::MainQueue::runUntil(isTrue)); };
    // One of two files is already back, so the entry must shrink to one although the other disk is
    // still silent.
    waitFor([&] { return model.record(here.id) && model.record(here.id)->files.size() == 1; });
    model.setShown(true);
    waitFor([&] { return model.availability(here) == TrashRecord::Availability::inTrash; });
    putBack(model, *model.record(here.id));
    EXPECT_TRUE(home.has("b.txt"));
    EXPECT_THAT(saved(), ElementsAre(there));
    // Still without a value: while the disk is silent the model doesn't claim to know.
    EXPECT_FALSE(model.availability(there));
}

TEST_F(TrashHistoryModelTest, ARemovalGetsItsEntry) {
    struct Result {
        std::optional<TrashRecord> record;
    };
    auto model = makeModel();
    auto result = mac::runToEnd(model.removing(deleter, [&](const SafeDeleter& tracked) {
        tracked.deleteItems(requests({"a.txt", "b.txt"}));
        EXPECT_TRUE(model.mustFinish());
        EXPECT_FALSE(RemovalRecorder::finishKilled(history)) << "another start of the app leaves it alone";
        // Returned empty; removing() fills in the record once the deletion is over.
        return Result{};
    }));
    EXPECT_FALSE(model.mustFinish());
    EXPECT_THAT(result.record->files, ElementsAre(Field(&TrashedItem::trashed, home / ".Trash/a.txt"),
                                                  Field(&TrashedItem::trashed, home / ".Trash/b.txt")));
    EXPECT_THAT(model.records(), ElementsAre(*result.record));
    EXPECT_EQ(saved()[0].files, result.record->files);
}

TEST_F(TrashHistoryModelTest, KnowsWhenTheWayBackIsWrittenNowhere) {
    struct Result {
        std::optional<TrashRecord> record;
    };
    const std::string folder = mac::parent(history.fileURL());
    // In the first case the history is damaged and a folder with a file in it occupies the name
    // ending in .damaged; the removal still counts as written. In the second a plain file stands
    // where the history's folder belongs, so nothing can be created there.
    struct {
        std::string obstacle; ///< for want of a full disk
        bool isUnwritten;
    } cases[] = {{history.fileURL() + ".damaged/full", false}, {folder, true}};
    for (const auto& [obstacle, isUnwritten] : cases) {
        std::filesystem::remove_all(folder);
        std::filesystem::create_directories(mac::parent(obstacle));
        std::ofstream(obstacle) << "x";
        if (!isUnwritten) std::ofstream(history.fileURL()) << "damaged";
        auto model = makeModel();
        const auto result = mac::runToEnd(model.removing(deleter, [&](const SafeDeleter& tracked) {
            tracked.deleteItems(requests({"a.txt"}));
            return Result{};
        }));
        EXPECT_EQ(model.isUnwritten(result.record->id), isUnwritten) << obstacle;
        // Works from the record in memory, so the file comes back even if the entry was written
        // nowhere. After that there is no way back to lose, and isUnwritten() must be false.
        putBack(model, *result.record);
        EXPECT_TRUE(home.has("a.txt"));
        EXPECT_FALSE(model.isUnwritten(result.record->id));
        // The obstacle has to go before saveWaiting(), or writing would run into it again.
        std::filesystem::remove_all(isUnwritten ? obstacle : mac::parent(obstacle));
        RecordFile::saveWaiting();
    }
}

TEST_F(TrashHistoryModelTest, KeepsWhatItCannotReadOfAKilledRemoval) {
    // Writes by hand what a killed removal leaves beside the history, such as
    // history.json.removal-1.
    const auto left = [&](const std::string& name, const std::string& text) {
        std::filesystem::create_directories(mac::parent(history.fileURL()));
        const auto path = history.fileURL() + ".removal-" + name;
        std::ofstream(path) << text;
        return path;
    };
    const auto moved = record({"a.txt"}).files[0];
    const std::string known = mac::encodeCompact({{"trashed", moved.toJson()}}), unknown = R"({"moved": {}})";
    const LeavingItem onStick{"/Volumes/Not There/film.mov", 1, 77, 1};
    // Four leftovers with four fates. The cut off line is dropped with its file, and the one with
    // only unknown content stays as it is. The other two each name the moved file, so each yields
    // an entry, two in all, and is kept under a name ending in .damaged because the rest of it
    // could not be settled.
    const std::string cutOff = left("1", R"({"leaving": {"orig)"), nothingKnown = left("2", unknown + '\n'),
                      partlyKnown = left("3", known + '\n' + unknown + '\n'),
                      partlyAway = left("4", known + '\n' + mac::encodeCompact({{"leaving", onStick.toJson()}}) + '\n');
    EXPECT_TRUE(RemovalRecorder::finishKilled(history));
    ASSERT_EQ(saved().size(), 2u);
    for (const auto& entry : saved())
        EXPECT_THAT(entry.files, ElementsAre(moved));
    EXPECT_TRUE(std::filesystem::exists(partlyAway + ".damaged"));
    EXPECT_FALSE(std::filesystem::exists(cutOff));
    EXPECT_TRUE(std::filesystem::exists(nothingKnown)) << "the next start may know more";
    EXPECT_TRUE(std::filesystem::exists(partlyKnown + ".damaged"));

    history.save({});
    // The leftovers kept as .damaged must not be taken up again, or the emptied history would get
    // the same entries back.
    RemovalRecorder::finishKilled(history);
    EXPECT_THAT(saved(), IsEmpty()) << "an entry is made once";
}

TEST_F(TrashHistoryModelTest, AKilledRemovalWaitsForATrashThatCannotBeRead) {
    const std::string film = home.write("film.mov", "x"), trash = home.makeFolder(".Trash"), away = home / "away";
    // Noted as leaving while still in place, then moved by hand: the state of a removal killed
    // after the move but before it noted where the file went.
    RemovalFile::beside(history.fileURL())->noteLeaving(film);
    std::filesystem::rename(film, trash + "/film.mov");
    std::filesystem::rename(trash, away);
    // The Trash now fails to open, which is not the same as lacking the film. No entry may be made
    // yet, and the note must be kept for the second attempt below.
    std::filesystem::create_symlink(trash, trash); // leads nowhere
    RemovalRecorder::finishKilled(history);
    EXPECT_THAT(saved(), IsEmpty());

    std::filesystem::remove(trash);
    std::filesystem::rename(away, trash);
    RemovalRecorder::finishKilled(history);
    ASSERT_EQ(saved().size(), 1u);
    EXPECT_THAT(saved()[0].files, ElementsAre(Field(&TrashedItem::trashed, trash + "/film.mov")));
}

TEST_F(TrashHistoryModelTest, AKilledRemovalCanBePutBack) {
    const std::vector<std::string> names{"0", "1", "2", "3", "4", "5", "6", "7", "8", "9"};
    const auto countInTrash = [&] {
        std::error_code error;
        // With an error code a missing Trash gives an end iterator and a count of 0 instead of an
        // exception.
        return std::distance(std::filesystem::directory_iterator(home / ".Trash", error), {});
    };
    // Nine rounds, killed once at least 1 to 9 of the ten files have reached the Trash.
    for (int moved = 1; moved < std::ssize(names); ++moved) {
        const auto files = requests(names);
        const pid_t process = fork();
        if (process == 0) {
            const auto recorder = std::make_shared<RemovalRecorder>(history);
            // Happens in the child's copy of the memory, so the parent's deleter remains
            // unwatched.
            recorder->watch(deleter);
            deleter.deleteItems(files);
            recorder->finish();
            // Skips the destructors and exit handlers the child inherited, which would otherwise
            // clean up the test's folders under the parent.
            _exit(0);
        }
        ASSERT_GT(process, 0); // -1 would be every process
        const auto limit = std::chrono::steady_clock::now() + std::chrono::minutes(1);
        // Looks without pausing, so that the kill follows closely on the wanted count. More files
        // may have moved by then, and the limit ends the wait if the child gets stuck.
        while (countInTrash() < moved && std::chrono::steady_clock::now() < limit) {
        }
        kill(process, SIGKILL);
        // Also makes sure the child is dead before a new model takes up what it left.
        waitpid(process, nullptr, 0);

        auto model = makeModel();
        const auto isFileLeft = [&] {
            const auto names = mac::namesInFolder(mac::parent(history.fileURL())).value();
            return std::ranges::any_of(names, [](const auto& name) { return name.contains(".removal-"); });
        };
        // The entry alone is not enough: the leftover file must be gone too, or a further start
        // could use it again.
        ASSERT_TRUE(mac::MainQueue::runUntil([&] { return model.records().size() == 1 && !isFileLeft(); }));
        putBack(model, model.records()[0]);
        for (const auto& name : names)
            ASSERT_TRUE(home.has(name)) << name << ", killed after " << moved;
        ASSERT_THAT(saved(), IsEmpty());
        ASSERT_THAT(RemovalFile::left(history.fileURL()), IsEmpty());
    }
}
