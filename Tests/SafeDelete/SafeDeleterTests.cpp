/*
 * Runs the deleter on temporary folders and checks its results, its journal and what is left on
 * the disk. The fixture ties the deleter to a temporary home with its own Trash and a fixed list
 * of mount points, so the real ones play no part. Tests build requests with request() or
 * contentsOf() and pass them to run() or deleteItems(). Many replace a callback such as
 * isCancelled or trash with one that changes the disk: the deleter calls these in the middle of
 * its work, so a test can step in at a chosen moment.
 */
#include <SafeDelete/BirthDate.h>
#include <SafeDelete/PutBack.h>
#include <SafeDelete/SafeDeleter.h>

#include <CoreKit/LogRecorder.h>
#include <Files/Trash.h>
#include <Tasks/Workers.h>

#include "Print.h"
#include "Support/TempFolder.h"

#include <fcntl.h>
#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <sys/fsuid.h>
#include <sys/resource.h>
#include <sys/stat.h>
#include <sys/wait.h>
#include <unistd.h>

using namespace norvale;
using testing::ElementsAre;
using testing::HasSubstr;

namespace fs = std::filesystem;

namespace {

/// A home folder with caches to remove, and a deleter for it.
class SafeDeleterTest : public testing::Test {
protected:
    SafeDeleterTest() {
        deleter.trash = [this](const mac::OpenedItem& item) { return mac::moveToTrash(item, home.path()); };
        // A fixed list keeps the results independent of what is mounted on the machine.
        deleter.mountPoints = [] { return std::vector<std::string>{"/"}; };
        home.makeFolder("Library/Caches");
    }

    DeletionRequest request(const std::string& name, DeletionMode mode = DeletionMode::remove) const {
        return {.url = caches + "/" + name, .root = caches, .mode = mode};
    }
    // The root is the folder itself and not `caches`, because the folder stays and what is in it
    // goes.
    DeletionRequest contentsOf(const std::string& name, DeletionMode mode = DeletionMode::remove) const {
        return {.url = caches + "/" + name, .root = caches + "/" + name, .contentsOnly = true, .mode = mode};
    }
    DeletionResult run(const DeletionRequest& one) const { return deleter.deleteItems({one}).outcomes.at(0).result; }

    /// The journal's lines without their times.
    std::vector<std::string> journal() const {
        std::istringstream text(home.read("journal"));
        std::vector<std::string> lines;
        // The sample has 23 characters and sizeof also counts the null at its end, so 24 are cut
        // off: the time and the space after it. A line shorter than that makes substr throw.
        for (std::string line; std::getline(text, line);)
            lines.push_back(line.substr(sizeof "2026-01-31 10:00:00.123"));
        return lines;
    }

    // The order matters: members are initialised as they are declared, and both `caches` and
    // `deleter` need the path of `home`.
    TempFolder home;
    std::string caches = home / "Library/Caches";
    SafeDeleter deleter{DeletionScope::Home{home.path()}, {}, home / "journal"};
};

/// A chain of folders inside `folder`, deeper than any path may be long.
void makeDeepFolders(const std::string& folder, int count) {
    // Each folder is made relative to the descriptor of the one above it. As a path, 2000 levels
    // of "/folder" would take 14000 bytes, more than the system accepts in one call.
    int current = ::open(folder.c_str(), O_PATH | O_DIRECTORY);
    for (int depth = 0; depth < count; ++depth) {
        ASSERT_EQ(::mkdirat(current, "folder", 0700), 0);
        int next = ::openat(current, "folder", O_PATH | O_DIRECTORY);
        ::close(current);
        current = next;
    }
    int file = ::openat(current, "file", O_CREAT | O_WRONLY, 0600);
    ASSERT_GE(file, 0);
    ::close(file);
    ::close(current);
}

} // namespace

