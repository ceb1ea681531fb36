/*
 * Runs AppUninstaller on real files in a temporary home, while fakes stand in for the privileged
 * helper and for the login entries. A test builds a plan from job and cache, which also write the
 * files to be removed, then passes it to run and checks the report, the disk and the log. The
 * report yields a history record, which putBack can use to restore the files. The fixture keeps
 * its own pointers to both fakes, so a test can prepare them before a run and read them
 * afterwards.
 */
#include "FakeHelper.h"

#include <UninstallerKit/AppUninstaller.h>
#include <UninstallerKit/UninstallRestorer.h>

#include <Files/Path.h>

#include "Support/TestHome.h"

#include <gmock/gmock.h>

namespace norvale {
namespace {

using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

struct FakeLogin : OpenAtLoginAppEntries {
    std::vector<std::uint32_t> removed;
    /// The app itself doesn't open at login, two of its helpers do.
    std::optional<std::vector<OpenAtLoginAppEntry>> entriesOf(const std::string& app) override {
        return std::vector<OpenAtLoginAppEntry>{{4, app + "/One.app"}, {9, app + "/Two.app"}};
    }
    std::size_t removeEntries(const std::vector<OpenAtLoginAppEntry>& entries) override {
        // Ids are appended across calls, so two apps removed in turn leave 4, 9, 4, 9.
        std::ranges::transform(entries, std::back_inserter(removed), &OpenAtLoginAppEntry::id);
        return entries.size();
    }
    bool addEntry(const std::string&) override { return true; }
};

class AppUninstallerTest : public testing::Test {
protected:
    AppUninstallerTest() { home.makeFolder(".Trash"); }

    // Creates the app bundle and one cache folder on disk and returns the job that removes them.
    // The sizes are claims, not measured: 100 bytes for the bundle and 10 for the cache, which the
    // freedBytes checks add up.
    UninstallJob job(const std::string& name) const {
        auto path = home / ("Applications/" + name + ".app");
        home.write("Applications/" + name + ".app/Contents/Info.plist", name);
        UninstallJob job{.app = {.url = path, .bundleIdentifier = "org." + name, .name = name}};
        job.bundleRequest = {.url = path, .root = home / "Applications", .expectedBytes = 100};
        job.itemRequests = {cache("org." + name)};
        return job;
    }
    DeletionRequest cache(const std::string& name) const {
        home.write("Library/Caches/" + name + "/data", name);
        return {.url = home / ("Library/Caches/" + name), .root = home / "Library/Caches", .expectedBytes = 10};
    }

    // Takes the plan by value, so a test can still read its own plan afterwards or run it a second
    // time.
    UninstallReport run(UninstallPlan plan, bool dryRun = false, AppUninstaller::Progress progress = {},
                        std::vector<RunningAppInfo> running = {}) {
        return mac::runToEnd(uninstaller.run(std::move(plan), dryRun, std::move(running), std::move(progress)));
    }
    RestoreReport putBack(const UninstallRecord& record) const {
        UninstallRestorer restorer{.home = home.path(),
                                   .applicationRoots = ApplicationRoots::standard(home.path()),
                                   .note = [](std::string_view) {}};
        return mac::runToEnd(restorer.putBack(record.entries, record.date));
    }

