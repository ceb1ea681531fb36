/*
 * Exercises a RecordStore of small notes on a real JSON file, with a recorder catching the log.
 * Changes go through add, update, replace and remove, each of which returns the new list, and load
 * reads it again. When the file cannot be read or written, changes wait in memory until
 * RecordFile::saveWaiting puts them into whatever the file then holds. That waiting state outlives
 * a store, so the fixture empties it after each test.
 */
#include <CoreKit/LogRecorder.h>
#include <CoreKit/RecordStore.h>
#include <Support/TempFolder.h>

#include <filesystem>
#include <gmock/gmock.h>
#include <thread>
#include <vector>

namespace norvale {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

struct Note {
    int id = 0;
    std::string text;
    mac::Date date{};

    // The date is compared as well, so a Note written with two fields below equals only a record
    // with the default date.
    bool operator==(const Note&) const = default;
    mac::Json toJson() const { return {{"id", id}, {"text", text}, {"date", mac::toJson(date)}}; }
    // A missing or wrong field makes the whole result an error. That is how [{"id": 1}], without
    // text and date, comes to count as damaged below.
    static std::expected<Note, std::string> fromJson(const mac::Json& json) {
        mac::JsonFields fields(json);
        return fields.result(
            Note{fields.required<int>("id"), fields.required<std::string>("text"), fields.required<mac::Date>("date")});
    }
};

struct RecordStoreTest : testing::Test {
    TempFolder folder;
    LogRecorder log;
    // The store's path is made from folder, which therefore has to be declared before it. The
    // limit of 3 is what the trimming tests rely on.
    RecordStore<Note> store{folder / "Support/notes.json", 3, Log::app, "Notes"};

    /// What still waits would be saved by a later test, in this one's folder, which then comes back.
    void TearDown() override {
        // A test may leave a plain file in the folder's place, and the save below would then fail
        // and go on waiting.
        std::filesystem::remove_all(folder / "Support");
        RecordFile::saveWaiting();
    }
};

TEST_F(RecordStoreTest, KeepsTheNewestFirst) {
    EXPECT_THAT(store.load(), IsEmpty());
    // The fourth note goes over the limit of 3, so note 1, the oldest, is dropped.
    for (int id = 1; id <= 4; ++id)
        store.add({id, "note"});
    EXPECT_THAT(store.load(), ElementsAre(Note{4, "note"}, Note{3, "note"}, Note{2, "note"}));

    store.update({3, "changed"});
    // An unknown id is neither added nor reported.
    store.update({9, "unknown"});
    // replace acts only if the stored record equals the first argument in full. Note 4 holds
    // "note", so nothing is deleted here, whereas the two calls further down match and do change
    // the list.
    store.replace({4, "as it was before"}, std::nullopt);
    EXPECT_THAT(store.remove(2), ElementsAre(Note{4, "note"}, Note{3, "changed"}));
    EXPECT_THAT(store.load(), ElementsAre(Note{4, "note"}, Note{3, "changed"}));
    store.replace({4, "note"}, Note{4, "changed"});
    EXPECT_THAT(store.replace({3, "changed"}, std::nullopt), ElementsAre(Note{4, "changed"}));
    EXPECT_THAT(log.lines(), IsEmpty());
}

TEST_F(RecordStoreTest, OnlyAddingTrims) {
    store.save({{1, ""}, {2, ""}, {3, ""}, {4, ""}, {5, ""}});
    EXPECT_EQ(store.load().size(), 5u);
    EXPECT_EQ(store.update({1, "changed"}).size(), 5u);
    EXPECT_EQ(store.add({6, ""}).size(), 3u);
    // With a limit of 0 even the note just added is trimmed away.
    EXPECT_THAT(RecordStore<Note>(store.fileURL(), 0, Log::app, "Notes").add({7, ""}), IsEmpty());
}

TEST_F(RecordStoreTest, WritesReadableJSON) {
    // Dates are kept in whole seconds, so 1500 milliseconds are written as 00:00:01 and the half
    // second is lost.
    store.add({1, "a/b", mac::Date(std::chrono::milliseconds(1500))});
    EXPECT_EQ(folder.read("Support/notes.json"), R"([
  {
    "date" : "1970-01-01T00:00:01Z",
    "id" : 1,
    "text" : "a\/b"
  }
])");
}

TEST_F(RecordStoreTest, ADamagedFileIsKeptBesideTheNewOne) {
    // An entry without its fields, an object where a list belongs, and text that breaks off: each
    // makes the whole file unreadable.
    for (std::string damaged : {"[{\"id\": 1}]", "{}", "[{"}) {
        folder.write("Support/notes.json", damaged);
        EXPECT_THAT(store.load(), IsEmpty());
        EXPECT_THAT(log.lines().back(), HasSubstr("Notes could not be read (" + store.fileURL() + "): "));
        EXPECT_EQ(folder.read("Support/notes.json"), damaged) << "reading leaves it alone";

        // The first change moves the damaged file aside. Each round replaces the .damaged file of
        // the round before, which is why two files are left at the end.
        EXPECT_EQ(store.add({2, "new"}).size(), 1u);
        EXPECT_EQ(folder.read("Support/notes.json.damaged"), damaged);
        EXPECT_THAT(store.load(), ElementsAre(Note{2, "new"}));
        EXPECT_THAT(log.lines().back(), HasSubstr("notes.json.damaged"));
    }
    EXPECT_EQ(std::distance(std::filesystem::directory_iterator(folder / "Support"), {}), 2)
        << "nothing else is left over";
}

