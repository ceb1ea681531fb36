/*
 * Checks that a removal cut off half-way still reaches the history. Each test builds apps or
 * leftovers in a temporary home and removes them with an UninstallRecorder attached. The first two
 * then let recordsAfterKill play the kill and the next start: the recorder's file is copied aside,
 * finishKilled turns the copy into a history record, and that record may name only what really
 * went. The last test has a bundle traced that the helper moved but reported as failed. The
 * services live in a fake launchd shared by all steps of a test.
 */
#include "FakeHelper.h"
#include "FakeLaunchd.h"

#include <UninstallerKit/AppUninstaller.h>
#include <UninstallerKit/LaunchdServiceFinder.h>
#include <UninstallerKit/LeftoverRemover.h>
#include <UninstallerKit/UninstallRecorder.h>

#include "Support/TestHome.h"

#include <gmock/gmock.h>

namespace norvale {
namespace {

using testing::ElementsAre;
using testing::Field;
using testing::IsEmpty;

/// Dies after the first item, which it moved under another name, and answers nothing.
struct DyingHelper : FakeHelper {
    std::string trash;
    mac::Task<DeletionReport> trashItems(std::vector<DeletionRequest> requests, bool dryRun,
                                         std::vector<RunningAppInfo>) override {
        // Only the first request is moved, and at(0) throws if there is none. The report then
        // calls every request failed, so nothing in it tells where the item went.
        std::filesystem::rename(requests.at(0).url, trash + "/another name");
        co_return DeletionReport::same(requests, DeletionResult::failure(0, "no answer"), dryRun);
    }
};

class UninstallRecorderTest : public testing::Test {
protected:
    UninstallRecorderTest() { helper->trash = home.makeFolder(".Trash"); }

    /// An app with an agent that runs.
    UninstallJob job(const std::string& name) {
        const auto app = home.makeFolder("Applications/" + name + ".app");
        const auto agent = home.write("Library/LaunchAgents/" + name + ".plist", jobFile(name));
        // Loaded here so that the tests have a running service to stop. The sizes below add up to
        // 110 bytes an app, 100 for the bundle and 10 for the agent.
        launchd->bootstrap(agent, LaunchdDomain::user(501));
        return {.app = {.url = app, .name = name},
                .bundleRequest = {.url = app, .root = home / "Applications", .expectedBytes = 100},
                .itemRequests = {{.url = agent, .root = home / "Library/LaunchAgents", .expectedBytes = 10}}};
    }
    AppUninstaller uninstaller(std::shared_ptr<UninstallRecorder> recorder) const {
        return {.applicationsDeleter = {DeletionScope::Applications{ApplicationRoots::standard(home.path())}, {}, {}},
                .homeDeleter = {DeletionScope::Home{home.path()}, {}, {}},
                .helper = helper,
                .recorder = std::move(recorder)};
    }
    /// What the next start has in the history if the program is killed now.
    std::vector<UninstallRecord> recordsAfterKill(std::shared_ptr<UninstallRecorder> recorder) const {
        // Takes whatever entry the folder yields first, so the recorder's file has to be the only
        // one in Support by now. The copy is made while the recorder still lives and so holds what
        // was on disk at that moment.
        std::filesystem::copy_file(*std::filesystem::directory_iterator(home / "Support"),
                                   history.fileURL() + ".removal-killed");
        // Lets go of the recorder before the next start is played. This ends its life only if the
        // caller moved its own pointer in and kept no other.
        recorder = nullptr;
        mac::runToEnd(UninstallRecorder::finishKilled(RemovalFile::left(history.fileURL()), history, stopper));
        // A file that stayed would be found again at the following start.
        EXPECT_THAT(RemovalFile::left(history.fileURL()), IsEmpty());
        return history.load();
    }

