/*
 * Quits, reopens and looks up small test apps, and checks the outcome together with the lines
 * written to the log. An app is known by process number and bundle path together, so a number
 * alone is never enough to quit something. The coroutines are run to their end on the spot.
 */
#include <PerformanceKit/AppQuitter.h>

#include <CoreKit/LogRecorder.h>
#include <Support/TestApp.h>
#include <fmt/format.h>
#include <gmock/gmock.h>

using namespace testing;

namespace norvale {
namespace {

using AppQuitter::Outcome;

class AppQuitterTest : public Test {
protected:
    OpenApp openApp(const TestApp& app) { return {app.pid, app.bundle}; }
    Outcome quit(const OpenApp& app, bool sendsQuit) { return mac::runToEnd(AppQuitter::quitAndWait(app, sendsQuit)); }

    TempFolder folder;
    LogRecorder log;
};

TEST_F(AppQuitterTest, QuitsAnAppAndSaysWhatHappened) {
    TestApp test(folder, "Mail.app", {.identifier = "com.example.quits"});
    auto mail = openApp(test);
    EXPECT_THAT(AppQuitter::runningApps("com.example.quits"), ElementsAre(mail));
    EXPECT_EQ(quit(mail, true), Outcome::quit);
    test.end();
    EXPECT_EQ(quit(mail, false), Outcome::quit) << "it has ended already";
    EXPECT_EQ(quit(mail, true), Outcome::notSent);

    std::filesystem::remove_all(mail.bundlePath);
    EXPECT_FALSE(mac::runToEnd(AppQuitter::reopen(mail)));
    // Four lines for four calls: the first quit writes two, the one that sends nothing writes
    // none, and the refused quit and the failed opening write one each.
    EXPECT_THAT(log.lines(),
                ElementsAre(fmt::format("[INFO] [performance] Quit requested: Mail pid={} sent=true", mail.pid),
                            "[INFO] [performance] Quit done: Mail",
                            "[ERROR] [performance] Quit skipped: Mail is no longer the same app",
                            StartsWith("[ERROR] [performance] Open failed: Mail ")));
}

TEST_F(AppQuitterTest, LeavesAnotherAppWithTheSameNumberAlone) {
    TestApp test(folder, "Chess.app", {});
    // The number belongs to Chess, not Mail. Nothing is sent to it, and when merely waiting, Mail
    // counts as ended.
    EXPECT_EQ(quit({test.pid, folder / "Mail.app"}, true), Outcome::notSent);
    EXPECT_EQ(quit({test.pid, folder / "Mail.app"}, false), Outcome::quit);
    EXPECT_TRUE(AppQuitter::runningApplication(openApp(test)));
}

TEST_F(AppQuitterTest, StopsWaitingWhenCancelled) {
    // This app stays open, so without the cancelling the wait would not end by the app's doing.
    TestApp test(folder, "Mail.app", {.refusesToQuit = true});
    auto waiting = mac::start(AppQuitter::quitAndWait(openApp(test), true));
    mac::MainQueue::postAfter(std::chrono::milliseconds(50), [&] { waiting.cancel(); });
    EXPECT_EQ(mac::runToEnd(waiting.value()), Outcome::cancelled);
}

TEST(OpenApp, HasTheNameOfItsBundle) {
    // One ending is cut, and just in lower case: X.app.app becomes X.app, while Old.APP stays
    // whole.
    EXPECT_EQ((OpenApp{1, "/Applications/Utilities/Terminal.app"}).displayName(), "Terminal");
    EXPECT_EQ((OpenApp{1, "/Applications/Old.APP"}).displayName(), "Old.APP");
    EXPECT_EQ((OpenApp{1, "/Applications/X.app.app"}).displayName(), "X.app");
}

} // namespace
} // namespace norvale