TEST_F(SafeDeleterTest, removesAndTrashesWithAJournalLineEach) {
    home.write("Library/Caches/a/b/c", "x");
    home.write("Library/Caches/Über uns.txt", "x");
    auto trashed = request("Über uns.txt", DeletionMode::trash);
    // The journal repeats this number and does not measure: the file holds one byte, yet its line
    // says bytes=7. Requests without a number get bytes=0.
    trashed.expectedBytes = 7;

    auto report = deleter.deleteItems({request("a"), trashed, request("gone")});
    EXPECT_EQ(report.outcomes[0].result, DeletionResult::deleted);
    EXPECT_EQ(report.outcomes[1].result, DeletionResult::trashed);
    EXPECT_EQ(report.outcomes[1].trashedTo, home / ".Trash/Über uns.txt");
    EXPECT_EQ(report.outcomes[2].result, SkipReason::notFound);
    EXPECT_GT(report.freeBytesAfter, 0);
    EXPECT_FALSE(report.wasCancelled);
    EXPECT_TRUE(fs::is_empty(caches));
    EXPECT_TRUE(home.has(".Trash/Über uns.txt"));
    // Three requests give four lines, because a move into the Trash first notes where the item
    // went and then its outcome.
    EXPECT_THAT(journal(),
                ElementsAre("DELETED bytes=0 mode=remove " + caches + "/a",
                            "TRASHED-TO " + home.path() + "/.Trash/Über uns.txt FROM " + caches + "/Über uns.txt",
                            "TRASHED bytes=7 mode=trash " + caches + "/Über uns.txt",
                            "SKIPPED (not found) bytes=0 mode=remove " + caches + "/gone"));
}

TEST_F(SafeDeleterTest, logsStartAndEnd) {
    LogRecorder log;
    // With this home the item is refused as a protected location, and the free space is unknown,
    // which the log writes as a question mark.
    deleter.scope = DeletionScope::Home{"/missing"};
    deleter.deleteItems({request("a")});
    // Must add nothing to the log: both lines expected below come from the first call.
    deleter.deleteItems({}, {.logs = false});
    EXPECT_THAT(log.lines(),
                ElementsAre("[INFO] [delete] Delete start: items=1 dryRun=false",
                            "[INFO] [delete] Delete done: dryRun=false handled=0 bytes=0 skipped=1 failed=0 "
                            "cancelled=false freeBefore=? freeAfter=? skipReasons=[protected location x1] "
                            "(paths: deletions.log)"));
}

TEST_F(SafeDeleterTest, dryRunChangesNothing) {
    home.write("Library/Caches/a/b", "x");
    // The same folder is asked for twice. The second request can succeed only if the first has
    // left it in place.
    auto report = deleter.deleteItems({request("a"), contentsOf("a"), request("gone")}, {.dryRun = true});
    EXPECT_EQ(report.outcomes[0].result, DeletionResult::wouldDelete);
    EXPECT_EQ(report.outcomes[1].result, DeletionResult::wouldDelete);
    EXPECT_EQ(report.outcomes[2].result, SkipReason::notFound);
    EXPECT_TRUE(home.has("Library/Caches/a/b"));
    EXPECT_EQ(journal()[1], "[DRY] WOULD-DELETE bytes=0 mode=remove/contents " + caches + "/a");
}

