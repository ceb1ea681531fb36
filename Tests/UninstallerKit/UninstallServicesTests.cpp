/*
 * Checks how background services are found, stopped and started again around a removal. The
 * fixture lays out an app with agents, a daemon and a login item inside it, and job files in the
 * home folder. LaunchdServiceFinder turns a plan or a list of requests into services, and
 * UninstallServiceStopper acts on them through a fake launchd and a fake helper. The outcomes of a
 * stop are the input for restartStopped, so a stop must come first. The last test runs the same
 * stopper as part of LeftoverRemover.
 */
#include "FakeHelper.h"
#include "FakeLaunchd.h"

#include <UninstallerKit/LaunchdServiceFinder.h>
#include <UninstallerKit/LeftoverRemover.h>
#include <UninstallerKit/UninstallServiceStopper.h>

#include "Support/TestHome.h"

#include <gmock/gmock.h>

namespace norvale {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

class UninstallServicesTest : public testing::Test {
protected:
    // Each file is here for one case: broken.plist can't be read as a job, same.plist repeats the
    // label of the app's a.plist, and org.a.plist holds a job but lies in Preferences, where jobs
    // aren't looked for. The login item has no job file; its label is its bundle identifier.
    UninstallServicesTest() {
        const std::string inApp = "A.app/Contents/Library/";
        home.write(inApp + "LaunchAgents/b.plist", jobFile("org.a.b"));
        home.write(inApp + "LaunchAgents/a.plist", jobFile("org.a.a"));
        home.write(inApp + "LaunchAgents/broken.plist", "no list");
        home.write(inApp + "LaunchDaemons/d.plist", jobFile("org.a.daemon"));
        home.write(inApp + "LoginItems/Helper.app/Contents/Info.plist",
                   "<plist><dict><key>CFBundleIdentifier</key><string>org.a.login</string></dict></plist>");
        home.write("Library/LaunchAgents/agent.plist", jobFile("org.a.agent"));
        home.write("Library/LaunchAgents/same.plist", jobFile("org.a.a"));
        home.write("Library/Preferences/org.a.plist", jobFile("org.a.settings"));
    }

    DeletionRequest request(const std::string& file) const { return {.url = home / file}; }
    static std::vector<std::string> labels(const std::vector<LaunchdService>& services) {
        std::vector<std::string> labels;
        for (const LaunchdService& service : services)
            labels.push_back(service.label);
        return labels;
    }

