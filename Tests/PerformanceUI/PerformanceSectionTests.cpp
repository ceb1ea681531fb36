/*
 * Drives the performance section as a user would, with small real apps to quit but a made-up
 * measurement. The fixture hands the session a coroutine that returns `next`, so a test fills
 * `next`, opens the screen and presses buttons by their titles. Changing `next` between two steps
 * decides what the following measurement finds. Work goes on in the main queue, so its results are
 * awaited with runUntil rather than checked at once.
 */
#include <PerformanceUI/PerformanceRootView.h>

#include <CommonUI/ModulePaletteStyle.h>
#include <LoginItemsKit/SharedFileListReader.h>
#include <Services/Process.h>
#include <Support/TestApp.h>
#include <Support/TestHome.h>
#include <Tasks/MainQueue.h>
#include <Views/AppActivity.h>
#include <Views/Screen.h>
#include <gmock/gmock.h>
#include <unistd.h>

using namespace testing;

namespace norvale {
namespace {

constexpr std::int64_t megabyte = 1 << 20;

struct PerformanceSectionTest : Test {
    TestHome home;
    TempFolder folder;
    AccessStore access{Edition::direct};
    /// What the next measurement finds; it takes until `isMeasured`.
    PerformanceSnapshot next{.memory = SystemMemory{.totalBytes = 100 * megabyte}, .hasProcessList = true};
    bool isMeasured = true;
    // Declared after `next` and `isMeasured`, which its measurement reads, so it is destroyed
    // before them.
    PerformanceSession session{access, nullptr, [this] { return measure(); }};
    std::optional<Screen> screen;