TEST_F(SafeDeleterTest, skipsWhatIsNotSafe) {
    TempFolder outside;
    outside.write("a/precious", "x");
    home.write("Library/Caches/file", "x");
    home.makeFolder("Library/Caches/mounted/disk");
    home.write("Documents/report", "x");
    fs::create_directory_symlink(outside / "a", caches + "/link");
    home.makeFolder("Library/Caches/real");
    fs::create_directory_symlink("real", caches + "/inner");
    deleter.mountPoints = [this] { return std::vector{std::string("/"), caches + "/mounted/disk"}; };

    // "Library/Cach" is a beginning of the text "Library/Caches" but no folder above it, so
    // comparing characters alone would let this request through.
    auto inOtherRoot = request("file");
    inOtherRoot.root = home / "Library/Cach";
    // The two links get different reasons: `link` leads out of the home folder, while `inner`
    // leads to a folder right beside it and is refused because the root has to be a real folder.
    const std::pair<DeletionRequest, SkipReason> cases[] = {
        {{.url = home / "Documents/report", .root = home.path()}, SkipReason::protectedPath},
        {{.url = caches, .root = caches}, SkipReason::protectedPath},
        {request("../../Documents/report"), SkipReason::protectedPath},
        {inOtherRoot, SkipReason::outsideRoot},
        {request("link/precious"), SkipReason::symlinkedPath},
        {contentsOf("link"), SkipReason::symlinkedPath},
        {contentsOf("inner"), SkipReason::rootNotDirectory},
        {contentsOf("file"), SkipReason::rootNotDirectory},
        {request("mounted"), SkipReason::containsMountPoint},
    };
    for (const auto& [unsafe, reason] : cases) {
        EXPECT_EQ(run(unsafe), reason) << unsafe.url;
        // Asked on its own, the check has to agree with the deletion. As a refused item stays
        // where it is, both meet the same disk.
        EXPECT_EQ(deleter.skipReason(unsafe, {}), reason) << unsafe.url;
    }
    EXPECT_EQ(run(request("link")), DeletionResult::deleted) << "a link is removed itself";
    EXPECT_TRUE(outside.has("a/precious"));

    // No list is not the same as an empty list: if the mount points are unknown, even an ordinary
    // file is left alone.
    deleter.mountPoints = [] { return std::nullopt; };
    EXPECT_EQ(run(request("file")), SkipReason::mountCheckFailed);
}

TEST_F(SafeDeleterTest, leavesItemsOfOpenAppsAlone) {
    home.write("Library/Caches/com.example.app/x", "x");
    // The app is matched by its bundle ID, while the reason shows its name, Tool.
    auto report = deleter.deleteItems({request("com.example.app")}, {.runningApps = {{"com.example.app", {"Tool"}}}});
    EXPECT_EQ(report.outcomes[0].result, SkipReason::running("Tool"));
    EXPECT_EQ(journal()[0], "SKIPPED (Tool is running) bytes=0 mode=remove " + caches + "/com.example.app");
}

TEST_F(SafeDeleterTest, someScopesOnlyMoveToTheTrash) {
    auto file = home.write("film.mov", "x");
    deleter.scope = DeletionScope::UserFiles{{home.path()}, home.path()};
    DeletionRequest film{.url = file, .root = home.path(), .mode = DeletionMode::remove};
    // The two calls on the film show that the mode decides. Removing is refused in a dry run
    // already, so a preview does not promise what the scope forbids.
    EXPECT_EQ(deleter.deleteItems({film}, {.dryRun = true}).outcomes[0].result, SkipReason::protectedPath);
    film.mode = DeletionMode::trash;
    EXPECT_EQ(run(film), DeletionResult::trashed);
}

TEST_F(SafeDeleterTest, cancellingBetweenItems) {
    for (const char* name : {"a", "b", "c"})
        home.write(std::string("Library/Caches/") + name, "x");
    bool isCancelled = false;
    deleter.isCancelled = [&] { return isCancelled; };
    // After the first item, done is 1 and the flag is set; a later report with another count
    // clears it. The third item is cancelled all the same, so the deleter has to remember the
    // first yes.
    auto report = deleter.deleteItems({request("a"), request("b"), request("c")},
                                      {.progress = [&](std::size_t done, std::size_t) { isCancelled = done == 1; }});
    EXPECT_EQ(report.outcomes[0].result, DeletionResult::deleted);
    EXPECT_EQ(report.outcomes[1].result, SkipReason::cancelled);
    EXPECT_EQ(report.outcomes[2].result, SkipReason::cancelled) << "although the test says no again";
    EXPECT_TRUE(report.wasCancelled);
    // That line is meant for an item which was stopped halfway. Here the stop falls between two
    // items.
    EXPECT_THAT(home.read("journal"), testing::Not(HasSubstr("CANCELLED-PARTWAY")));
}