    TestHome home;
    // The order of the requests counts: the tests below rely on same.plist coming before
    // agent.plist.
    UninstallPlan plan{.jobs = {{.app = {.url = home / "A.app", .bundleIdentifier = "org.a", .name = "A"},
                                 .itemRequests = {request("Library/LaunchAgents/same.plist"),
                                                  request("Library/LaunchAgents/agent.plist"),
                                                  request("Library/Preferences/org.a.plist")}}}};
    std::shared_ptr<FakeLaunchd> launchd = std::make_shared<FakeLaunchd>();
    std::shared_ptr<FakeHelper> helper = std::make_shared<FakeHelper>();
    UninstallServiceStopper stopper{.control = launchd, .helper = helper, .uid = 501};
};

TEST_F(UninstallServicesTest, AreFoundInAppsAndAmongTheirFiles) {
    auto services = LaunchdServiceFinder::services(plan, home.path());
    // Five out of eight files: broken.plist and the one in Preferences give nothing, and org.a.a
    // appears once although two files carry it.
    EXPECT_THAT(labels(services), ElementsAre("org.a.a", "org.a.b", "org.a.daemon", "org.a.login", "org.a.agent"));
    EXPECT_EQ(services[0].ownership, LaunchdOwnership::parentBundle("org.a")) << "the one in the app comes first";
    EXPECT_EQ(services[2].scope, LaunchdService::Scope::system);
    EXPECT_EQ(services[4].ownership, LaunchdOwnership::plistFile(home / "Library/LaunchAgents/agent.plist"));
    // The identifier matches regardless of case. The services inside the app are then left out,
    // but those whose files are to be removed remain, so org.a.a is now the one from same.plist.
    plan.keptIdentifiers = {"ORG.A"};
    EXPECT_THAT(labels(LaunchdServiceFinder::services(plan, home.path())), ElementsAre("org.a.a", "org.a.agent"))
        << "another copy of the app stays";
}

TEST_F(UninstallServicesTest, StopAndStartAgainWhenTheirFilesStay) {
    for (const char* name : {"agent", "same"})
        launchd->bootstrap(home / ("Library/LaunchAgents/" + std::string(name) + ".plist"), LaunchdDomain::user(501));
    // Gives org.a.a first and org.a.agent second; the daemon added next is third and belongs to
    // the system.
    auto services = LaunchdServiceFinder::folderServices(plan.jobs[0].itemRequests, home.path(), home / "A.app");
    services.push_back({"org.a.daemon", LaunchdService::Scope::system, home / "A.app/Contents/Info.plist",
                        LaunchdOwnership::plistFile("")});
    auto outcomes = mac::runToEnd(stopper.stop(services));
    ASSERT_EQ(outcomes.size(), 3u);
    for (const auto& outcome : outcomes)
        EXPECT_EQ(outcome.result, LaunchdActionResult::done()) << outcome.service.label;
    EXPECT_THAT(launchd->loaded, IsEmpty());

    // Removing one file and keeping the other separates the two cases: org.a.a gets no restart at
    // all, while org.a.agent is started again.
    std::filesystem::remove(home / "Library/LaunchAgents/same.plist");
    outcomes = mac::runToEnd(stopper.restartStopped(outcomes));
    EXPECT_EQ(outcomes[0].restart, std::nullopt);
    EXPECT_EQ(outcomes[1].restart, LaunchdActionResult::done());
    EXPECT_TRUE(launchd->loaded.contains("org.a.agent"));

    // Stopped once more, this time with agent.plist still in place, so only the missing app can be
    // what prevents the restart.
    mac::runToEnd(stopper.stop(services));
    std::filesystem::remove_all(home / "A.app");
    outcomes = mac::runToEnd(stopper.restartStopped(outcomes));
    EXPECT_FALSE(launchd->loaded.contains("org.a.agent")) << "its app is gone";
}

TEST_F(UninstallServicesTest, StartWithTheNextHelperWhenOneDies) {
    struct DyingHelper : FakeHelper {
        mac::Task<std::vector<LaunchdActionResult>> startServices(std::vector<std::string> files) override {
            auto results = co_await FakeHelper::startServices(files);
            // The base class has already noted the calls, so the count is 2 just after the first
            // request for both services. The second answer is replaced then; the retry brings the
            // count to 3 and goes through. results[1] exists because that first request has two
            // files.
            if (calls.size() == 2) results[1] = LaunchdActionResult::failed("no answer");
            co_return results;
        }
    };
    const auto dying = std::make_shared<DyingHelper>();
    stopper.helper = dying;
    const LaunchdService first{.scope = LaunchdService::Scope::system, .source = "1"},
        second{.scope = LaunchdService::Scope::system, .source = "2"};
    EXPECT_THAT(mac::runToEnd(stopper.start({first, second})), testing::Each(LaunchdActionResult::done()));
    // Only the service without an answer is asked for again; the first isn't started twice.
    EXPECT_THAT(dying->calls, ElementsAre("start 1", "start 2", "start 2"));
}

TEST_F(UninstallServicesTest, AreRefusedWhereTheyCantBeStopped) {
    auto services = LaunchdServiceFinder::services(plan, home.path());
    // With both ways closed, each service still gets an outcome that says why it was refused.
    stopper.controlsUserServices = false;
    stopper.helper = nullptr;
    auto outcomes = mac::runToEnd(stopper.stop(services));
    ASSERT_EQ(outcomes.size(), 5u);
    EXPECT_EQ(outcomes[0].result, LaunchdActionResult::refused("not possible in the App Store edition"));
    // The daemon is third in the list given but last in the outcomes, so an outcome has to be
    // matched by its service and not by its index.
    EXPECT_EQ(outcomes[4].service.label, "org.a.daemon") << "the system's come last";
    EXPECT_EQ(outcomes[4].result, LaunchdActionResult::refused("needs Norvale's helper"));
    // A service that belongs to an app bundle is refused for that reason even though user services
    // are switched off as well.
    EXPECT_EQ(mac::runToEnd(stopper.start(services)).front(), LaunchdActionResult::refused("set up by its app"));
}

TEST_F(UninstallServicesTest, OfLeftoversStopWithThem) {
    home.makeFolder(".Trash");
    RelatedItem agent{.url = home / "Library/LaunchAgents/agent.plist", .rootURL = home / "Library/LaunchAgents"};
    RelatedItem settings{.url = home / "Library/Preferences/org.a.plist", .rootURL = home / "Library/Preferences"};
    RelatedItem system{.url = "/Library/Caches/org.a", .isSystem = true, .rootURL = "/Library/Caches"};
    // Stays through the whole test, because B.app uses it and isn't part of the group.
    RelatedItem shared{.url = home / "Library/Caches/x", .sharedWith = {"B"}, .sharedWithAppPaths = {"B.app"}};
    LeftoverGroup group{.id = "org.a", .items = {agent, system, settings, shared}};
    launchd->bootstrap(agent.url, LaunchdDomain::user(501));
    LeftoverRemover remover{
        .homeDeleter = {DeletionScope::Home{home.path()}, {}, home / "log"}, .helper = helper, .services = stopper};
    UninstallContext context{.home = home.path(), .helper = HelperOption::ready};

    // A dry run reports the 5 bytes it was told of, but leaves no history record, stops no service
    // and moves no file.
    auto dry = mac::runToEnd(remover.run({group}, context, {{agent.url, 5}}, true, {}));
    EXPECT_EQ(dry.freedBytes(), 5);
    EXPECT_EQ(dry.historyRecord({}), std::nullopt);
    EXPECT_TRUE(launchd->loaded.contains("org.a.agent"));
    EXPECT_TRUE(home.has("Library/LaunchAgents/agent.plist"));

    auto report = mac::runToEnd(remover.run({group}, context, {}, false, {}));
    // The agent, the settings and the system item, which goes through the helper. Only the agent
    // is a service, hence one in the record.
    EXPECT_EQ(report.handledCount(), 3u);
    EXPECT_FALSE(launchd->loaded.contains("org.a.agent"));
    auto record = report.historyRecord({}).value();
    EXPECT_EQ(record.services->size(), 1u);
    EXPECT_EQ(record.isLeftovers, true);
    EXPECT_THAT(record.apps, ElementsAre(UninstalledApp{"org.a", "", "org.a"}));

    // In a sandbox the system item changes sides: it is listed for the Finder and no longer
    // requested.
    context = {.home = home.path(), .isSandboxed = true};
    EXPECT_THAT(LeftoverRemover::finderURLs({group}, context), ElementsAre(system.url));
    EXPECT_THAT(LeftoverRemover::requests({group}, context, {}).system, IsEmpty());
    // Unset and not false when nothing was left for the Finder; a single URL in the report makes
    // it true.
    EXPECT_EQ(record.hadFinderItems, std::nullopt);
    report.finderURLs = {system.url};
    EXPECT_EQ(report.historyRecord({})->hadFinderItems, true);
}

} // namespace
} // namespace norvale
