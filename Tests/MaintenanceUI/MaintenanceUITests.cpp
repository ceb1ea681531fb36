/*
 * Tests the maintenance session and its screen with a helper whose reply the test holds back. A
 * request is noted and then waits, so a test can look at the running state before it calls answer,
 * which also lets the main queue run until the session has taken the result in. Other tests cover
 * the records kept between sessions, the words for failed steps and the way running time is
 * written.
 */
#include <CoreKit/LogRecorder.h>
#include <MaintenanceUI/FailureTexts.h>
#include <MaintenanceUI/MaintenanceRootView.h>
#include <MaintenanceUI/RunningTime.h>
#include <Services/Settings.h>
#include <Support/RunFor.h>
#include <Support/TestHome.h>
#include <Tasks/MainQueue.h>
#include <Views/Screen.h>

#include <gmock/gmock.h>

using namespace norvale;
using namespace testing;

namespace {

/// A helper that answers when the test says so.
struct TestHelper : MaintenanceHelper {
    Observed<bool> isReady = true;
    bool isHelperReady() const override { return isReady; }
    bool isHelperNotStarted() const override { return false; }
    void installHelper() override { isReady = true; }
    Task<MaintenanceReport> runMaintenance(MaintenanceRequest request) override {
        requests.push_back(request.logDescription());
        // The copy has to stand for the same pending reply as the member, because the test gives
        // its answer through the member.
        Reply<MaintenanceReport> reply = answer;
        co_return co_await reply;
    }

    std::vector<std::string> requests;
    Reply<MaintenanceReport> answer;
};

struct Maintenance : Test {
    TestHome home;
    TestHelper helper;
    // Refers to helper, as the screen does to the session. Members are built in this order and
    // destroyed in reverse, so it must not be changed.
    MaintenanceSession session{helper};
    Screen screen{MaintenanceRootView{session}};