TEST_F(SafeDeleterTest, cancellingInsideAnItem) {
    for (int number = 0; number < 20; ++number)
        home.write("Library/Caches/big/" + std::to_string(number), "x");
    home.write("Library/Caches/next", "x");
    int asked = 0;
    // Says yes once, at the tenth question, and no again afterwards. The item `next` must be
    // cancelled nevertheless.
    deleter.isCancelled = [&] { return ++asked == 10; };
    auto report = deleter.deleteItems({request("big"), request("next")});
    EXPECT_EQ(report.outcomes[0].result, SkipReason::cancelled);
    EXPECT_EQ(report.outcomes[1].result, SkipReason::cancelled);
    EXPECT_TRUE(report.wasCancelled);
    // How many files are gone by the tenth question depends on how often the deleter asks, so the
    // test wants just some removed and some left of the 20.
    auto left = std::distance(fs::directory_iterator(caches + "/big"), fs::directory_iterator());
    EXPECT_TRUE(left > 0 && left < 20) << left;
    EXPECT_THAT(journal(), ElementsAre("CANCELLED-PARTWAY " + caches +
                                           "/big: stopped inside this item, part of it may have been removed",
                                       HasSubstr("SKIPPED (cancelled)"), HasSubstr("SKIPPED (cancelled)")));
}

TEST_F(SafeDeleterTest, emptiesFolders) {
    home.write("Library/Caches/app/a/b", "x");
    home.write("Library/Caches/app/.hidden", "x");
    EXPECT_EQ(run(contentsOf("app")), DeletionResult::deleted);
    EXPECT_TRUE(fs::is_empty(caches + "/app"));
    EXPECT_EQ(run(contentsOf("app", DeletionMode::trash)), DeletionResult::trashed)
        << "also when there is nothing in it";

    home.write("Library/Caches/app/keep/x", "x");
    home.write("Library/Caches/app/other", "x");
    // An extra tree is a protected location. Of the two entries `other` goes and `keep` stays,
    // which makes the whole request a failure with 1 of 2.
    deleter.extraTrees = {caches + "/app/keep"};
    EXPECT_EQ(run(contentsOf("app")), DeletionResult::failure(0, "1 of 2 items inside could not be removed"));
    EXPECT_TRUE(home.has("Library/Caches/app/keep/x"));
    // The refused entry gets a line of its own before the line of the whole request, so it is the
    // last but one.
    auto lines = journal();
    EXPECT_EQ(lines[lines.size() - 2], "SKIPPED (protected location) bytes=0 mode=remove " + caches + "/app/keep");
}

/// The entries of a folder that may not be entered are there, whatever the disk answers.
TEST_F(SafeDeleterTest, whatCannotBeExaminedIsNotDeleted) {
    home.write("Library/Caches/app/file", "x");
    const std::string folder = caches + "/app";
    // The first question comes too early, as the names must already be known when access is taken
    // away. Then the deleter holds a name that it can no longer look up, and must not take the
    // error for proof that the file is gone.
    deleter.isCancelled = [&, asked = 0]() mutable {
        // For an ordinary user the missing x bit is enough to bar the way, and setfsuid changes
        // nothing. Root ignores the mode, so its file access has to run under another user for a
        // while.
        if (++asked == 2) { // the folder has been listed
            ::chmod(folder.c_str(), 0600);
            ::setfsuid(65534); // the system's administrator may enter all folders
        }
        return false;
    };
    // Kept and compared after the access has been restored, since the checks below and the removal
    // of the temporary folder need it.
    const auto result = run(contentsOf("app"));
    ::setfsuid(::geteuid());
    ::chmod(folder.c_str(), 0700);
    EXPECT_EQ(result, DeletionResult::failure(0, "1 of 1 items inside could not be removed"));
    EXPECT_TRUE(home.has("Library/Caches/app/file"));
}

TEST_F(SafeDeleterTest, keepsFoldersAtEveryDepth) {
    TempFolder outside;
    outside.write("precious", "x");
    home.write("Library/Caches/app/a/b/file", "x");
    home.write("Library/Caches/app/file", "x");
    // A link to a folder counts as an entry to remove and not as a folder to keep or to enter: the
    // link goes, and the file behind it stays.
    fs::create_directory_symlink(outside.path(), caches + "/app/a/link");
    deleter.keepsFolders = true;
    EXPECT_EQ(run(request("app")), DeletionResult::deleted);
    EXPECT_TRUE(home.has("Library/Caches/app/a/b"));
    EXPECT_FALSE(home.has("Library/Caches/app/a/b/file"));
    EXPECT_FALSE(home.has("Library/Caches/app/a/link"));
    EXPECT_TRUE(outside.has("precious"));
}

