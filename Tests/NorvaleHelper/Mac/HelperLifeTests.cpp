/*
 * Follows the helper through its life: it answers, is refused, falls silent, is killed or told to
 * stop, and gives way to a newer one. Tests that interrupt a job let longClean make a slow one and
 * wait in a second thread until isCleaning sees its start in the log, because ask returns only
 * when the job is over. What the app reports is then compared with the log, the disk or the number
 * of the process.
 */
#include "HelperFixture.h"

#include <Services/Bundle.h>

#include <csignal>
#include <thread>

namespace norvale {
namespace {

using namespace std::chrono_literals;
using Clock = std::chrono::steady_clock;

// A missing field becomes an empty text, so a check on it fails and shows what came.
std::string lastResult(const mac::Json& answer) { return answer.value("lastResult", ""); }

/// A folder that takes a while to remove.
SystemCleanRequest longClean() {
    fs::create_directories("/Library/Caches/org.example.large");
    // This makes 200'000 empty files named 1 to 200000. The && keeps touch from running in another
    // folder if cd fails.
    run("/bin/sh", {"-c", "cd /Library/Caches/org.example.large && seq 200000 | xargs touch"});
    return {.requests = {
                {.url = "/Library/Caches/org.example.large", .root = "/Library/Caches", .mode = DeletionMode::remove}}};
}

// The line must be the last one in the log, so this is true only between the start of the job and
// whatever is logged next.
bool isCleaning() { return helperLog().ends_with("[delete] Delete start: items=1 dryRun=false\n"); }

TEST_F(Helper, AnswersAPingAsRoot) {
    auto result = lastResult(ask({"ping"}));
    EXPECT_TRUE(result.starts_with("Helper replied: uid=0 pid=")) << result;
    auto version = mac::Bundle(application).infoText("CFBundleVersion").value();
    // Both places in the reply carry the same version: for 7 the text is " version=7 (7) built=".
    EXPECT_TRUE(result.contains(" version=" + version + " (" + version + ") built=")) << result;
}

TEST_F(Helper, RefusesAtOnceWhileTheUserDoesNotAllowIt) {
    run("/usr/libexec/mac/login-items", {"refuse", helperLabel});
    auto start = Clock::now();
    auto answer = ask({"ping"});
    EXPECT_LT(Clock::now() - start, 5s);
    EXPECT_EQ(answer["status"], "waitingForApproval");
    EXPECT_TRUE(lastResult(answer).starts_with("Ping failed: NSCocoaErrorDomain 4099: ")) << lastResult(answer);
}

TEST_F(Helper, IsCalledNotStartedWhenItStaysSilent) {
    ask({"ping"});
    // A stopped process still exists but answers nothing, which differs from one that ended. The
    // ping before makes sure that there is one to stop.
    signalHelper(SIGSTOP);
    auto answer = ask({"status", "10500"});
    // The helper goes on before the checks, so that the next test doesn't meet a stopped one.
    signalHelper(SIGCONT);
    EXPECT_EQ(answer["status"], "enabled");
    EXPECT_EQ(answer["isNotStarted"], true);
    EXPECT_EQ(answer["isReady"], false);
}

TEST_F(Helper, ThatDiesDuringAJobFailsItInAClearSentence) {
    auto request = longClean();
    std::thread end([] {
        EXPECT_TRUE(isSoon(isCleaning));
        // SIGKILL can't be handled, so the helper has no chance to report and the app must make up
        // the outcome itself.
        signalHelper(SIGKILL);
    });
    auto report = ask<DeletionReport>("clean", request);
    end.join();
    ASSERT_EQ(report.failedCount(), 1u);
    EXPECT_EQ(report.outcomes[0].result.message,
              "NSCocoaErrorDomain 4097: Couldn’t communicate with a helper application.");
}

TEST_F(Helper, ReportsWhatItDidBeforeItObeysATermination) {
    auto request = longClean();
    std::thread end([] {
        EXPECT_TRUE(isSoon(isCleaning));
        // SIGTERM can be handled, so here the report comes from the helper and says that the work
        // was cut short.
        signalHelper(SIGTERM);
    });
    auto report = ask<DeletionReport>("clean", request);
    end.join();
    EXPECT_TRUE(report.wasCancelled);
    // The last line of the log may come after the reply, so it is waited for.
    EXPECT_TRUE(isSoon([] { return helperLog().contains("Helper stop: SIGTERM"); }));
}

TEST_F(Helper, StopsACleanThatIsCancelled) {
    auto request = longClean();
    auto report = ask<DeletionReport>("clean", request, "running");
    EXPECT_TRUE(report.wasCancelled);
    EXPECT_TRUE(helperLog().contains("System clean: stopping (cancel requested)"));
    EXPECT_FALSE(fs::is_empty("/Library/Caches/org.example.large"));
    // The second request names a folder that is gone by now. The outcome must still be the cancel.
    fs::remove_all("/Library/Caches/org.example.large");

    report = ask<DeletionReport>("clean", request, "at-once");
    EXPECT_EQ(report.outcomes.at(0).result, SkipReason::cancelled) << "a cancel that comes first counts too";
}

TEST_F(Helper, IsReplacedOnceItIsOutdated) {
    ask({"ping"});
    pid_t before = helperProcess();
    EXPECT_EQ(ask({"send", std::string(HelperXPC::exitForUpdate)})["data"], HelperXPC::yes)
        << "nobody may break off the work of others while there is no other helper";

    // An update puts a new bundle in the place of the old one; the old helper goes on running.
    fs::rename(application, "/Applications/Older.app");
    // A copy takes the place of the app and the original stays whole under its other name, so that
    // it can be put back at the end.
    run("/bin/cp", {"-R", "/Applications/Older.app", application});
    fs::rename(application + "/Contents/MacOS/NextHelper", application + "/Contents/MacOS/NorvaleHelper");
    // A new bundle alone doesn't end the old process. The ping that follows must already be
    // answered by the new one.
    EXPECT_EQ(helperProcess(), before);

    EXPECT_TRUE(lastResult(ask({"ping"})).starts_with("Helper replied: uid=0"));
    EXPECT_NE(helperProcess(), before);
    EXPECT_TRUE(helperLog().contains("Helper stop: exit for update"));

    // Nobody pings this time: the helper has to notice by itself that its program is gone.
    fs::remove(application + "/Contents/MacOS/NorvaleHelper");
    EXPECT_TRUE(isSoon([] { return helperLog().contains("Helper stop: own executable replaced or moved"); }));
    fs::remove_all(application);
    fs::rename("/Applications/Older.app", application);
}

} // namespace
} // namespace norvale
