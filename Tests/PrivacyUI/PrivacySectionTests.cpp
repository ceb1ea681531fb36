/*
 * Drives the privacy screen and its session against a made-up Chrome home folder, then reads both
 * the screen and the history database. The fixture scans once, picks the default profile and shows
 * the screen, so a test starts with traces ready to be marked. What a press or a session call
 * starts goes on over the main queue: a test has to wait until activity and scan have ended, then
 * let the screen settle, before it reads the result. Searches for browsers are waited for apart,
 * as they must end before their session goes.
 */
#include <PrivacyUI/PrivacyRootView.h>

#include <CommonUI/ModulePaletteStyle.h>
#include <PrivacyKit/ChromeHome.h>
#include <Support/RunFor.h>
#include <Support/TestApp.h>
#include <Views/Screen.h>
#include <cstdlib>
#include <gmock/gmock.h>

using namespace norvale;
using namespace testing;

namespace {

struct PrivacySectionTest : Test {
    // Members are destroyed from the last to the first, so the screen goes before its session, and
    // the session before the store and the folder it works with.
    ChromeHome home;
    AccessStore access{Edition::direct};
    PrivacySession session{access};
    std::optional<Screen> screen;
    const std::shared_ptr<void> search = std::make_shared<int>(); ///< each search for browsers holds it

    void SetUp() override {
        ::setenv("TMPDIR", home.makeFolder("T").c_str(), 1);
        // The captured copy adds one to the use count for as long as the session keeps this
        // function, and a copy of the function adds one more.
        session.findKnownApps = [this, held = search] { return mac::KnownApplications::findIn({home.path()}); };
        session.startScan();
        waitForEnd();
        session.selectedSourceID = "com.google.Chrome/Default";
        show();
    }
    void show() {
        screen.emplace(View(PrivacyRootView{session}).modifier(ModuleScreen{ModulePalette::privacy}));
        // The first settle lets the view appear, which starts another scan; the one after the wait
        // brings its results to the screen.
        screen->settle();
        waitForEnd(); // it looks again
        screen->settle();
    }
    void TearDown() override {
        // Done here because the members still exist: a scan or search that is running may use the
        // session and the home folder.
        waitForEnd();
        waitForSearches();
        ::unsetenv("TMPDIR");
    }
    /// They need their session until they end.
    void waitForSearches(int sessions = 1) {
        mac::MainQueue::turn(); // the last one begins
        // The fixture holds one reference and the function of each session another. With one
        // session, a count of 2 means that no search is running; with two sessions it is 3.
        mac::MainQueue::runUntil([&] { return search.use_count() == 1 + sessions; });
    }

    void waitForEnd() {
        // Both are asked, as a removal started during a scan is an activity that waits for that
        // scan.
        mac::MainQueue::runUntil([&] { return !session.activity() && !session.isScanning(); });
    }
    void waitForBrowser() {
        mac::MainQueue::runUntil([&] { return session.activity() && session.activity()->waitsFor; });
    }
    TestApp chrome(bool refusesToQuit) {
        return {home, "Google Chrome.app", {.identifier = "com.google.Chrome", .refusesToQuit = refusesToQuit}};
    }
    void mark(PrivacyTraceKind kind) { session.setMarked({"com.google.Chrome/Default", kind}, true); }
    // The number of rows as text: "1" while the search is there, "0" once it is removed.
    std::string searches() const { return home.count(home.history, "keyword_search_terms"); }
};

} // namespace

TEST_F(PrivacySectionTest, GoesTheWholeWay) {
    EXPECT_TRUE(screen->shows("3 pages") && screen->shows("Check the traces to remove"));
    EXPECT_FALSE(screen->press("Remove Cookies")) << "there are none";
    EXPECT_TRUE(screen->press("Remove Searches"));
    screen->settle();
    EXPECT_TRUE(screen->shows("1 checked"));
    EXPECT_TRUE(screen->press("Remove…"));
    screen->settle();
    EXPECT_TRUE(screen->shows("Remove this trace permanently?") && screen->shows("This cannot be undone."));
    EXPECT_TRUE(screen->press("Remove"));
    screen->settle();
    waitForEnd();
    screen->settle();
    EXPECT_TRUE(screen->shows("Removed: Searches") && screen->shows("Check the traces to remove"));
    // The two counts are joined as text: 0 searches and 3 pages give "03", so the pages outlived
    // the removal of the searches.
    EXPECT_EQ(searches() + home.count(home.history, "urls"), "03");
}