TEST_F(SafeDeleterTest, thousandsOfNestedFoldersTakeFewDescriptors) {
    makeDeepFolders(home.makeFolder("Library/Caches/deep"), 2000);
    rlimit before{};
    ::getrlimit(RLIMIT_NOFILE, &before);
    // With 100 descriptors for 2000 levels, holding one open for each level would fail. The chain
    // is built before the limit is lowered.
    rlimit few{100, before.rlim_max};
    ::setrlimit(RLIMIT_NOFILE, &few);
    // The first run takes the file and leaves the chain of folders, so the second has the full
    // depth to go through again.
    deleter.keepsFolders = true;
    auto emptied = run(request("deep"));
    deleter.keepsFolders = false;
    auto removed = run(request("deep"));
    ::setrlimit(RLIMIT_NOFILE, &before);
    // The results are compared after the old limit is back, so that a failure here does not leave
    // the later tests with few descriptors.
    EXPECT_EQ(emptied, DeletionResult::deleted);
    EXPECT_EQ(removed, DeletionResult::deleted);
    EXPECT_FALSE(home.has("Library/Caches/deep"));
}

TEST_F(SafeDeleterTest, userTrashRefusesFoldersNestedTooDeeply) {
    auto trash = home.makeFolder(".Trash");
    home.makeFolder(".Trash/ok");
    home.makeFolder(".Trash/deep");
    // This is the exact border: 63 folders below the item are accepted, and 64 are one too many.
    makeDeepFolders(trash + "/ok", 63);
    makeDeepFolders(trash + "/deep", 64);
    deleter.scope = DeletionScope::UserTrash{trash, ::getuid()};
    auto inTrash = [&](const char* name) {
        return DeletionRequest{.url = trash + "/" + name, .root = trash, .mode = DeletionMode::remove};
    };
    EXPECT_EQ(run(inTrash("ok")), DeletionResult::deleted);
    EXPECT_EQ(run(inTrash("deep")), DeletionResult::failure(63, "folders are nested too deeply"));
    // The scope now expects another owner than the folder has. The request is refused for that
    // reason, before the depth comes into play.
    deleter.scope = DeletionScope::UserTrash{trash, ::getuid() + 1};
    EXPECT_EQ(run(inTrash("deep")), SkipReason::symlinkedPath) << "someone else's Trash";
    fs::remove_all(trash);
}

/// Someone swaps the item's folder right before the item is moved.
TEST_F(SafeDeleterTest, movesWhatWasCheckedThroughTheOpenedFolder) {
    TempFolder outside;
    outside.write("item", "precious");
    home.write("Library/Caches/folder/item", "x");
    // The deleter calls this after its checks. From the rename on, the path folder/item leads to
    // the other file, and only the folder opened beforehand still leads to the one that was
    // checked.
    deleter.trash = [&](const mac::OpenedItem& item) {
        fs::rename(caches + "/folder", caches + "/moved");
        fs::create_directory_symlink(outside.path(), caches + "/folder");
        return mac::moveToTrash(item, home.path());
    };
    EXPECT_EQ(run(request("folder/item", DeletionMode::trash)), DeletionResult::trashed);
    // The contents tell which file was moved: "x" is the checked one, "precious" the one behind
    // the link.
    EXPECT_EQ(home.read(".Trash/item"), "x");
    EXPECT_TRUE(outside.has("item"));
}

