/*
 * Checks what a scan does to a history whose browser was stopped in the middle of a change.
 * BusyBrowser forks a process that holds an unfinished deletion in the file and its journal until
 * it is killed. The tests then scan, and compare the bytes of both files or the number of rows
 * with those from before. Chrome's history is to be restored after a crash, while an open
 * browser's change, Safari's files and doubtful journals stay as they are.
 */
#include <PrivacyKit/PrivacyScanner.h>

#include "ChromeHome.h"

#include <array>
#include <csignal>
#include <filesystem>
#include <gmock/gmock.h>
#include <sys/wait.h>
#include <unistd.h>

using namespace norvale;
using namespace testing;
namespace fs = std::filesystem;

namespace {

/// A browser in the middle of deleting a long history. It needs more than its memory, so the file has changed already.
class BusyBrowser {
public:
    explicit BusyBrowser(const std::string& file) {
        // The child writes a byte here once its deletion is under way, so no test goes on too
        // early.
        std::array<int, 2> ready{};
        if (::pipe(ready.data()) != 0) std::abort();
        pid_ = ::fork();
        if (pid_ == 0) {
            const auto database = DatabaseConnection::open(file, SQLITE_OPEN_READWRITE);
            // With room for one page in memory, SQLite has to write changed pages to the file
            // before any commit, and the old ones to the journal before that.
            const bool isBusy = database && database->execute("PRAGMA cache_size=1; BEGIN; DELETE FROM urls");
            // The pause keeps the transaction and its locks until the process is killed.
            if (isBusy && ::write(ready[1], "!", 1) == 1) ::pause();
            ::_exit(1);
        }
        ::close(ready[1]);
        char byte = 0;
        // The writing end is closed above, so a child that fails gives an end of file here instead
        // of an endless wait.
        EXPECT_EQ(::read(ready[0], &byte, 1), 1);
        ::close(ready[0]);
    }
    ~BusyBrowser() { crash(); }
    // A copy would kill and await the same process a second time.
    BusyBrowser(const BusyBrowser&) = delete;
    BusyBrowser& operator=(const BusyBrowser&) = delete;

    void crash() {
        // SIGKILL leaves no time for a rollback. Waiting makes sure that the process and its locks
        // are gone before a test goes on.
        if (pid_ > 0) ::kill(pid_, SIGKILL), ::waitpid(pid_, nullptr, 0);
        // Makes a second call, such as the one from the destructor, do nothing. A kill of 0 would
        // hit the whole process group.
        pid_ = 0;
    }

private:
    pid_t pid_ = 0;
};

struct DatabaseFileTest : Test {
    ChromeHome home;
    const std::string chromeFile = home.chrome + "Default/History", safariFile = "Library/Safari/History.db";
    std::string journal = home.history + "-journal", notes = home.write("Notes", "My notes");

    DatabaseFileTest() {
        home.makeFolder("Library/Safari");
        database::execute(home / safariFile, "CREATE TABLE urls(url); CREATE TABLE history_items(url)");
        // 4 to 200 are 197 rows, which with Chrome's first three make the 200 that the tests
        // expect.
        for (const auto& file : {home.history, home / safariFile})
            database::execute(file, "WITH RECURSIVE n(i) AS (SELECT 4 UNION ALL SELECT i + 1 FROM n WHERE i < 200) "
                                    "INSERT INTO urls SELECT hex(zeroblob(300)) FROM n");
    }

    std::string chromeHistory() const {
        // Safari is the first source and Chrome the second, whose first trace is the history.
        return PrivacyScanner{home.path(), true}.scan(false).sources.at(1).traces.at(0).reading.logDescription();
    }
    std::string bytes(const std::string& file) const { return home.read(file) + home.read(file + "-journal"); }
};

} // namespace

TEST_F(DatabaseFileTest, ACrashLeavesTheHistoryAsItWas) {
    const auto before = bytes(chromeFile);
    BusyBrowser browser(home.history);
    const auto meanwhile = bytes(chromeFile);
    EXPECT_NE(chromeHistory(), "200");
    EXPECT_TRUE(bytes(chromeFile) == meanwhile) << "the change of an open browser";
    browser.crash();
    EXPECT_EQ(chromeHistory(), "200");
    // The journal is part of the comparison, so it has to be gone as well.
    EXPECT_TRUE(bytes(chromeFile) == before);
}

TEST_F(DatabaseFileTest, SafarisFilesStayAsTheyAre) {
    BusyBrowser(home / safariFile).crash();
    const auto before = bytes(safariFile);
    chromeHistory();
    EXPECT_TRUE(bytes(safariFile) == before);
}

TEST_F(DatabaseFileTest, TheJournalOfAnEmptyFileStays) {
    BusyBrowser(home.history).crash();
    // SQLite deletes a journal that it finds beside an empty database, and with it the old pages.
    fs::resize_file(home.history, 0);
    chromeHistory();
    EXPECT_TRUE(fs::exists(journal));
}

TEST_F(DatabaseFileTest, AJournalLeadsToNoOtherFile) {
    BusyBrowser(home.history).crash();
    const auto before = bytes(chromeFile);
    fs::create_hard_link(journal, home / "Second name");
    chromeHistory();
    EXPECT_TRUE(bytes(chromeFile) == before);
    fs::remove(home / "Second name");

    // At its end it may name the list of all databases that were changed together, which SQLite deletes in the end.
    const auto number = [](std::uint32_t value) {
        // Highest byte first, as in SQLite's files: 258 becomes 0 0 1 2.
        std::string bytes;
        for (int shift = 24; shift >= 0; shift -= 8)
            bytes += char(value >> shift);
        return bytes;
    };
    std::uint32_t sum = 0;
    for (char letter : notes)
        sum += std::uint32_t(letter);
    // SQLite reads this from the end: the closing bytes, the sum of the name's letters, its
    // length, then the name itself.
    std::ofstream(journal, std::ios::app | std::ios::binary)
        << number(0) << notes << number(std::uint32_t(notes.size())) << number(sum)
        << "\xd9\xd5\x05\xf9\x20\xa1\x63\xd7";
    chromeHistory();
    EXPECT_TRUE(home.has("Notes"));

    // Should it take the journal's place only now, SQLite still undoes the change, and no more.
    database::read(home.history, "SELECT 1 FROM urls");
    EXPECT_TRUE(home.has("Notes"));
    EXPECT_EQ(chromeHistory(), "200");
}