    // Members are set up in this order: history takes its path from home, and stopper shares
    // launchd, so both must come after what they use.
    TestHome home;
    const UninstallHistoryStore history{home / "Support/history.json"};
    std::shared_ptr<FakeLaunchd> launchd = std::make_shared<FakeLaunchd>();
    std::shared_ptr<DyingHelper> helper = std::make_shared<DyingHelper>();
    const UninstallServiceStopper stopper{.control = launchd, .uid = 501};
};

TEST_F(UninstallRecorderTest, LeavesToTheNextStartWhatAKillCutOff) {
    UninstallPlan plan{.jobs = {job("Gone"), job("Kept")}, .finderItems = {{"/Library/x", {}}}};
    const std::string gone = plan.jobs[0].app.path(), kept = plan.jobs[1].app.path();
    auto planned = plan.historyRecord();
    // Both apps get a tile, a service and a login item in the record, so that the checks below can
    // tell whether those of the app that stayed are dropped.
    planned.dockTiles = {{1, 0, gone, "Gone"}, {2, 1, kept, "Kept"}};
    auto recorder = std::make_shared<UninstallRecorder>(history, planned);
    // Stopping comes before the run and covers both jobs, so Kept's agent is down too when the
    // removal breaks off.
    mac::runToEnd(recorder->stop(LaunchdServiceFinder::services(plan, home.path()), stopper));
    recorder->noteOpenAtLogin({gone + "/Helper.app"});
    recorder->noteOpenAtLogin({kept});
    ASSERT_THAT(launchd->loaded, IsEmpty());
    // The recorder already has both jobs, so only the run is short of one.
    plan.jobs.pop_back(); // it doesn't come so far
    mac::runToEnd(uninstaller(recorder).run(plan, false, {}));

    const auto records = recordsAfterKill(std::move(recorder));
    ASSERT_EQ(records.size(), 1u);
    EXPECT_EQ(records[0].id, planned.id);
    // 100 for the bundle and 10 for the agent of Gone; the 110 expected for Kept must not count.
    EXPECT_EQ(records[0].bytes, 110);
    EXPECT_THAT(records[0].apps, ElementsAre(Field(&UninstalledApp::path, gone)));
    // The order matters: the agent goes before the bundle, which is the entry marked as such.
    EXPECT_THAT(records[0].entries, ElementsAre(Field(&RestoreEntry::trashed, home / ".Trash/Gone.plist"),
                                                Field(&RestoreEntry::trashed, home / ".Trash/Gone.app")));
    EXPECT_TRUE(records[0].entries[1].isBundle);
    EXPECT_THAT(*records[0].dockTiles, ElementsAre(Field(&DockTile::appPath, gone)));
    EXPECT_THAT(records[0].openAtLogin, testing::Optional(ElementsAre(gone + "/Helper.app")));
    EXPECT_THAT(*records[0].services, ElementsAre(Field(&LaunchdService::label, "Gone")));
    EXPECT_EQ(records[0].hadFinderItems, true);
    EXPECT_THAT(launchd->loaded, ElementsAre(testing::Key("Kept"))) << "its app is still there";
}

TEST_F(UninstallRecorderTest, KnowsLeftoversAfterAKillToo) {
    const auto folder = home / "Library/LaunchAgents", agent = home.write("Library/LaunchAgents/a.plist", jobFile("a")),
               other = home.write("Library/LaunchAgents/b.plist", jobFile("b"));
    const std::vector<LeftoverGroup> groups{
        {.id = "org.gone",
         .items = {{.url = agent, .rootURL = folder},
                   {.url = other, .rootURL = folder},
                   {.url = "/Library/x", .isSystem = true, .rootURL = "/Library"}}}};
    for (const auto& file : {agent, other})
        launchd->bootstrap(file, LaunchdDomain::user(501));
    // No helper is given and the context is sandboxed, so the system item is left to the Finder
    // and hadFinderItems is true below.
    const UninstallContext context{.home = home.path(), .isSandboxed = true};
    auto recorder = std::make_shared<UninstallRecorder>(history, LeftoverRemover::historyRecord(groups, context));
    SafeDeleter deleter{DeletionScope::Home{home.path()}, {}, {}};
    // Turns true as soon as the first file has left its place, so a.plist is moved and b.plist
    // stays.
    deleter.isCancelled = [&] { return !std::filesystem::exists(agent); }; // it doesn't come to the other one
    mac::runToEnd(LeftoverRemover{.homeDeleter = deleter, .services = stopper, .recorder = recorder}.run(
        groups, context, {{agent, 10}}, false, {}));
    // Forgets whatever the run itself left loaded or started again, so that b can be there at the
    // end only because finishKilled started it.
    launchd->loaded.clear();

    const auto records = recordsAfterKill(std::move(recorder));
    ASSERT_EQ(records.size(), 1u);
    EXPECT_EQ(records[0].isLeftovers, true);
    EXPECT_EQ(records[0].bytes, 10);
    EXPECT_THAT(records[0].apps, ElementsAre(UninstalledApp{"org.gone", "", "org.gone"}));
    EXPECT_THAT(records[0].entries, ElementsAre(Field(&RestoreEntry::trashed, home / ".Trash/a.plist")));
    EXPECT_THAT(*records[0].services, ElementsAre(Field(&LaunchdService::label, "a")));
    EXPECT_EQ(records[0].hadFinderItems, true);
    EXPECT_THAT(launchd->loaded, ElementsAre(testing::Key("b"))) << "its file is still there";
}

TEST_F(UninstallRecorderTest, FindsWhatTheHelperMovedBeforeItDied) {
    UninstallPlan plan{.jobs = {job("App")}};
    // Sends the bundle through the helper that dies; the agent still goes through the home
    // deleter.
    plan.jobs[0].bundleViaHelper = true;
    const auto recorder = std::make_shared<UninstallRecorder>(history, plan.historyRecord());
    auto report = mac::runToEnd(uninstaller(recorder).run(plan, false, {}));
    // The helper answered with a failure, yet the bundle counts as removed and its new place is
    // known, even under a name no request mentioned.
    EXPECT_EQ(report.problemCount(), 0u);
    EXPECT_EQ(report.apps[0].bundle.trashedTo, home / ".Trash/another name");

    plan = {.jobs = {job("Other")}};
    plan.jobs[0].bundleViaHelper = true;
    // The helper moves the bundle here just as before, but outside the Trash its failure stands.
    helper->trash = home.makeFolder("Documents"); // what isn't in the Trash has failed
    report = mac::runToEnd(uninstaller(recorder).run(plan, false, {}));
    EXPECT_EQ(report.apps[0].bundle.result, DeletionResult::failure(0, "no answer"));
}

} // namespace
} // namespace norvale