/// Someone puts another file in the item's place right before it is moved.
TEST_F(SafeDeleterTest, putsBackWhatTookTheItemsPlace) {
    home.write("Library/Caches/item", "x");
    // Unlike a swapped folder, this cannot be noticed through the opened folder: the new file has
    // the same name in the same place. The file that arrives has to be compared with the one that
    // was checked, and moved back if it differs.
    deleter.trash = [&](const mac::OpenedItem& item) {
        fs::remove(caches + "/item");
        home.write("Library/Caches/item", "precious");
        return mac::moveToTrash(item, home.path());
    };
    EXPECT_EQ(run(request("item", DeletionMode::trash)), SkipReason::changedSinceScan);
    EXPECT_EQ(home.read("Library/Caches/item"), "precious");
    EXPECT_FALSE(home.has(".Trash/item"));
}

TEST(DeletionJournal, linesOfManyWritersStayWhole) {
    TempFolder folder;
    DeletionJournal journal{folder / "deletions.log"};
    std::string text(300, 'x');
    mac::parallel(8, [&](int) {
        for (int line = 0; line < 200; ++line)
            journal.writeLine(text);
    });
    std::istringstream lines(folder.read("deletions.log"));
    int count = 0;
    // The 24 characters are the time and the space after it. If two writers got into each other's
    // lines, a length or the count of 8 times 200 lines would be wrong.
    for (std::string line; std::getline(lines, line); ++count)
        EXPECT_EQ(line.size(), text.size() + 24);
    EXPECT_EQ(count, 1600);

    // A line break in a path becomes a space, so that one outcome stays one line and a file name
    // cannot pretend to be a second entry.
    journal.writeOutcome({{.url = "/a\nb"}, DeletionResult::deleted, std::nullopt}, false);
    EXPECT_THAT(folder.read("deletions.log"), testing::EndsWith(" DELETED bytes=0 mode=trash /a b\n"));
    // A journal whose folder does not exist gives up quietly: it neither throws nor makes the
    // folder.
    DeletionJournal{folder / "missing/deletions.log"}.writeLine(text);
    EXPECT_FALSE(folder.has("missing"));
}

/// Each time that the deleter looks whether to stop is a moment in which somebody else can do something.
TEST_F(SafeDeleterTest, aFolderInTheTrashIsPutBackWholeOrNotAtAll) {
    // The result of rename is ignored on purpose. If the folder no longer has its name in the
    // Trash, nothing is put back, and the checks below find that out.
    const auto putBack = [&] { ::rename((home / ".Trash/Archive").c_str(), (home / "Archive").c_str()); };
    const DeletionRequest archive{
        .url = home / ".Trash/Archive", .root = home / ".Trash", .mode = DeletionMode::remove};
    int wholeCount = 0, moment = 0;
    // Each round deletes a fresh folder and tries to put it back at another moment: in round 0
    // when isStillMeant is called, in round n at the nth question of isCancelled. Both callbacks
    // let the deletion go on. The loop ends with the first round in which the deleter asks fewer
    // than n times.
    for (bool isOver = false; !isOver; ++moment) {
        home.write(".Trash/Archive/one", "x");
        home.write(".Trash/Archive/folder/two", "x");
        int asked = 0;
        deleter.isCancelled = [&] { return ++asked == moment ? (putBack(), false) : false; };
        const auto beforeItsOwnRemoval = [&](auto, auto&) { return moment == 0 ? (putBack(), true) : true; };
        const auto result = deleter.deleteItems({archive}, {.isStillMeant = beforeItsOwnRemoval}).outcomes.at(0).result;

        isOver = asked < moment;
        const bool isBack = home.has("Archive");
        // One of the two has to win: either the folder is reported as deleted, or it is back with
        // both of its files. The Trash is empty both times, so nothing stays behind under another
        // name.
        EXPECT_EQ(result == DeletionResult::deleted, !isBack) << moment;
        EXPECT_EQ(isBack, home.has("Archive/one") && home.has("Archive/folder/two")) << moment;
        EXPECT_TRUE(fs::is_empty(home / ".Trash")) << moment;
        wholeCount += isBack;
        fs::remove_all(home / "Archive");
    }
    EXPECT_EQ(wholeCount, 2) << "before the item, and right before its own removal";
    // Makes sure that the rounds reached into the middle of the deletion and did not end after its
    // first questions.
    EXPECT_GT(moment, 5);
}

