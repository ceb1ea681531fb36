/*
 * Checks that an uninstall waits until the services of an earlier, cancelled one are running
 * again. The fake launchd holds back every start until the test allows it, and the app refuses to
 * quit, so the first run can be cancelled at a known stage.
 */
#include <UninstallerUI/UninstallFlow.h>

#include <Support/RunFor.h>
#include <Support/TestApp.h>
#include <Support/TestHome.h>
#include <UninstallerKit/FakeLaunchd.h>

#include <gtest/gtest.h>
#include <semaphore>

namespace norvale {
namespace {

/// Starts a job only when it is told to.
struct SlowLaunchd : FakeLaunchd {
    std::binary_semaphore mayStart{0};
    std::optional<std::string> bootstrap(const std::string& plist, LaunchdDomain domain) override {
        // Blocks the calling thread, so the flow must not start services on the thread that runs
        // the test, which gives the permission. After 30 seconds the check fails and the start
        // goes on.
        EXPECT_TRUE(mayStart.try_acquire_for(std::chrono::seconds(30)));
        return FakeLaunchd::bootstrap(plist, domain);
    }
};

/// A cancelled uninstall starts the services again. Another one may be cancelled, and a third begin, before they run.
TEST(UninstallFlow, WaitsForTheServicesOfThoseBefore) {
    TestHome home;
    home.makeFolder("Applications");
    TestApp mail(home, "Applications/Mail.app", {.identifier = "com.example.mail", .refusesToQuit = true});
    const std::string agent = home.write("Library/LaunchAgents/mail.plist", jobFile("mail"));
    const auto launchd = std::make_shared<SlowLaunchd>();
    // Entered directly, because bootstrap would wait for the semaphore.
    launchd->loaded["mail"] = {.path = agent};

    AccessStore access(Edition::direct);
    const UninstallEnvironment environment{access, nullptr, launchd};
    AppScan scan(access);
    UninstallHistory history(environment, scan);
    UninstallFlow uninstall(environment, history);
    int looks = 0;
    // The answer is true each time; only the number of questions matters.
    uninstall.isPlanValid = [&]() -> mac::Task<bool> { co_return ++looks > 0; };
    const auto begin = [&] {
        const std::string app = home / "Applications/Mail.app";
        uninstall.ask({.jobs = {{.app = {.url = app, .name = "Mail"},
                                 .bundleRequest = {.url = app, .root = home / "Applications"},
                                 .itemRequests = {{.url = agent, .root = home / "Library/LaunchAgents"}}}}});
        uninstall.confirm();
    };
    begin();
    // By this stage the service has been stopped, so cancelling has something to start again.
    mac::MainQueue::runUntil([&] { return uninstall.stage() == UninstallStage::quitting; });
    EXPECT_TRUE(launchd->loaded.empty());
    uninstall.cancel();
    begin();
    // Cancelled before the main queue runs, so it has stopped nothing. With the app ended, the
    // third run has no one left to wait for but the service.
    uninstall.cancel();
    mail.end();
    begin();
    runFor(std::chrono::milliseconds(200));
    EXPECT_TRUE(home.has("Applications/Mail.app")) << "a service that starts now would outlive it";
    EXPECT_EQ(looks, 1) << "a disk that has fallen silent would keep the services from starting again";
    // Lets exactly one start through; another would wait in vain and fail the check in bootstrap.
    launchd->mayStart.release();
    mac::MainQueue::runUntil([&] { return !uninstall.isRunning(); });
    EXPECT_TRUE(uninstall.stage() == UninstallStage::finished);
    EXPECT_FALSE(home.has("Applications/Mail.app"));
    EXPECT_TRUE(launchd->loaded.empty());
}

} // namespace
} // namespace norvale
