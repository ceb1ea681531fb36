#include "HelperFixture.h"

#include <MaintenanceKit/MaintenanceReport.h>

#include <unistd.h>

namespace norvale {
namespace {

TEST_F(Helper, CleansSystemCachesAndWritesItDown) {
    write("/Library/Caches/org.example.tool/data/file");
    write("/private/var/db/diagnostics/store");
    SystemCleanRequest request{
        .requests = {
            {.url = "/private/var/db/diagnostics", .root = "/private/var/db/diagnostics", .mode = DeletionMode::remove},
            {.url = "/Library/Caches/org.example.tool", .root = "/Library/Caches", .mode = DeletionMode::remove},
            {.url = "/Library/Caches/other", .root = "/Library/Caches", .mode = DeletionMode::trash},
            {.url = "/etc", .root = "/", .mode = DeletionMode::remove}}};
    auto report = ask<DeletionReport>("clean", request);
    ASSERT_EQ(report.outcomes.size(), 4u);
    EXPECT_EQ(report.outcomes[0].result, DeletionResult::deleted);
    EXPECT_EQ(report.outcomes[1].result, DeletionResult::failure(0, "system items can only be removed permanently"));
    EXPECT_EQ(report.outcomes[2].result, DeletionResult::deleted);
    EXPECT_EQ(report.outcomes[3].result, SkipReason::protectedPath);
    EXPECT_FALSE(fs::exists("/private/var/db/diagnostics/store"));
    EXPECT_FALSE(fs::exists("/Library/Caches/org.example.tool/data/file"));
    EXPECT_TRUE(helperLog("deletions.log").contains("/Library/Caches/org.example.tool"));
    EXPECT_TRUE(helperLog().contains("System clean done: handled=2"));
}

TEST_F(Helper, EmptiesOnlyTheTrashOfWhoAsks) {
    write(trashFolder + "/old/file", "x", 0);
    write("/private/var/root/.Trash/old", "root's");
    HelperTrashEmptyRequest request{
        .requests = {{.url = "/private/var/root/.Trash/old", .root = "/private/var/root/.Trash"},
                     {.url = trashFolder + "/..", .root = trashFolder}}};
    auto report = ask<DeletionReport>("empty", request);
    ASSERT_EQ(report.outcomes.size(), 2u);
    EXPECT_EQ(report.outcomes[0].result, SkipReason::protectedPath);
    EXPECT_EQ(report.outcomes[1].result, DeletionResult::deleted);
    EXPECT_FALSE(fs::exists(trashFolder + "/old"));
    EXPECT_TRUE(fs::exists("/private/var/root/.Trash/old"));
}

TEST_F(Helper, UninstallsIntoTheTrashAndPutsBack) {
    const std::string app = "/Applications/Example.app", job = "/Library/LaunchDaemons/org.example.job.plist";
    write(app + "/Contents/Info.plist", "");
    write(job, "");
    HelperTrashRequest request{.requests = {{.url = app, .root = "/Applications"},
                                            {.url = job, .root = "/Library/LaunchDaemons"},
                                            {.url = application, .root = "/Applications"}}};
    auto report = ask<DeletionReport>("trash", request);
    ASSERT_EQ(report.outcomes.size(), 3u);
    EXPECT_EQ(report.outcomes[0].trashedTo, trashFolder + "/Example.app");
    EXPECT_EQ(report.outcomes[1].trashedTo, trashFolder + "/org.example.job.plist");
    EXPECT_EQ(report.outcomes[2].result, SkipReason::protectedPath) << "the app that holds the helper";
    EXPECT_FALSE(fs::exists(app));
    EXPECT_FALSE(fs::exists(job));

    HelperPutBackRequest back{{{app, trashFolder + "/Example.app"},
                               {job, trashFolder + "/org.example.job.plist"},
                               {app, trashFolder + "/missing"}}};
    auto reply = ask<HelperPutBackReply>("put-back", back);
    EXPECT_EQ(reply.errors, (std::vector<std::optional<std::string>>{{}, {}, "notInTrash"}));
    EXPECT_TRUE(fs::exists(app + "/Contents/Info.plist"));
    EXPECT_TRUE(fs::exists(job));
    EXPECT_TRUE(fs::is_empty(trashFolder));
    fs::remove_all(app);
    fs::remove(job);
}

/// Whatever lies in the three folders, the system starts as root.
TEST_F(Helper, PutsNothingBackThatOthersCouldHavePlanted) {
    struct Case {
        const char* what;
        std::function<void(const std::string& item)> make;
    };
    const Case cases[] = {
        {"the person's own file", [](const std::string& item) { write(item, "x", person); }},
        {"root's file that all may change",
         [](const std::string& item) {
             write(item);
             fs::permissions(item, fs::perms::others_write, fs::perm_options::add);
         }},
        {"root's folder with the person's file in it",
         [](const std::string& item) { write(item + "/a/b", "x", person); }},
        {"root's link to somewhere else",
         [](const std::string& item) { fs::create_symlink("/Users/demo/evil", item); }},
    };
    for (const std::string folder :
         {"/Library/LaunchDaemons", "/Library/LaunchAgents", "/Library/PrivilegedHelperTools"}) {
        for (const Case& plant : cases) {
            plant.make(trashFolder + "/evil.plist");
            HelperPutBackRequest request{{{folder + "/evil.plist", trashFolder + "/evil.plist"}}};
            EXPECT_EQ(ask<HelperPutBackReply>("put-back", request).errors.at(0), "notAllowed") << plant.what;
            EXPECT_FALSE(fs::exists(fs::symlink_status(folder + "/evil.plist"))) << plant.what;
            EXPECT_TRUE(fs::exists(fs::symlink_status(trashFolder + "/evil.plist"))) << plant.what;
            fs::remove_all(trashFolder + "/evil.plist");
        }
    }
    for (const auto& left : fs::directory_iterator("/Library/Logs/Norvale"))
        EXPECT_FALSE(left.is_directory()) << left.path();
}

TEST_F(Helper, StartsAndStopsTheSystemsJobsOfApps) {
    const std::string job = "/Library/LaunchDaemons/org.example.sleeper.plist";
    write(job, "<plist><dict><key>Label</key><string>org.example.sleeper</string><key>ProgramArguments</key>"
               "<array><string>/bin/sleep</string><string>1000</string></array></dict></plist>");
    HelperServicesRequest request{{job, "/Users/demo/other.plist"}};
    auto refused = LaunchdActionResult::refused("not a launchd file");
    EXPECT_EQ(ask<HelperServicesReply>("start", request).results, (std::vector{LaunchdActionResult::done(), refused}));
    EXPECT_TRUE(run("/bin/launchctl", {"print", "system/org.example.sleeper"}).contains("path = " + job));
    EXPECT_EQ(ask<HelperServicesReply>("stop", request).results, (std::vector{LaunchdActionResult::done(), refused}));
    EXPECT_EQ(ask<HelperServicesReply>("stop", request).results.at(0), LaunchdActionResult::unchanged());
    fs::remove(job);
}

TEST_F(Helper, RunsTheMaintenanceTasks) {
    write("/private/var/db/TimeMachine/Snapshots/com.apple.TimeMachine.2026-01-31-101500.local");
    struct Case {
        MaintenanceRequest request;
        std::string summary;
    };
    const Case cases[] = {
        {{MaintenanceTask::flushDNS}, "Flush directory cache: ok; Flush DNS cache: ok"},
        {{MaintenanceTask::checkStartupDisk}, "System volume: ok; Data volume: ok"},
        {{MaintenanceTask::rebuildSpotlight, "/"}, "/: ok; /System/Volumes/Data: ok"},
        {{MaintenanceTask::rebuildSpotlight, "/Volumes/None"},
         "Spotlight: This disk is not connected or Spotlight is off for it."},
        {{MaintenanceTask::deleteSnapshots}, "Local snapshots: ok"},
        {{MaintenanceTask::refreshIcons}, "Helper: this task does not need the helper"},
    };
    for (const Case& expected : cases)
        EXPECT_EQ(ask<MaintenanceReport>("maintain", expected.request).summary(), expected.summary);
    EXPECT_TRUE(fs::is_empty("/private/var/db/TimeMachine/Snapshots"));
}

} // namespace
} // namespace norvale
