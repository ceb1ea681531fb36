/*
 * Runs DatabaseEditor on a database with 60 rows in each of three tables and checks that two
 * tables are emptied and the cards stay. The fault tests let a forked child edit a copy, with a
 * disk that fails at step 1, then 2 and so on, until a run ends before its fault is due. After
 * each run the parent reads what the child left and compares it with what the child reported by
 * its exit code. Later tests cover files that the editor must refuse and leave unchanged.
 */
#include <PrivacyKit/DatabaseEditor.h>

#include "Database.h"
#include "FaultyDisk.h"

#include <Support/TempFolder.h>
#include <filesystem>
#include <gmock/gmock.h>
#include <sys/wait.h>

using namespace norvale;
using namespace testing;
namespace fs = std::filesystem;

namespace {

using Tables = std::vector<std::string>;

/// Empties these two, as Chrome's forms: beside them are cards that nobody may lose.
std::optional<Tables> forms(const std::set<std::string>&) { return Tables{"autofill", "autocomplete"}; }

struct DatabaseEditorTest : Test {
    TempFolder folder;
    // Members are made in this order, so the folder has to come first and the editor, which takes
    // two of the paths, last.
    std::string file = folder / "Web Data", backups = folder.makeFolder("T/PrivacyBackup"), kept = folder / "Kept";
    DatabaseEditor editor{backups, kept};

    DatabaseEditorTest() {
        // Each autofill value is "typed " and 400 hex digits, so the rows fill many pages and the
        // file can shrink noticeably without them. The text "typed " also makes them easy to find
        // in a journal.
        database::execute(file, R"(
            CREATE TABLE autofill(name, value); CREATE TABLE autocomplete(value); CREATE TABLE cards(number);
            CREATE INDEX names ON autofill(name);
            WITH RECURSIVE n(i) AS (SELECT 1 UNION ALL SELECT i + 1 FROM n WHERE i < 60)
                INSERT INTO autofill SELECT i, 'typed ' || hex(randomblob(200)) FROM n;
            INSERT INTO autocomplete SELECT name FROM autofill;
            INSERT INTO cards SELECT name || ' of my cards' FROM autofill;)");
    }

    /// "60 60 60", or "0 0 60" without the forms. Anything else is a loss.
    static std::string rows(const std::string& path) {
        // Counts alone could look right in a damaged file, so its structure is checked first.
        EXPECT_EQ(database::read(path, "PRAGMA integrity_check"), "ok");
        return database::read(path, "SELECT count(*) FROM autofill UNION ALL SELECT count(*) FROM autocomplete "
                                    "UNION ALL SELECT count(*) FROM cards WHERE number LIKE '% of my cards'");
    }

    /// Edits a fresh copy of the database in a process of its own. Answers whether anything went wrong there.
    bool editWith(const FaultyDisk::Faults& faults, bool& isReportedRemoved) const {
        // Each step has to start from the same full database, whatever the run before has left.
        fs::copy_file(file, file + " 2", fs::copy_options::overwrite_existing);
        // The faulty disk is registered in the child alone, so the parent reads the result through
        // the real one.
        const pid_t child = ::fork();
        if (child == 0) {
            FaultyDisk::begin(faults);
            // The exit code is 1 for removed and 2 for refused, plus 2 if no fault came: 3 is a
            // removal on a disk that worked. _exit runs no destructors, so the child leaves the
            // parent's folder alone.
            const bool isRemoved = editor.edit(file + " 2", forms).has_value();
            ::_exit((isRemoved ? 1 : 2) + (FaultyDisk::hasBegun() ? 0 : 2));
        }
        int status = 0;
        ::waitpid(child, &status, 0);
        // After a signal there would be no exit code to take apart below.
        EXPECT_TRUE(WIFEXITED(status));
        // Odd codes, 1 and 3, mean removed. A child that the disk ended exits with 0 and so counts
        // as not reported.
        isReportedRemoved = WEXITSTATUS(status) % 2 == 1;
        return WEXITSTATUS(status) < 3;
    }
};

} // namespace

TEST_F(DatabaseEditorTest, RemovesTheRowsForGood) {
    const auto size = fs::file_size(file);
    // 60 rows of autofill and 60 of autocomplete make 120.
    EXPECT_EQ(editor.edit(file, forms), 120);
    EXPECT_EQ(rows(file), "0 0 60");
    // A plain DELETE keeps the freed pages in the file, and their text with them.
    EXPECT_LT(fs::file_size(file), size);
    EXPECT_TRUE(fs::is_empty(backups));
}

TEST_F(DatabaseEditorTest, ObeysNoTriggers) {
    // If the trigger ran, the cards would go too and the rows would read "0 0 0".
    database::execute(file, "CREATE TRIGGER t AFTER DELETE ON autofill BEGIN DELETE FROM cards; END");
    EXPECT_EQ(editor.edit(file, forms), 120);
    EXPECT_EQ(rows(file), "0 0 60");
}

TEST_F(DatabaseEditorTest, LosesNothingWhenTheDiskIsFull) {
    int refusals = 0;
    bool isRemoved = false;
    for (int step = 1; editWith({.fullFrom = step}, isRemoved); ++step) {
        // Either outcome is fine, but the database has to match what the editor reported.
        ASSERT_EQ(rows(file + " 2"), isRemoved ? "0 0 60" : "60 60 60") << step;
        refusals += !isRemoved;
    }
    // Without a refusal the loop would have proved nothing.
    EXPECT_GT(refusals, 0);
    EXPECT_TRUE(fs::is_empty(backups));
}