    // The order of these members matters: the uninstaller is initialized from home, helper and
    // login, which must exist before it.
    TestHome home;
    std::shared_ptr<FakeHelper> helper = std::make_shared<FakeHelper>();
    std::shared_ptr<FakeLogin> login = std::make_shared<FakeLogin>();
    AppUninstaller uninstaller{
        .applicationsDeleter = {DeletionScope::Applications{ApplicationRoots::standard(home.path())}, {}, home / "log"},
        .homeDeleter = {DeletionScope::Home{home.path()}, {}, home / "log"},
        .helper = helper,
        .openAtLogin = login,
    };
};

TEST_F(AppUninstallerTest, RemovesAppsWithTheirFilesAndAllComesBack) {
    UninstallPlan plan{.jobs = {job("a"), job("b")}};
    // Lies outside the home, so it goes to the fake helper, which notes it and touches no real
    // file.
    plan.jobs[0].systemItemRequests = {{.url = "/Library/Caches/org.a", .root = "/Library/Caches"}};
    plan.shared = {{cache("both"), {plan.jobs[0].app.path(), plan.jobs[1].app.path()}}};
    plan.finderItems = {{"/Library/x", {plan.jobs[0].app.path()}}, {"/Library/y", {"/Applications/Other.app"}}};
    std::vector<std::size_t> done;
    auto report = run(plan, false, [&](std::size_t count, std::size_t total) {
        EXPECT_EQ(total, 2u);
        done.push_back(count);
    });

    EXPECT_THAT(done, ElementsAre(1, 2));
    EXPECT_EQ(report.removedAppCount(), 2u);
    EXPECT_EQ(report.problemCount(), 0u);
    // Two bundles of 100, two caches of 10 and the shared cache of 10 make 230. The system item
    // was given no size.
    EXPECT_EQ(report.freedBytes(), 230);
    // "/Library/y" belongs to an app that isn't in the plan, so it isn't handed to the Finder.
    EXPECT_THAT(report.finderURLs, ElementsAre("/Library/x"));
    EXPECT_THAT(login->removed, ElementsAre(4, 9, 4, 9));
    EXPECT_THAT(home.read("log"), HasSubstr("UNINSTALL a (org.a) " + plan.jobs[0].app.path() + "\n"));
    for (const char* gone : {"Applications/a.app", "Applications/b.app", "Library/Caches/org.a", "Library/Caches/both"})
        EXPECT_FALSE(home.has(gone)) << gone;

    auto record = report.historyRecord(mac::now()).value();
    const std::string a = plan.jobs[0].app.path(), b = plan.jobs[1].app.path();
    EXPECT_EQ(record.hadFinderItems, true);
    EXPECT_THAT(*record.openAtLogin, ElementsAre(a + "/One.app", a + "/Two.app", b + "/One.app", b + "/Two.app"));
    // The fake helper only claimed to move the system item, so there is nothing in its trash to
    // put back.
    std::erase_if(record.entries, [](const RestoreEntry& entry) { return entry.original.starts_with("/Library"); });
    auto back = putBack(record);
    EXPECT_EQ(back.restored, record.entries);
    EXPECT_EQ(home.read("Applications/b.app/Contents/Info.plist"), "b");
    EXPECT_EQ(home.read("Library/Caches/org.a/data"), "org.a");
    EXPECT_EQ(home.read("Library/Caches/both/data"), "both");
}

// One app stays because it is running, the other because the helper fails. In both cases the app's
// own files, its login entries and the file shared by the two must stay as well.
TEST_F(AppUninstallerTest, KeepsTheFilesOfAnAppThatStays) {
    UninstallPlan plan{.jobs = {job("open"), job("admin")}};
    plan.jobs[1].bundleViaHelper = true;
    helper->trashResult = DeletionResult::failure(0, "reply could not be decoded");
    plan.shared = {{cache("both"), {plan.jobs[0].app.path(), plan.jobs[1].app.path()}}};
    // Ties the bundle to the running app passed to run below; a match makes the uninstaller skip
    // it.
    plan.jobs[0].bundleRequest.ownerBundleIDs = {"org.open"};
    auto report = run(plan, false, {}, {{"org.open", {"open"}}});
    EXPECT_EQ(report.apps[0].bundle.result, SkipReason::running("open"));
    EXPECT_EQ(report.removedAppCount(), 0u);
    EXPECT_EQ(report.problemCount(), 5u) << "two apps, a file of each, the shared one";
    EXPECT_EQ(report.historyRecord({}), std::nullopt);
    EXPECT_THAT(login->removed, IsEmpty());
    for (const char* kept :
         {"Applications/open.app", "Library/Caches/org.open", "Library/Caches/org.admin", "Library/Caches/both"})
        EXPECT_TRUE(home.has(kept)) << kept;

    // The second run has no running apps and no helper, so the job that needs the helper fails
    // with its own message.
    uninstaller.helper = nullptr;
    EXPECT_EQ(run(plan).apps[1].bundle.result, DeletionResult::failure(0, "helper not available"));
}

TEST_F(AppUninstallerTest, RemovesOnlyTheFilesOfAnAppThatTheUserMoves) {
    UninstallPlan plan{.jobs = {job("a")}};
    // The uninstaller leaves the bundle to the user: its path is reported for the Finder and
    // counts neither as removed nor as a problem.
    plan.jobs[0].keepsBundle = true;
    auto report = run(plan);
    EXPECT_TRUE(home.has("Applications/a.app"));
    EXPECT_FALSE(home.has("Library/Caches/org.a"));
    EXPECT_THAT(report.finderURLs, ElementsAre(plan.jobs[0].app.path()));
    EXPECT_EQ(report.problemCount(), 0u);
    EXPECT_EQ(report.removedAppCount(), 0u);

    auto record = report.historyRecord({}).value();
    ASSERT_EQ(record.entries.size(), 1u);
    EXPECT_THAT(record.entries[0].owners, ElementsAre(plan.jobs[0].app.path()));
    // Stands in for the check whether an app still exists. Answering no for each path makes every
    // recorded app count as moved.
    auto gone = [](const std::string&) { return false; };
    EXPECT_EQ(record.finderApps(gone), record.apps) << "the user has moved it since";
}

TEST_F(AppUninstallerTest, ChangesNothingInADryRun) {
    UninstallPlan plan{.jobs = {job("a")}};
    auto report = run(plan, true);
    EXPECT_TRUE(home.has("Applications/a.app"));
    EXPECT_TRUE(home.has("Library/Caches/org.a"));
    EXPECT_THAT(login->removed, IsEmpty());
    // The report tells what would happen, here two login entries and 100 + 10 bytes, though
    // nothing was removed and no history is kept.
    EXPECT_EQ(report.apps[0].openAtLoginRemoved.size(), 2u);
    EXPECT_EQ(report.freedBytes(), 110);
    EXPECT_EQ(report.historyRecord({}), std::nullopt);
    EXPECT_THAT(home.read("log"), HasSubstr(".app [DRY]\n"));
}

TEST_F(AppUninstallerTest, EndsBetweenTwoAppsWhenCancelled) {
    UninstallPlan plan{.jobs = {job("a"), job("b"), job("c")}};
    plan.shared = {{cache("both"), {plan.jobs[0].app.path()}}};
    std::vector<std::size_t> done;
    // Declared before it is assigned, because the progress callback refers to the task it runs in
    // and cancels it after the first app.
    mac::TaskHandle<UninstallReport> task;
    task = mac::start(uninstaller.run(plan, false, {}, [&](std::size_t count, std::size_t) {
        done.push_back(count);
        task.cancel();
    }));
    auto report = mac::runToEnd(task.value());
    // Progress still goes on to the total, counting the two apps that were not begun.
    EXPECT_THAT(done, ElementsAre(1, 2, 3));
    EXPECT_TRUE(report.wasCancelled);
    EXPECT_EQ(report.removedAppCount(), 1u);
    EXPECT_FALSE(home.has("Library/Caches/org.a")) << "an app that was begun is finished";
    EXPECT_TRUE(home.has("Applications/b.app"));
    // Its one owner was removed, yet it stays: shared files come after the apps, and the
    // cancellation had already taken effect.
    EXPECT_TRUE(home.has("Library/Caches/both"));
    EXPECT_EQ(report.sharedNotAttempted, 1u);
    // Two bundles and their two caches, and the shared cache.
    EXPECT_EQ(report.problemCount(), 5u);
}

} // namespace
} // namespace norvale
