/*
 * Tests the session that leads from a scan over the selection and the review to a clean and its
 * report. A fixture fills a test home with junk of one app and some without an owner, and offers
 * helpers that start work and run the main queue until it is done. Calls such as startScan and
 * clean return before their work has ended, so the tests must wait before they read findings or
 * reports. Several tests change the disk or start an app between scan and clean, to see that the
 * clean checks again.
 */
#include <CleanerUI/CleanupSession.h>

#include <CoreKit/LogRecorder.h>
#include <Support/TestHome.h>

#include <gmock/gmock.h>

#include <csignal>
#include <sys/wait.h>
#include <unistd.h>

using namespace norvale;
using namespace testing;
using Phase = CleanupSession::Phase;

namespace {

/// A home folder with some junk, and an app that it belongs to.
struct CleanupSessionTest : Test {
    TestHome home;
    LogRecorder log;
    AccessStore access{Edition::direct};
    CleanupSession session{access};

    void SetUp() override {
        // The bundle identifier ties the cache folder to this app, so the review lists it under
        // Parlour; scraps matches no app and goes to Other.
        home.write("Applications/Parlour.app/Contents/Info.plist",
                   "<plist><dict><key>CFBundleIdentifier</key><string>com.example.parlour</string></dict></plist>");
        write("Library/Caches/com.example.parlour/Cache.db", 40'000);
        write("Library/Caches/com.example.parlour/Deep/er/Cache.db", 40'000);
        write("Library/Caches/scraps/data", 20'000);
        write("Library/Logs/Parlour/today.log", 8'000);
        write("Library/Developer/Xcode/DerivedData/Project/Build", 60'000);
        write("Documents/Letter.txt", 10'000);
        // Gives the access check a folder that it can open, so that the scans here run with full
        // disk access. The refresh has to come after it.
        home.makeFolder("Library/Safari");
        access.refreshFullDiskAccess();
    }
    void write(const std::string& path, std::size_t bytes) { home.write(path, std::string(bytes, 'x')); }

    /// For phases that last: work that is done quickly passes through the others within one turn.
    void runUntil(Phase phase) {
        mac::MainQueue::runUntil([&] { return session.phase() == phase; });
    }
    void scan() {
        // Waits for other findings instead of a phase, since a second scan may begin and end in
        // the same phase.
        const auto before = session.findings();
        session.startScan();
        mac::MainQueue::runUntil([&] { return session.findings() != before; });
    }
    void cleanFromReview() {
        // A clean from the review is awaited by its summary, not by the phase done that a clean
        // from the results ends in.
        session.clean();
        mac::MainQueue::runUntil([&] { return session.showsCleanSummary(); });
    }
    const ReviewOwner& owner(const std::string& name) {
        // The name must be among the owners, as the result of the search is not checked. The
        // reference leads into the session's own list, so tests copy what has to outlast a clean.
        return *std::ranges::find(session.reviewOwners(), name, &ReviewOwner::name);
    }
    std::vector<std::string> ownerNames() {
        std::vector<std::string> names;
        for (const auto& owner : session.reviewOwners())
            names.push_back(owner.name);
        return names;
    }
    bool isSelected(const std::string& path) {
        return session.findings()->paths(session.selection()).contains(home / path);
    }
};

/// An app of that bundle that runs until the end of the test.
class OpenApp {
public:
    OpenApp(const TestHome& home, const std::string& bundle) {
        const std::string program = home.makeFolder(bundle + "/Contents/MacOS") + "/Program";
        // The program has to lie inside the bundle, because its path is what shows that this app
        // is running.
        std::filesystem::copy_file("/bin/sleep", program);
        process_ = ::fork();
        // The child turns into the program. Should that fail, _exit ends it at once, so it neither
        // goes on with the tests nor runs the exit handlers of the parent.
        if (process_ == 0) {
            ::execl(program.c_str(), "Program", "60", nullptr);
            ::_exit(1);
        }
        // Right after the fork the child is still the test program. The link names the copy only
        // once execl has taken effect, and before that a clean could miss the app.
        const std::string link = "/proc/" + std::to_string(process_) + "/exe";
        while (std::filesystem::read_symlink(link) != program)
            ::usleep(1000);
    }
    // Waiting after the kill collects the child, which would otherwise remain as a zombie until
    // the tests end.
    ~OpenApp() {
        ::kill(process_, SIGKILL);
        ::waitpid(process_, nullptr, 0);
    }

private:
    pid_t process_;
};

} // namespace

TEST_F(CleanupSessionTest, AScanSelectsWhatIsSafe) {
    session.startScan();
    // A second start during a scan must do nothing, which the single line in the log below proves.
    session.startScan();
    runUntil(Phase::results);

    EXPECT_TRUE(isSelected("Library/Caches/com.example.parlour"));
    EXPECT_TRUE(isSelected("Library/Caches/scraps"));
    // The sum of the written caches and logs: 40,000 + 40,000 + 20,000 + 8,000.
    EXPECT_GE(session.selectedTotalBytes(), 108'000);
    EXPECT_THAT(log.lines(), Contains(HasSubstr("Cleaner scan done: found=")).Times(1)) << "one scan at a time";
    EXPECT_THAT(log.lines(), Contains(HasSubstr("home=true fullDisk=true helper=unsupported userTemp=true")));
}

TEST_F(CleanupSessionTest, ACleanRemovesExactlyWhatIsSelected) {
    scan();
    const auto& junk = *session.findings()->category("systemJunk");
    // Two toggles lead back to what the scan had selected, which is the whole category.
    session.toggle(junk.items);
    session.toggle(junk.items);
    EXPECT_EQ(session.selection().stateOf(junk.items), SelectionState::all);
    session.selectReviewCategory("systemJunk");
    // The preset applies to this owner alone: scraps is dropped, while the items of Parlour stay
    // selected.
    session.applyPreset(SelectionPreset::none, owner("Other"));

    session.clean();
    EXPECT_FALSE(session.mustFinish());
    runUntil(Phase::done);

    EXPECT_FALSE(home.has("Library/Caches/com.example.parlour"));
    EXPECT_FALSE(home.has("Library/Logs/Parlour"));
    for (auto kept : {"Library/Caches/scraps/data", "Library/Developer/Xcode/DerivedData/Project/Build",
                      "Documents/Letter.txt", "Library/Caches", "Library/Logs"})
        EXPECT_TRUE(home.has(kept)) << kept;
    // The cache folder and the log folder. Both cache files lie in the first, which counts as one
    // item.
    EXPECT_EQ(session.report()->removedCount, 2u);
    EXPECT_FALSE(session.report()->hasProblems());
    EXPECT_EQ(session.selection().count(), 0u);

    session.closeDone();
    EXPECT_EQ(session.phase(), Phase::results);
    session.openReview("systemJunk");
    EXPECT_THAT(ownerNames(), ElementsAre("Other"));
}

/// The film that was found has left the Trash, and another one came there under its name.
TEST_F(CleanupSessionTest, ACleanDeletesOnlyWhatTheScanFoundInTheTrash) {
    write(".Trash/film.mov", 20'000);
    write(".Trash/old.mov", 20'000);
    write(".Trash/gone.mov", 20'000);
    write("film.mov", 10'000);
    scan();
    // The scan never selects the Trash by itself; a person has to do that.
    EXPECT_FALSE(session.selectsTrash());
    session.toggle(session.findings()->category("trash")->items);
    EXPECT_TRUE(session.selectsTrash());
    // Replaces the file that was found by another one under the same path, so the path alone
    // cannot tell them apart.
    std::filesystem::rename(home / "film.mov", home / ".Trash/film.mov");
    std::filesystem::remove(home / ".Trash/gone.mov");
    session.clean();
    runUntil(Phase::done);
    EXPECT_TRUE(home.has(".Trash/film.mov"));
    EXPECT_FALSE(home.has(".Trash/old.mov"));
    EXPECT_EQ(session.report()->safetySkipCount, 1u) << "the new film; nothing is said of those that are gone";
    // Only the new film is left in the list; the deleted file and the vanished one have both gone
    // from it.
    EXPECT_EQ(session.findings()->category("trash")->items->size(), 1u);
}

TEST_F(CleanupSessionTest, TheReviewCleansOneCategoryAndSaysWhatWasLeft) {
    scan();
    session.openReview("systemJunk");
    EXPECT_THAT(ownerNames(), ElementsAre("Parlour", "Other"));
    EXPECT_EQ(session.reviewOwnerID.get(), "name:parlour");

    // Started after the scan, so its items are already selected and the clean itself has to notice
    // the app.
    OpenApp parlour(home, "Applications/Parlour.app");
    cleanFromReview();

    EXPECT_TRUE(home.has("Library/Caches/com.example.parlour/Cache.db"));
    EXPECT_FALSE(home.has("Library/Caches/scraps"));
    EXPECT_TRUE(home.has("Library/Developer/Xcode/DerivedData/Project"));
    EXPECT_THAT(ownerNames(), ElementsAre("Parlour"));
    EXPECT_TRUE(isSelected("Library/Caches/com.example.parlour")) << "pressing Clean again retries it";
    EXPECT_TRUE(session.showsCleanSummary());
    EXPECT_TRUE(session.showsCleanNotice);
    EXPECT_THAT(CleanTexts::reviewNotice(*session.report(), CleanTexts::Retry::pressClean).message,
                StartsWith("Parlour is open. Quit it and press Clean again to clean "));
}

TEST_F(CleanupSessionTest, AnOwnerLosesWhatWasCleaned) {
    scan();
    session.openReview("systemJunk");
    const auto items = owner("Parlour").items;
    ASSERT_EQ(items->size(), 2u);
    // Clears the category so that the toggle selects exactly one of the two items; after the clean
    // 2 - 1 = 1 is left.
    session.applyCategoryPreset(SelectionPreset::none);
    session.toggle(itemList({items->front()}));
    cleanFromReview();
    EXPECT_EQ(owner("Parlour").items->size(), 1u);
}

TEST_F(CleanupSessionTest, ACancelledScanKeepsTheLastFindings) {
    scan();
    const auto found = session.findings();
    session.startScan();
    session.cancel();
    runUntil(Phase::idle);
    // The phase falls back to idle, but the findings of the first scan must survive.
    EXPECT_EQ(session.findings(), found);
    EXPECT_THAT(log.lines(), Contains("[INFO] [cleanup] Cleaner scan cancelled"));
}

TEST_F(CleanupSessionTest, AScanThatFindsNothingEmptiesTheReview) {
    scan();
    // Visiting the review once gives it an owner from the old findings, which the empty scan then
    // has to clear.
    session.openReview();
    session.leaveReview();
    std::filesystem::remove_all(home / "Library");
    scan();
    session.openReview();
    EXPECT_THAT(session.reviewOwners(), IsEmpty());
    EXPECT_EQ(session.reviewOwnerID.get(), std::nullopt);
    session.clean();
    EXPECT_EQ(session.phase(), Phase::review) << "nothing is selected";
}

TEST_F(CleanupSessionTest, AStoppedCleanAnswersForEveryItem) {
    // So many items keep the clean busy long enough to be stopped on the way.
    for (int i = 0; i < 300; ++i)
        write("Library/Caches/many" + std::to_string(i) + "/data", 10);
    scan();
    const auto selected = session.selection().count();
    session.clean();
    // Stopping makes sense only once the clean is under way, which shows in the phase having left
    // the results.
    mac::MainQueue::runUntil([&] { return session.phase() != Phase::results; });
    EXPECT_TRUE(session.mustFinish());
    session.stopEarly();
    runUntil(Phase::done);
    EXPECT_TRUE(session.report()->wasCancelled);
    // Each selected item is either removed or still selected. If 120 of 300 were removed, 180
    // would have to remain in the selection.
    EXPECT_EQ(session.report()->removedCount + session.selection().count(), selected);
    for (ItemNumber item : *session.findings()->allItems())
        EXPECT_TRUE(std::filesystem::exists(session.findings()->item(item).path));
}

TEST_F(CleanupSessionTest, TheOwnersBoxFillsInSafeItemsAndThenClearsAll) {
    scan();
    session.openReview("systemJunk");
    // A copy, as the checks below go on using it after the selection has changed.
    const ReviewOwner parlour = owner("Parlour");
    session.toggle(parlour.sections[0].items);
    EXPECT_EQ(session.selection().stateOf(parlour.items), SelectionState::some);
    // A partly selected owner is filled up first. For Parlour the safe items are all it has, so
    // the next toggle finds it full and clears it.
    session.toggleOwner(parlour);
    EXPECT_EQ(session.selection().stateOf(parlour.items), SelectionState::all);
    EXPECT_TRUE(session.ownerMatches(SelectionPreset::safe, parlour));
    session.toggleOwner(parlour);
    EXPECT_EQ(session.selection().stateOf(parlour.items), SelectionState::none);
    EXPECT_TRUE(session.ownerMatches(SelectionPreset::none, parlour));
    EXPECT_FALSE(session.categoryMatches(SelectionPreset::none)) << "others are still selected";
}
