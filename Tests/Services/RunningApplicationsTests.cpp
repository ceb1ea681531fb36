/*
 * Starts small test apps and checks how they are listed, asked to quit and awaited. A
 * RunningApplication is a snapshot that holds the process number and the start time, and
 * isRunning, requestQuit and waitForEnd use both to find the app again. The waits are tasks, which
 * the tests drive with runToEnd: true means that the app has ended, false that the wait was
 * cancelled.
 */
#include <Services/Process.h>
#include <Services/ProcessFigures.h>
#include <Services/QuitRequest.h>

#include <Support/TestApp.h>
#include <gmock/gmock.h>

using namespace testing;

namespace mac {
namespace {

TEST(RunningApplications, ListsTheUsersOpenApps) {
    TempFolder folder;
    TestApp mail(folder, "Mail.app",
                 {.info = "<key>CFBundleName</key><string>Post</string><key>LSUIElement</key><true/>"});
    std::vector<RunningApplication> found;
    // Other apps may be open on the machine, so the list is reduced to the one started here.
    for (const auto& app : runningApplications())
        if (app.pid == mail.pid) found.push_back(app);
    // The name comes from CFBundleName and not from the folder "Mail.app", and LSUIElement makes
    // the app a non-regular one.
    EXPECT_THAT(found, ElementsAre(RunningApplication{.pid = mail.pid,
                                                      .bundleIdentifier = "com.example.test-app",
                                                      .localizedName = "Post",
                                                      .bundlePath = mail.bundle,
                                                      .executablePath = mail.executable,
                                                      .isRegular = false,
                                                      .startTime = ProcessList::startTime(mail.pid).value()}));
    EXPECT_THAT(runningApplication(mail.pid), Optional(found.at(0)));
    EXPECT_EQ(runningApplication(::getpid()), std::nullopt) << "no app";
    std::filesystem::remove(mail.executable);
    EXPECT_EQ(ProcessList::executablePath(mail.pid), mail.executable) << "also when its file is gone";
}

// The variable makes this process pass for a sandboxed one. Nothing in between may leave the test
// early, or the variable would stay set for the tests that follow.
TEST(RunningApplications, AreStillListedInASandboxThatHidesOtherPrograms) {
    TempFolder folder;
    TestApp mail(folder, "Mail.app", {});
    ::setenv("APP_SANDBOX_CONTAINER_ID", "", 1);
    EXPECT_THAT(runningApplications(), Contains(Field(&RunningApplication::pid, mail.pid)));
    EXPECT_THAT(ProcessList::allPIDs(), IsEmpty());
    // Figures of other processes are withheld there, but those of the own process are not.
    EXPECT_FALSE(ProcessList::usage(mail.pid));
    EXPECT_TRUE(ProcessList::usage(::getpid()));
    ::unsetenv("APP_SANDBOX_CONTAINER_ID");
}

TEST(QuitRequest, EndsAnAppAndTellsWhenItHasEnded) {
    TempFolder folder;
    TestApp app(folder, "Mail.app", {});
    auto mail = runningApplication(app.pid).value();
    // The wait begins before the request, so it has to notice an app that ends while it is
    // watched. The last line covers the other case, an app that is already gone.
    auto end = start(waitForEnd(mail));
    EXPECT_TRUE(isRunning(mail));
    EXPECT_TRUE(requestQuit(mail));
    EXPECT_TRUE(runToEnd(end.value()));
    EXPECT_FALSE(isRunning(mail));
    app.end();
    EXPECT_FALSE(requestQuit(mail));
    EXPECT_TRUE(runToEnd(waitForEnd(mail)));
}

TEST(QuitRequest, WaitsForAnAppThatStaysOpenUntilCancelled) {
    TempFolder folder;
    TestApp app(folder, "Mail.app", {.refusesToQuit = true});
    auto mail = runningApplication(app.pid).value();
    // True means that the app was asked, not that it will end.
    EXPECT_TRUE(requestQuit(mail));
    auto end = start(waitForEnd(mail));
    // The app stays open, so the wait ends through this cancel.
    MainQueue::postAfter(std::chrono::milliseconds(50), [&] { end.cancel(); });
    EXPECT_FALSE(runToEnd(end.value()));
    EXPECT_TRUE(isRunning(mail));
}

TEST(QuitRequest, NeverTakesAnotherProgramForTheApp) {
    TempFolder folder;
    TestApp app(folder, "Mail.app", {});
    auto earlier = runningApplication(app.pid).value();
    earlier.startTime -= std::chrono::seconds(5); // it had the number before
    EXPECT_FALSE(isRunning(earlier));
    EXPECT_FALSE(requestQuit(earlier));
    // The process number is still in use, but the app that was meant has ended, so the wait
    // succeeds.
    EXPECT_TRUE(runToEnd(waitForEnd(earlier)));
    EXPECT_TRUE(runningApplication(app.pid)) << "untouched";
}

} // namespace
} // namespace mac