    // A measurement still under way resumes inside this fixture and reads its members, so the work
    // must end before they are destroyed.
    ~PerformanceSectionTest() override {
        MainQueue::runUntil([&] { return !session.isMeasuring() && !session.loginItems.isSearching(); });
    }
    // Looks every 5 ms whether it may finish. Cancellation is checked again after the loop, so a
    // cancelled run gives no snapshot even if `isMeasured` is true. `next` is read at the very
    // end, so changes made during the wait count.
    Task<std::optional<PerformanceSnapshot>> measure() {
        while (!isMeasured && !isCancelled())
            co_await sleepFor(std::chrono::milliseconds(5));
        if (isCancelled()) co_return std::nullopt;
        co_return next;
    }
    bool waitFor(const std::string& text) {
        return MainQueue::runUntil([&] { return screen->shows(text); });
    }
    /// An open app that uses much.
    void findHeavy(const TestApp& app) {
        next.apps = {{.id = app.bundle,
                      .name = "Mail",
                      .load = {.memoryBytes = 20 * megabyte},
                      .quittable = OpenApp{app.pid, app.bundle}}};
    }
    void show() {
        screen.emplace(View(PerformanceRootView{session}).modifier(ModuleScreen{ModulePalette::performance}),
                       Size{1000, 1400});
        screen->settle();
    }
    /// The first measurement, before the section is opened: its screen would show the scan for two seconds.
    void scan() {
        session.startMeasuring();
        MainQueue::runUntil([&] { return session.snapshot() && !session.loginItems.isSearching(); });
        show();
        ASSERT_TRUE(screen->shows("Starts by Itself"));
    }
    // Goes through the confirmation: “Quit…” asks, “Quit” agrees. A failed ASSERT leaves this
    // helper, but not the test that called it.
    void quitMail() {
        ASSERT_TRUE(screen->press("Quit…"));
        ASSERT_TRUE(waitFor("Quit Mail?"));
        ASSERT_TRUE(screen->press("Quit"));
    }
};

TEST_F(PerformanceSectionTest, QuitsAHeavyAppAndSaysWhatCameBack) {
    TestApp mail(folder, "Mail.app", {});
    findHeavy(mail);
    scan();
    // The measurement after quitting must not find Mail again; this makes its memory go from 20 MB
    // to zero.
    next.apps.clear();
    quitMail();
    EXPECT_TRUE(waitFor("Mail quit. Its memory went from 20 MB to Zero kB."));
    EXPECT_TRUE(screen->shows("No app is straining your Mac."));
    EXPECT_FALSE(session.activeQuit());
}

TEST_F(PerformanceSectionTest, WithoutANewMeasurementNothingIsSaidOfMemory) {
    TestApp mail(folder, "Mail.app", {});
    findHeavy(mail);
    scan();
    // Holds back the measurement that follows the quit, so there is no second figure to compare
    // with.
    isMeasured = false;
    quitMail();
    MainQueue::runUntil([&] { return session.isMeasuring(); });
    screen->settle();
    ASSERT_TRUE(screen->press("Stop Waiting"));
    EXPECT_TRUE(waitFor("Mail quit."));
    EXPECT_TRUE(session.snapshot());
}

TEST_F(PerformanceSectionTest, StopsWaitingForAnAppThatStaysOpen) {
    TestApp mail(folder, "Mail.app", {.refusesToQuit = true});
    findHeavy(mail);
    scan();
    quitMail();
    ASSERT_TRUE(waitFor("Stop Waiting"));
    EXPECT_FALSE(screen->press("Quit…")) << "one at a time";
    // A second request while Mail is still being quit changes nothing: the active quit keeps
    // Mail's process.
    session.confirmQuit({{1, "/Applications/Other.app"}, true});
    EXPECT_EQ(session.activeQuit()->app.pid, mail.pid);
    ASSERT_TRUE(screen->press("Stop Waiting"));
    ASSERT_TRUE(waitFor("Mail did not quit yet"));
    EXPECT_TRUE(screen->press("OK"));
    EXPECT_TRUE(waitFor("Mail may still be open."));
    EXPECT_FALSE(session.isMeasuring());
}

TEST_F(PerformanceSectionTest, TellsOfAnAppThatCannotBeAsked) {
    TestApp mail(folder, "Mail.app", {});
    findHeavy(mail);
    scan();
    ASSERT_TRUE(screen->press("Quit…"));
    ASSERT_TRUE(waitFor("Quit Mail?"));
    // Ending the app between question and answer leaves the request with no process to reach.
    mail.end();
    ASSERT_TRUE(screen->press("Quit"));
    EXPECT_TRUE(waitFor("Mail did not quit"));
    EXPECT_EQ(session.notice(), "Norvale could not quit Mail. Quit it yourself, then measure again.");
    session.startMeasuring();
    EXPECT_EQ(session.notice(), std::nullopt);
}

TEST_F(PerformanceSectionTest, ForgetsWhatIsOver) {
    TestApp mail(folder, "Mail.app", {});
    findHeavy(mail);
    const AppLoad render{.id = "/usr/bin/render", .name = "render", .load = {.memoryBytes = 20 * megabyte}};
    next.apps.push_back(render);
    // The path of the test program itself, which is sure to be running, so this entry outlives
    // Mail.
    next.apps.back().heaviestProcess.path = mac::ProcessList::shownExecutablePath(::getpid()).value();
    // Made-up disk figures and a made-up blocker: both must give way to the real state without a
    // new measurement.
    next.disk = VolumeUsage(1000 * megabyte, megabyte, megabyte, "Macintosh HD");
    next.sleepBlockers = {{.name = "Player"}};
    scan();
    EXPECT_TRUE(MainQueue::runUntil([&] { return !screen->shows("Player is keeping your Mac from going to sleep."); }));
    EXPECT_NE(session.snapshot()->disk, next.disk);
    EXPECT_THAT(*session.heavyApps, SizeIs(2)) << "both still run";
    mail.end();
    mac::noteAppActive();
    EXPECT_TRUE(MainQueue::runUntil([&] { return !screen->shows("Mail"); }));
    EXPECT_THAT(*session.heavyApps, ElementsAre(Property(&HeavyApp::id, render.id)));
    EXPECT_FALSE(session.isMeasuring());
}

TEST_F(PerformanceSectionTest, ShowsOpenAppsWhereProcessesAreHidden) {
    TestApp mail(folder, "Mail.app", {}), chess(folder, "Chess.app", {});
    // Without a process list the open apps come from `unmeasuredApps`. The test presses “Scan”
    // itself, because scan() would measure before the screen opens.
    next.hasProcessList = false;
    next.unmeasuredApps = {{mail.pid, mail.bundle}, {chess.pid, chess.bundle}};
    show();
    ASSERT_TRUE(screen->press("Scan"));
    ASSERT_TRUE(waitFor("Open Apps"));
    EXPECT_TRUE(screen->shows("Show"));
    mail.end();
    mac::noteAppActive();
    EXPECT_TRUE(MainQueue::runUntil([&] { return !screen->shows("Mail"); }));
    EXPECT_TRUE(screen->shows("Chess"));
    ASSERT_TRUE(screen->press("Login Items"));
    screen->settle();
    EXPECT_FALSE(screen->shows("Open Apps"));
}

TEST_F(PerformanceSectionTest, ListsWhatStartsByItself) {
    TestApp mail(folder, "Mail.app", {}), chess(folder, "Chess.app", {});
    // Chess is ended but stays on disk, so it can be a login item that has no load.
    chess.end();
    // Mail is added last and yet must come first, so the order cannot simply be that of the list.
    for (const TestApp* app : {&chess, &mail})
        ASSERT_TRUE(SharedFileListReader().add(app->bundle));
    findHeavy(mail);
    scan();
    const auto& entries = *session.startupEntries;
    ASSERT_EQ(entries.size(), 2u);
    EXPECT_EQ(entries[0].item.name, "Mail"); // the larger memory first
    EXPECT_EQ(entries[0].load->memoryBytes, 20 * megabyte);
    EXPECT_FALSE(entries[1].load);
    EXPECT_TRUE(waitFor("Opens when you log in"));
    EXPECT_TRUE(screen->shows("Not running now"));
}

TEST_F(PerformanceSectionTest, ASwitchKeepsTheKeyboard) {
    TestApp mail(folder, "Mail.app", {});
    ASSERT_TRUE(SharedFileListReader().add(mail.bundle));
    scan();
    for (int i = 0; i < 4; ++i) // past the two tabs and "Scan"
        screen->key(Key::tab);
    // Tab is not pressed again between the two rounds: the second space reaches the switch only if
    // it kept the focus while the first change was carried out.
    for (const auto state : {LoginItemState::off, LoginItemState::on}) {
        screen->key(Key::space);
        EXPECT_TRUE(MainQueue::runUntil([&] {
            const LoginItem& item = session.startupEntries->front().item;
            return item.state == state && !session.loginItems.pendingState(item.id);
        }));
        screen->settle();
    }
}

} // namespace
} // namespace norvale