TEST_F(PrivacySectionTest, TheStartScreenHasRoomForItsNoticeInOneRow) {
    // This session has not scanned, which is what brings up the start screen.
    PrivacySession unused{access};
    Screen start{View(PrivacyRootView{unused}).modifier(ModuleScreen{ModulePalette::privacy})};
    const auto frame = [&](const char* label) { return start.find(label)->frame; };
    EXPECT_LT(frame("Safari's data can only be read with Full Disk Access.").right(), frame("Open System Settings").x);
}

TEST_F(PrivacySectionTest, LooksAgainWhenItIsShownAgain) {
    // The old screen goes first, so that the new one appears afresh and scans. The row added in
    // between makes 3 pages into 4.
    screen.reset();
    database::execute(home.history, "INSERT INTO urls VALUES ('d')");
    show();
    EXPECT_TRUE(screen->shows("4 pages"));
}

TEST_F(PrivacySectionTest, CancelOrQuittingEndsTheWaitForABrowser) {
    // The browser refuses to quit and stays open until the end of the test, so the wait can end
    // only through the calls below.
    const auto app = chrome(true);
    EXPECT_EQ(session.confirmationMessage(), "This cannot be undone.") << "nothing is marked";
    mark(PrivacyTraceKind::searches);
    EXPECT_EQ(session.confirmationMessage(), "This cannot be undone. Google Chrome will quit first.");
    session.remove();
    waitForBrowser();
    screen->settle();
    EXPECT_TRUE(screen->shows("Waiting for Google Chrome to quit. Nothing is removed until it closes."));
    EXPECT_TRUE(screen->press("Cancel"));
    EXPECT_FALSE(session.mustFinish());
    waitForEnd();
    // Cancelling keeps the mark, so the second removal below has the same trace to work on.
    EXPECT_EQ(session.marked->size(), 1u);

    session.remove();
    waitForBrowser();
    // The other way out of the wait: while nothing is being removed yet, stopping leaves nothing
    // that must finish.
    session.stopEarly();
    EXPECT_FALSE(session.mustFinish());
    waitForEnd();
    EXPECT_EQ(searches(), "1");
}

TEST_F(PrivacySectionTest, QuittingBeforeTheWaitAsksNoBrowserToQuit) {
    const auto app = chrome(false);
    mark(PrivacyTraceKind::searches);
    session.startScan();
    // The scan just started holds the removal back, so the stop comes before the browser is asked
    // to quit. This browser would obey, which is how a request sent by mistake would show.
    session.remove(); // waits for the scan first
    session.stopEarly();
    EXPECT_FALSE(session.mustFinish());
    waitForEnd();
    // Gives such a request time to take effect before the process is looked at.
    runFor(std::chrono::milliseconds(300));
    // With WNOHANG, waitpid returns 0 while the child still runs and its process number once it
    // has ended.
    EXPECT_EQ(::waitpid(app.pid, nullptr, WNOHANG), 0) << "it is still open";
    EXPECT_EQ(searches(), "1");
}

TEST_F(PrivacySectionTest, ARemovalThatHasBegunGoesOn) {
    auto app = chrome(true);
    mark(PrivacyTraceKind::searches);
    session.remove();
    waitForBrowser();
    app.end();
    mac::MainQueue::runUntil([&] { return !session.activity() || !session.activity()->waitsFor; });
    // The wait above ends either when the removal begins or when it is already over, so what was
    // seen is kept and compared below: a removal under way must finish, one that is over has
    // nothing left to do.
    const bool isRemoving = session.activity().has_value(); // else it was done at once
    session.cancelWaiting();                                // a late click
    session.stopEarly();
    EXPECT_EQ(session.mustFinish(), isRemoving);
    waitForEnd();
    EXPECT_EQ(session.outcomes().at(0).result, PrivacyRemovalResult::removed);
    EXPECT_EQ(searches(), "0");
}