    void answer(MaintenanceReport report) {
        helper.answer.give(std::move(report));
        runFor(std::chrono::milliseconds(400)); // the session has yet to read what changed
    }
};

TEST_F(Maintenance, AsksBeforeATaskThatHasAWarning) {
    ASSERT_TRUE(screen.press("Run…"));
    ASSERT_TRUE(screen.shows("Check Startup Disk?"));
    // The warning is only shown so far; nothing may reach the helper before Start is pressed.
    EXPECT_THAT(helper.requests, IsEmpty());
    ASSERT_TRUE(screen.press("Start"));
    screen.settle();
    EXPECT_THAT(helper.requests, ElementsAre("checkStartupDisk"));
    EXPECT_TRUE(screen.shows("Running"));
    EXPECT_FALSE(screen.press("Run")) << "one task at a time";

    // The second step went well, but one failed step is enough for the whole task to count as
    // failed.
    answer({{{"System volume", "Problems were found (code 8). Start your Mac in macOS Recovery and run First Aid in "
                               "Disk Utility."},
             {"Data volume", {}}}});
    EXPECT_TRUE(MainQueue::runUntil([&] { return screen.shows("Check Startup Disk did not finish"); }));
    EXPECT_FALSE(session.record(MaintenanceTask::checkStartupDisk)->succeeded);
}

TEST_F(Maintenance, RemembersHowATaskEnded) {
    LogRecorder log;
    session.run(MaintenanceTask::flushDNS);
    // Comes while the first task is still waiting for its answer, so it is dropped and not queued:
    // the helper only ever sees flushDNS.
    session.run(MaintenanceTask::checkStartupDisk);
    screen.settle();
    EXPECT_THAT(helper.requests, ElementsAre("flushDNS"));
    answer({{{"Flush directory cache", {}}, {"Flush DNS cache", {}}}});
    EXPECT_THAT(log.lines(), Contains("[INFO] [ui] Maintenance result: flushDNS succeeded=true (Flush directory cache: "
                                      "ok; Flush DNS cache: ok)"));
    EXPECT_TRUE(screen.shows("The DNS cache was cleared. Try the website again."));

    // A new session reads the stored record, which says whether the task succeeded. The report
    // with its steps lives only in the session that ran it, hence the nullptr.
    MaintenanceSession next(helper);
    ASSERT_TRUE(next.record(MaintenanceTask::flushDNS));
    EXPECT_TRUE(next.record(MaintenanceTask::flushDNS)->succeeded);
    EXPECT_EQ(next.report(MaintenanceTask::flushDNS), nullptr);
}

TEST_F(Maintenance, WithoutTheHelperOnlyIconsAreRefreshed) {
    helper.isReady = false;
    // This task needs the helper, so without it nothing starts and no request is made.
    session.run(MaintenanceTask::flushDNS);
    EXPECT_FALSE(session.running());
    EXPECT_THAT(session.visibleTasks(), Not(Contains(MaintenanceTask::deleteSnapshots)));
    session.run(MaintenanceTask::refreshIcons);
    EXPECT_TRUE(session.running());
    MainQueue::runUntil([&] { return !session.running(); });
    // The icons were refreshed without asking the helper at all.
    EXPECT_THAT(helper.requests, IsEmpty());
    // The press calls installHelper, which makes the helper ready, so the button has to go.
    EXPECT_TRUE(screen.press("Install Helper…"));
    EXPECT_FALSE(screen.shows("Install Helper…"));
}

TEST(MaintenanceRecords, AreStoredAsSecondsSince2001) {
    TestHome home;
    auto settings = Settings::standard();
    // 86400.5 seconds are one day and a half second, which is written as 2001-01-02 without the
    // fraction. The name newTask is unknown here and must survive being read and written again.
    settings.setData("maintenanceRecords",
                     R"({"flushDNS":{"date":86400.5,"succeeded":true},"newTask":{"date":0,"succeeded":false}})");
    auto records = MaintenanceRecords::read();
    EXPECT_EQ(encodeDate(records.find(MaintenanceTask::flushDNS)->date), "2001-01-02T00:00:00Z");
    // Ten seconds after the start of 2001, so 10.0 is stored.
    records.set(MaintenanceTask::flushDNS, {decodeDate("2001-01-01T00:00:10Z").value(), false});
    records.write();
    EXPECT_EQ(settings.data("maintenanceRecords"),
              R"({"flushDNS":{"date":10.0,"succeeded":false},"newTask":{"date":0.0,"succeeded":false}})");
    // An entry whose date isn't a number is passed over as if it weren't there.
    settings.setData("maintenanceRecords", R"({"flushDNS":{"date":"today"}})");
    EXPECT_EQ(MaintenanceRecords::read().find(MaintenanceTask::flushDNS), nullptr);
}

TEST(FailureTexts, TellOfEachStepThatFailed) {
    EXPECT_EQ(FailureTexts::notice(MaintenanceTask::flushDNS, {{{"Flush DNS cache", {}}}}), std::nullopt);
    // A report without steps counts as failed but has no step to name, so a general sentence
    // stands in.
    EXPECT_EQ(FailureTexts::notice(MaintenanceTask::flushDNS, {})->message,
              "Something went wrong, and no details were reported.");
    // Only the two failed steps are named, with an empty line between them. The text after "(code
    // 8)." gives way to advice on what to do.
    auto notice = FailureTexts::notice(MaintenanceTask::checkStartupDisk,
                                       {{{"System volume", "Problems were found (code 8). See the log."},
                                         {"Other", {}},
                                         {"Data volume", "The check could not start: No such file"}}});
    EXPECT_EQ(notice->title, "Check Startup Disk did not finish");
    EXPECT_EQ(notice->message,
              "System volume: Problems were found (code 8). Start your Mac in macOS Recovery and run First Aid in Disk "
              "Utility.\n\nData volume: The check could not start: No such file");
    // The error domain and its number are cut off, even if the number is negative or no text is
    // left after it.
    EXPECT_EQ(FailureTexts::displayText("NSCocoaErrorDomain 4097: Couldn’t reach it."), "Couldn’t reach it.");
    EXPECT_EQ(FailureTexts::displayText("NSPOSIXErrorDomain -1: "), "");
    const std::string word(100'000, 'x'); // as a tool may write it
    // Whatever follows the code is dropped, however long, so both texts come out the same.
    EXPECT_EQ(FailureTexts::displayText("Problems were found (code 8). " + word),
              FailureTexts::displayText("Problems were found (code 8)."));
    // These stay as they are, among them near misses: x is no number, and "Domain: 1" has no
    // number before the colon.
    for (const std::string text : {"2 of 3 snapshots could not be deleted.", "macOS did not accept the request (7).",
                                   "2 of x snapshots could not be deleted.", "Domain: 1", "", word.c_str()})
        EXPECT_EQ(FailureTexts::displayText(text), text);
}

TEST(RunningTime, CountsLikeAClock) {
    using namespace std::chrono_literals;
    // A negative time, as when the clock is set back, shows as zero.
    EXPECT_EQ(RunningTime::text(-1s), "0:00");
    EXPECT_EQ(RunningTime::text(67s), "1:07");
    // 3723 seconds are 3600 + 2 * 60 + 3. Minutes get a leading zero only once there are hours
    // before them.
    EXPECT_EQ(RunningTime::text(3723s), "1:02:03");
}

} // namespace