TEST_F(SafeDeleterTest, whatAKillLeavesOfAFolderInTheTrashCanBePutBack) {
    const PutBackItem archive{home / "Archive", home / ".Trash/Archive"};
    const UserTrash trash{home / ".Trash", {}};
    const auto anywhere = [](const std::string&) { return true; };
    // The second round puts a foreign folder named .Archive into the Trash. In the first, the
    // third name just writes Archive/one again.
    for (const bool isHiddenNameTaken : {false, true}) {
        for (const std::string name :
             {"Archive/one", "Archive/two", isHiddenNameTaken ? ".Archive/own" : "Archive/one"})
            home.write(".Trash/" + name, "x");
        const auto count = [&] { return std::distance(fs::recursive_directory_iterator(home / ".Trash"), {}); };
        const pid_t deletion = ::fork();
        if (deletion == 0) {
            // The child notes the number of entries before it starts. As soon as one is missing,
            // it asks whether the folder could be put back and leaves with _exit, which like a
            // kill runs no destructors and so no cleanup.
            deleter.isCancelled = [&, before = count()] {
                if (count() == before) return false;
                ::_exit(PutBack::problem(archive, trash, anywhere) == PutBackProblem::notInTrash ? 0 : 1);
            };
            // Coming back from here means that the callback never saw a missing entry. The value 2
            // makes the check of the status fail.
            deleter.deleteItems({{.url = archive.trashed, .root = home / ".Trash", .mode = DeletionMode::remove}});
            ::_exit(2);
        }
        int status = -1;
        ::waitpid(deletion, &status, 0);
        EXPECT_EQ(status, 0) << "while it is being deleted, nothing can be put back";
        // The child is gone now, and what it left has to be found and moved to its original place,
        // although the same item counted as not in the Trash a moment ago.
        EXPECT_TRUE(PutBack::move(archive, trash, anywhere));
        // One of the two files was already removed when the child stopped, so one is left.
        EXPECT_EQ(std::distance(fs::directory_iterator(archive.original), {}), 1);
        // What remains is the foreign .Archive and the file in it, or nothing in the round without
        // it.
        EXPECT_EQ(count(), isHiddenNameTaken ? 2 : 0);
        fs::remove_all(archive.original);
    }
}

TEST_F(SafeDeleterTest, whatStopsInTheTrashKeepsItsName) {
    const DeletionRequest archive{
        .url = home / ".Trash/Archive", .root = home / ".Trash", .mode = DeletionMode::remove};
    home.write(".Trash/Archive/one", "x");
    // The birth date identifies the folder, so that it can be recognised while the deletion is
    // under way, when its name alone is no proof.
    const auto birth = birthDate(archive.url);
    int asked = 0;
    deleter.isCancelled = [&] {
        EXPECT_FALSE(hasLeftTrash(archive.url, birth)) << "its way back would be forgotten";
        return ++asked == 3;
    };
    EXPECT_EQ(run(archive), SkipReason::cancelled);
    EXPECT_TRUE(home.has(".Trash/Archive/one"));

    // Another folder of that name has come into the Trash meanwhile.
    asked = 0;
    // At the third question the name Archive is free, so the write makes a new folder and does not
    // add to the old one. After the stop the old folder cannot take its name back, as that would
    // harm the new one.
    deleter.isCancelled = [&] {
        if (++asked == 3) home.write(".Trash/Archive/new", "x");
        return asked == 3;
    };
    EXPECT_EQ(run(archive), SkipReason::cancelled);
    EXPECT_TRUE(home.has(".Trash/Archive/new"));
    // The new Archive and the old folder, which has kept a name other than .Archive.
    EXPECT_EQ(std::distance(fs::directory_iterator(home / ".Trash"), {}), 2);
    EXPECT_FALSE(home.has(".Trash/.Archive"));

    deleter.isCancelled = [] { return false; };
    // A folder that already has this name belongs to somebody else. The deletion has to do without
    // the name and leave the folder alone.
    home.write(".Trash/.Archive/hidden", "x");
    EXPECT_EQ(run(archive), DeletionResult::deleted);
    EXPECT_TRUE(home.has(".Trash/.Archive/hidden"));
}