TEST_F(RecordStoreTest, AFailedSaveIsLogged) {
    // No folder can be made where a file of that name lies, so each save fails. The caller still
    // gets the list with its note.
    folder.write("Support", "a file in the folder's place");
    EXPECT_THAT(store.add({1, "note"}), ElementsAre(Note{1, "note"}));
    EXPECT_THAT(log.lines(), ElementsAre(testing::StartsWith("[ERROR] [app] Notes could not be saved: ")));
}

TEST_F(RecordStoreTest, WhatCouldNotBeSavedIsSavedWhenThatWorks) {
    folder.write("Support", "a file in the folder's place");
    store.add({1, "note"});
    int saved = 0;
    // The callback is held back while a change waits. Once nothing waits, as at the second call
    // below, it runs at once.
    store.whenSaved([&] { ++saved; });
    store.add({2, "note"});
    EXPECT_THAT(store.load(), ElementsAre(Note{2, "note"}, Note{1, "note"}));
    EXPECT_EQ(saved, 0);

    std::filesystem::remove(folder / "Support");
    // Another start has written the file in the meantime. The waiting notes must be added on top
    // of note 3 and not overwrite it.
    folder.write("Support/notes.json", R"([{"id": 3, "text": "of another start", "date": "1970-01-01T00:00:00Z"}])");
    RecordFile::saveWaiting();
    EXPECT_EQ(saved, 1);
    store.whenSaved([&] { ++saved; });
    EXPECT_EQ(saved, 2);
    EXPECT_THAT(store.load(), ElementsAre(Note{2, "note"}, Note{1, "note"}, Note{3, "of another start"}));
}

TEST_F(RecordStoreTest, AFileThatCannotBeReadJustNowKeepsItsRecords) {
    store.save({{3, ""}, {2, ""}, {1, ""}});
    const std::string file = store.fileURL(), away = folder / "away";
    std::filesystem::rename(file, away);
    // A link to itself fails to open with an error other than a missing file, so the store must
    // not take its list for empty and write over it.
    std::filesystem::create_symlink(file, file); // leads nowhere, for want of a disk that fails
    EXPECT_THAT(store.load(), IsEmpty());
    // All three changes wait. Until the file is back only the new note can be shown, as there is
    // nothing yet to update or remove.
    store.add({4, "new"});
    store.update({3, "changed"});
    store.remove(2);
    RecordFile::saveWaiting();
    EXPECT_THAT(store.load(), ElementsAre(Note{4, "new"}));
    // addNow does not wait: it reports the failure and forgets the note, so 5 never turns up
    // below.
    EXPECT_FALSE(store.addNow({5, "worth nothing later"}));

    std::filesystem::rename(away, file);
    // The changes are replayed in order on 3, 2, 1: adding 4 trims to 4, 3, 2, then 3 is changed
    // and 2 removed.
    EXPECT_THAT(store.load(), ElementsAre(Note{4, "new"}, Note{3, "changed"}));
    RecordFile::saveWaiting();
    EXPECT_THAT(folder.read("Support/notes.json"), HasSubstr("changed"));
    EXPECT_TRUE(store.addNow({6, ""}));
    EXPECT_THAT(store.load(), ElementsAre(Note{6, ""}, Note{4, "new"}, Note{3, "changed"}));
    EXPECT_FALSE(folder.has("Support/notes.json.damaged"));
}

TEST_F(RecordStoreTest, ADamagedFileThatCannotBeKeptStaysInPlace) {
    folder.write("Support/notes.json", "damaged");
    // A folder with something in it cannot be replaced by a file, so the damaged file cannot be
    // moved there. The save must then fail, as it would destroy the only copy.
    folder.makeFolder("Support/notes.json.damaged/full");
    EXPECT_EQ(store.add({1, "note"}).size(), 1u);
    EXPECT_EQ(folder.read("Support/notes.json"), "damaged");
    EXPECT_THAT(log.lines().back(), HasSubstr("Notes could not be saved: "));
}

TEST_F(RecordStoreTest, ChangesAtTheSameTimeAreAllKept) {
    constexpr int count = 40;
    {
        std::vector<std::jthread> threads;
        for (int thread = 0; thread < 4; ++thread)
            threads.emplace_back([this, thread] {
                // Each thread has a store of its own, so the changes have to be kept apart by file
                // and not by object. The limit equals the number of notes, so none is trimmed.
                RecordStore<Note> own(store.fileURL(), count, Log::app, "Notes");
                // Thread 1 adds 1, 5, 9 and so on, ten notes in all, so no id is used twice.
                for (int id = thread; id < count; id += 4)
                    own.add({id, "note"});
            });
    }
    EXPECT_EQ(store.load().size(), static_cast<std::size_t>(count));
}

} // namespace
} // namespace norvale