TEST_F(PrivacySectionTest, TellsWhatWasNotRemoved) {
    // This table makes the history count as an unsupported format, while the recent tabs can still
    // be removed. One removal thus gives a failure and a success.
    database::execute(home.history, "CREATE TABLE page_summaries(url)");
    mark(PrivacyTraceKind::history);
    mark(PrivacyTraceKind::recentTabs);
    session.remove();
    waitForEnd();
    screen->settle();
    const char* problem =
        "Google Chrome, Browsing History: stored in a format Norvale does not support. Nothing was changed.";
    EXPECT_TRUE(screen->shows("Some traces were not removed") && screen->shows(problem));
    EXPECT_TRUE(screen->press("OK"));
    screen->settle();
    // Closing the alert does not take the problem away: the screen goes on showing it beside what
    // was removed.
    EXPECT_TRUE(screen->shows("Removed: Recent Tabs") && screen->shows(problem));
    // The failed trace loses its mark too.
    EXPECT_TRUE(session.marked->empty());
}

TEST_F(PrivacySectionTest, ManyFailuresLeaveRoomForTheTracesInTheSmallestWindow) {
    std::string profiles = R"("Default": {"name": "Home"})";
    for (const std::string key : {"A", "B", "C", "D", "E", "F", "G", "H"}) {
        home.addProfile(key);
        database::execute(home / (home.chrome + key + "/History"), "CREATE TABLE page_summaries(url)");
        profiles += ", \"" + key + "\": {}";
        session.setMarked({"com.google.Chrome/" + key, PrivacyTraceKind::history}, true);
    }
    // Written after the loop, when the list of profiles is complete: Default and the eight added
    // ones, A to H.
    home.write(home.chrome + "Local State", R"({"profile": {"info_cache": {)" + profiles + "}}}");
    session.remove();
    waitForEnd();
    ASSERT_EQ(session.outcomes().size(), 8u);
    // Without the notice no alert lies over the traces, so the click tests the layout alone.
    session.removalNotice = std::nullopt;
    Screen smallest{View(PrivacyRootView{session}).modifier(ModuleScreen{ModulePalette::privacy}), {780, 560}};
    smallest.settle();
    EXPECT_TRUE(smallest.click("Remove Searches"));
    // The eight marks went with their removal, so the one left was made by the click.
    EXPECT_EQ(session.marked->size(), 1u);
}

TEST_F(PrivacySectionTest, MarksThatCanNoLongerBeRemovedGo) {
    mark(PrivacyTraceKind::history);
    mark(PrivacyTraceKind::recentTabs);
    // With an account in both files the history can't be removed any more, and the next scan drops
    // its mark. The mark for recent tabs stays.
    home.write(home.chrome + "Default/Preferences", R"({"account_info": [{}], "sync": {}})"); // can't tell any more
    home.write(home.chrome + "Local State",
               R"({"profile": {"info_cache": {"Default": {"is_consented_primary_account": true}}}})");
    session.startScan();
    waitForEnd();
    EXPECT_THAT(*session.marked,
                ElementsAre(PrivacyTraceID{"com.google.Chrome/Default", PrivacyTraceKind::recentTabs}));
}

TEST_F(PrivacySectionTest, TheSandboxLeavesQuittingToTheUser) {
    AccessStore store{Edition::appStore};
    PrivacySession sandboxed{store};
    // The copied function holds a further reference to the search counter, hence the 2 at the end
    // of this test.
    sandboxed.findKnownApps = session.findKnownApps;
    Screen window{View(PrivacyRootView{sandboxed}).modifier(ModuleScreen{ModulePalette::privacy})};
    const auto waitFor = [&](auto condition) { mac::MainQueue::runUntil(condition); };
    auto app = chrome(false);
    sandboxed.startScan();
    waitFor([&] { return !sandboxed.isScanning(); });
    sandboxed.setMarked({"com.google.Chrome/Default", PrivacyTraceKind::searches}, true);
    EXPECT_THAT(sandboxed.confirmationMessage(), HasSubstr("You will be asked to quit Google Chrome first."));
    sandboxed.remove();
    waitFor([&] { return window.shows("Google Chrome is still open"); });
    // Escape gives up the wait. The mark stays, so the removal can be started again below.
    window.key(mac::Key::escape);
    waitFor([&] { return !sandboxed.activity() && !sandboxed.isScanning(); });
    EXPECT_EQ(searches(), "1");

    sandboxed.remove();
    waitFor([&] { return window.shows("Quit Google Chrome to continue"); });
    EXPECT_EQ(::waitpid(app.pid, nullptr, WNOHANG), 0) << "nobody asked it to quit";
    app.end();
    waitFor([&] { return !sandboxed.activity() && !sandboxed.isScanning(); });
    EXPECT_EQ(searches(), "0");
    // The second session is destroyed when this body ends, before TearDown runs, so its searches
    // must be over by now.
    waitForSearches(2);
}
