/*
 * Checks the rules that say what may be removed and by which way, then the planner that applies
 * them to a whole selection. Two contexts run through the tests: direct, with a helper that is
 * ready, and store, sandboxed and without access to the applications folder. The rule tests ask
 * for the lock on one app or item at a time. The planner tests feed in several selections at once
 * and check how the work is divided among jobs, shared items and things left for the Finder, and
 * that the counts agree with it.
 */
#include <UninstallerKit/UninstallPlanner.h>
#include <UninstallerKit/UninstallRules.h>

#include <gmock/gmock.h>

namespace norvale {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

const UninstallContext direct{
    .home = "/Users/ann", .ownBundle = "/Applications/Norvale.app", .helper = HelperOption::ready};
const UninstallContext store{.home = "/Users/ann",
                             .isSandboxed = true,
                             .hasApplicationsAccess = false,
                             .ownBundle = "/Applications/Norvale.app"};

// Takes the context by value, so the constants above stay as they are and only the copy gets
// another helper state.
UninstallContext with(UninstallContext context, HelperOption helper) {
    context.helper = helper;
    return context;
}

InstalledApp app(const std::string& path, AppOwnership ownership = AppOwnership::user) {
    return {.url = path, .bundleIdentifier = "org.example", .name = "Example", .ownership = ownership};
}

// The root is the parent folder: "/Library/Caches/x" gives "/Library/Caches". Only a path that
// starts with "/Library" is a system item, so "/Users/ann/Library/Caches/x" isn't one. The same
// strings serve as names and as paths of the sharing apps; the lock tests pass letters, the
// planner tests real paths.
RelatedItem item(const std::string& path, std::vector<std::string> sharedWith = {}) {
    auto folder = path.substr(0, path.rfind('/'));
    return {.url = path,
            .category = RelatedCategory::caches,
            .sharedWith = sharedWith,
            .sharedWithAppPaths = sharedWith,
            .isSystem = path.starts_with("/Library"),
            .rootURL = folder};
}

TEST(UninstallRules, LockApps) {
    const auto admin = AppOwnership::needsAdmin;
    // The lock and filesCanGo are separate answers: an app that needs an admin or folder access
    // keeps its bundle but may still lose its files, while thisApp and needsHelper hold back both.
    // The same admin-owned /Applications/A.app is free with a ready helper, needsHelper when that
    // isn't ready and needsAdmin in the store context. In the user's own Applications folder even
    // a ready helper doesn't lift the lock. Being this very app comes before the other reasons.
    struct {
        InstalledApp app;
        UninstallContext context;
        std::optional<AppLock> lock;
        bool filesCanGo;
    } cases[] = {
        {app("/Applications/Norvale.app"), direct, AppLock::thisApp, false},
        {app("/Applications/Norvale.app", admin), store, AppLock::thisApp, false},
        {app("/Applications/A.app", admin), direct, std::nullopt, true},
        {app("/Users/ann/Applications/A.app", admin), direct, AppLock::needsAdmin, true},
        {app("/Applications/A.app", admin), with(direct, HelperOption::notReady), AppLock::needsHelper, false},
        {app("/Applications/A.app", admin), store, AppLock::needsAdmin, true},
        {app("/Applications/A.app"), store, AppLock::needsApplicationsAccess, true},
        {app("/Users/ann/Applications/A.app"), store, std::nullopt, true},
        {app("/Applications/A.app"), with(direct, HelperOption::unavailable), std::nullopt, true},
    };
    for (const auto& [app, context, lock, filesCanGo] : cases) {
        EXPECT_EQ(UninstallRules::appLock(app, context), lock) << app.url;
        EXPECT_EQ(UninstallRules::allowsFileRemoval(app, context), filesCanGo) << app.url;
    }
    // An app that contains the running one is locked as well, since removing it would take the
    // inner one along. "/Applications/Suite" is a prefix of that path as text but not a folder
    // above it, so it stays free.
    auto outer = direct;
    outer.ownBundle = "/Applications/Suite.app/Contents/Norvale.app";
    EXPECT_EQ(UninstallRules::appLock(app("/Applications/Suite.app"), outer), AppLock::thisApp);
    EXPECT_EQ(UninstallRules::appLock(app("/Applications/Suite"), outer), std::nullopt);
}

TEST(UninstallRules, LockItems) {
    const auto shared = item("/Library/Caches/x", {"B", "C"});
    const auto system = item("/Library/Caches/x");
    const auto cache = item("/Users/ann/Library/Caches/x");
    // Same path as the cache, so only the category can make the difference when full disk access
    // is denied.
    auto container = cache;
    container.category = RelatedCategory::groupContainers;
    auto denied = direct;
    denied.fullDiskAccessDenied = true;

    // The lock lists all apps that share the item, B included, although B is selected; C alone
    // keeps it locked. With C selected too, the lock goes away.
    EXPECT_EQ(UninstallRules::itemLock(shared, {"A", "B"}, direct), ItemLock(ItemLock::shared, {"B", "C"}));
    EXPECT_EQ(UninstallRules::itemLock(shared, {"A", "B", "C"}, direct), std::nullopt);
    EXPECT_EQ(UninstallRules::itemLock(system, {}, with(direct, HelperOption::notReady)), ItemLock::needsHelper);
    // A lock doesn't rule out removal here: the item is locked for the program but still counts as
    // removable. Without a helper outside the sandbox it does not.
    EXPECT_EQ(UninstallRules::itemLock(system, {}, store), ItemLock::system);
    EXPECT_TRUE(UninstallRules::isItemRemovable(system, {}, store)) << "by the user, in the Finder";
    EXPECT_FALSE(UninstallRules::isItemRemovable(system, {}, with(direct, HelperOption::unavailable)));
    EXPECT_EQ(UninstallRules::itemLock(container, {}, denied), ItemLock::needsFullDiskAccess);
    EXPECT_EQ(UninstallRules::itemLock(container, {}, direct), std::nullopt);
    EXPECT_EQ(UninstallRules::itemLock(cache, {}, denied), std::nullopt);
    EXPECT_EQ(ItemLock(ItemLock::shared, {"B", "C"}).explanation(),
              "Also used by B, C. Select those apps too to remove it.");
}

TEST(UninstallPlanner, SortsTheWork) {
    // A companion is a second file that goes with the item; it gets a request of its own.
    auto receipt = item("/Library/receipts/a.plist");
    receipt.companions = {"/Library/receipts/a.bom"};
    // The four items cover the four ways: one for the user's own deleter, one for the system with
    // its companion, one shared with an app that is selected too, and one shared with C, which
    // stays.
    UninstallPlanner::Selection first{
        .app = app("/Applications/A.app", AppOwnership::needsAdmin),
        .identifiers = {"org.a", "org.a.helper"},
        .items = {item("/Users/ann/Library/Caches/a"), receipt,
                  item("/Users/ann/Library/Caches/both", {"/Users/ann/Applications/B.app"}),
                  item("/Users/ann/Library/Caches/others", {"/Applications/C.app"})},
        .appBytes = 100,
        .itemBytes = {{"/Users/ann/Library/Caches/a", 7}, {receipt.url, 3}},
    };
    UninstallPlanner::Selection second{.app = app("/Users/ann/Applications/B.app"),
                                       .items = {item("/Users/ann/Library/Caches/both", {"/Applications/A.app"})}};
    // Neither gets a job: the first is this app itself, the second lies in neither of the
    // Applications folders.
    UninstallPlanner::Selection own{.app = app("/Applications/Norvale.app")},
        elsewhere{.app = app("/Users/ann/Downloads/D.app")};

    auto plan = UninstallPlanner::plan({first, second, own, elsewhere}, direct);
    ASSERT_EQ(plan.jobs.size(), 2u);
    const auto& job = plan.jobs[0];
    EXPECT_EQ(job.bundleRequest, (DeletionRequest{.url = "/Applications/A.app",
                                                  .root = "/Applications",
                                                  .ownerBundleIDs = {"org.a", "org.a.helper"},
                                                  .expectedBytes = 100}));
    EXPECT_TRUE(job.bundleViaHelper);
    EXPECT_FALSE(job.keepsBundle);
    ASSERT_EQ(job.itemRequests.size(), 1u) << "what an app that stays uses, too, is no part of it";
    EXPECT_EQ(job.itemRequests[0].expectedBytes, 7);
    ASSERT_EQ(job.systemItemRequests.size(), 2u);
    // The companion follows its receipt, with the same root and owners. It has no expected size,
    // because itemBytes names only the receipt.
    EXPECT_EQ(job.systemItemRequests[1], (DeletionRequest{.url = "/Library/receipts/a.bom",
                                                          .root = "/Library/receipts",
                                                          .ownerBundleIDs = {"org.a", "org.a.helper"}}));
    EXPECT_FALSE(plan.jobs[1].bundleViaHelper);
    // B's only item is shared with A, so it moves from both jobs into one shared entry and is
    // requested once.
    EXPECT_THAT(plan.jobs[1].itemRequests, IsEmpty());
    ASSERT_EQ(plan.shared.size(), 1u);
    EXPECT_THAT(plan.shared[0].appPaths, ElementsAre("/Applications/A.app", "/Users/ann/Applications/B.app"));
    // Two bundles, one cache, the receipt with its companion and one shared item make 6.
    EXPECT_EQ(plan.requestCount(), 6u);
    EXPECT_EQ(plan.leftForFinderCount(), 0u);
}

TEST(UninstallPlanner, LeavesToTheFinderWhatTheStoreEditionMayNotMove) {
    auto receipt = item("/Library/receipts/a.plist");
    receipt.companions = {"/Library/receipts/a.bom"};
    UninstallPlanner::Selection selection{.app = app("/Applications/A.app"),
                                          .items = {item("/Users/ann/Library/Caches/a"), receipt}};
    auto plan = UninstallPlanner::plan({selection}, store);
    ASSERT_EQ(plan.jobs.size(), 1u);
    // Without access to the folder the bundle stays where it is, but the app still has a job for
    // the files that can go.
    EXPECT_TRUE(plan.jobs[0].keepsBundle);
    EXPECT_EQ(plan.jobs[0].itemRequests.size(), 1u);
    // The matcher is strict about order: the companion stands before its receipt, unlike in the
    // selection.
    EXPECT_THAT(plan.finderItems, ElementsAre(FinderItem{"/Library/receipts/a.bom", {"/Applications/A.app"}},
                                              FinderItem{"/Library/receipts/a.plist", {"/Applications/A.app"}}));
    // Only the cache is requested. The bundle and the two receipt files make up the 3 left for the
    // Finder.
    EXPECT_EQ(plan.requestCount(), 1u);
    EXPECT_EQ(plan.leftForFinderCount(), 3u);
}

} // namespace
} // namespace norvale