TEST_F(DatabaseEditorTest, LosesNothingWhenTheProgramEndsHalfway) {
    std::set<std::string> seen;
    bool isRemoved = false;
    for (int step = 1; editWith({.endsAt = step}, isRemoved); ++step) {
        // Read before rows(), because opening the database lets SQLite roll back a journal and
        // delete it.
        const auto journal = folder.has("Web Data 2-journal") ? folder.read("Web Data 2-journal") : "";
        const auto left = rows(file + " 2");
        // A rollback journal holds the old pages, so it could still give away the rows after they
        // are gone from the database.
        if (left == "0 0 60") EXPECT_THAT(journal, Not(HasSubstr("typed "))) << step;
        ASSERT_THAT(left, AnyOf("0 0 60", "60 60 60")) << step;
        seen.insert(left);
    }
    // Both outcomes have to occur, so some runs ended before the change took hold and some after
    // it.
    EXPECT_EQ(seen.size(), 2u);
}

TEST_F(DatabaseEditorTest, RestoresADatabaseThatTheDiskDamagedOrKeepsTheCopy) {
    int restored = 0, keptCopies = 0;
    // First the disk has room after the damage, then it is full from the next step on, which
    // hinders putting the database back.
    for (bool fillsUp : {false, true}) {
        bool isRemoved = false;
        const auto faults = [&](int step) {
            return FaultyDisk::Faults{.fullFrom = fillsUp ? step + 1 : 0, .damaged = file + " 2", .damagedFrom = step};
        };
        for (int step = 1; editWith(faults(step), isRemoved); ++step) {
            // The iterator would throw if the folder didn't exist, so it is made here if need be.
            const std::vector<fs::path> copies(fs::directory_iterator(folder.makeFolder("Kept")), {});
            if (copies.empty()) {
                ASSERT_EQ(rows(file + " 2"), isRemoved ? "0 0 60" : "60 60 60") << step;
                restored += !isRemoved;
                continue;
            }
            // A copy is kept where the edit failed, so the child mustn't have reported a removal.
            ASSERT_FALSE(isRemoved);
            EXPECT_EQ(rows(copies.at(0)), "60 60 60");
            EXPECT_EQ(fs::status(copies.at(0)).permissions(), fs::perms::owner_read | fs::perms::owner_write);
            ++keptCopies;
            // Otherwise the next step would take this copy for its own.
            fs::remove_all(kept);
        }
    }
    EXPECT_GT(restored, 0);
    EXPECT_GT(keptCopies, 0);
    EXPECT_TRUE(fs::is_empty(backups));
}

TEST_F(DatabaseEditorTest, RefusesWhatItDoesNotKnow) {
    const auto edit = [&](const std::string& path) { return editor.edit(path, forms).error().text(); };
    fs::create_symlink(file, folder / "Link");
    EXPECT_EQ(edit(folder / "Link"), "unknownFormat");
    EXPECT_EQ(edit(folder.write("Text", "No database, but long enough to be one.")), "unknownFormat");
    EXPECT_EQ(editor.edit(file, [](auto&) { return std::nullopt; }).error(), DatabaseEditFailure::unknownFormat);
    EXPECT_EQ(editor.edit(file, [](auto&) { return Tables{"passwords"}; }).error(), DatabaseEditFailure::unknownFormat);

    auto browser = DatabaseConnection::open(file, SQLITE_OPEN_READWRITE);
    ASSERT_TRUE(browser->execute("BEGIN EXCLUSIVE"));
    EXPECT_EQ(edit(file), "inUse");
    // Assigning an error destroys the connection, which ends its transaction and its lock.
    browser = std::unexpected(DatabaseEditFailure::sqlite);

    EXPECT_EQ((DatabaseEditor{"", kept}.edit(file, forms).error().text()), "sqlite(14)");
    // 14 is SQLITE_CANTOPEN.
    EXPECT_EQ((DatabaseEditor{folder / "missing", kept}.edit(file, forms).error().text()), "sqlite(14)");
    EXPECT_EQ(rows(file), "60 60 60");
    fs::create_hard_link(folder.write("Notes", "My notes"), file + "-journal"); // SQLite would write there
    EXPECT_EQ(edit(file), "unknownFormat");
    EXPECT_EQ(folder.read("Notes"), "My notes");
    fs::remove(file + "-journal");
    fs::create_hard_link(file, folder / "Second name");
    EXPECT_EQ(edit(file), "unknownFormat");
}

TEST_F(DatabaseEditorTest, LeavesAWriteAheadLogAsItIs) {
    {
        auto browser = DatabaseConnection::open(file, SQLITE_OPEN_READWRITE);
        ASSERT_TRUE(browser->execute("PRAGMA journal_mode=WAL; INSERT INTO cards VALUES ('the latest')"));
        // Copied while the connection is open, since closing the last one moves the log into the
        // database and deletes it.
        folder.write("crashed", folder.read("Web Data"));
        folder.write("crashed-wal", folder.read("Web Data-wal"));
    }
    const auto before = folder.read("crashed") + folder.read("crashed-wal");
    EXPECT_EQ(editor.edit(folder / "crashed", forms).error(), DatabaseEditFailure::unknownFormat);
    EXPECT_EQ(folder.read("crashed") + folder.read("crashed-wal"), before);
    // 60 cards and the one from the log, which is therefore still readable.
    EXPECT_EQ(database::read(folder / "crashed", "SELECT count(*) FROM cards"), "61");
}
