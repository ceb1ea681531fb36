/*
 * Has the helper do its real work and compares its reports with the disk: cleaning caches,
 * emptying the Trash, uninstalling and putting back, starting and stopping jobs, and maintenance.
 * Most tests lay out files, send one request that mixes items to be accepted with items to be
 * refused, and check the outcome of each. The rules for jobs are also tested directly on
 * SystemServices, and the agents of the person through the app's own switch. The tests share the
 * disk, and some need an empty Trash, so they clear up at their end.
 */
#include "HelperFixture.h"

#include <Files/AtomicWrite.h>
#include <Files/Path.h>
#include <HelperDaemon/SystemServices.h>
#include <MaintenanceKit/MaintenanceReport.h>

#include <unistd.h>

namespace norvale {
namespace {

using Errors = std::vector<std::optional<std::string>>;

TEST_F(Helper, CleansSystemCachesAndWritesItDown) {
    write("/Library/Caches/org.example.tool/data/file");
    write("/private/var/db/diagnostics/store");
    // One request holds items that may be removed, one that asks for the Trash and one on a
    // protected path. A refusal must not keep the rest from being done.
    SystemCleanRequest request{
        .requests = {
            {.url = "/private/var/db/diagnostics", .root = "/private/var/db/diagnostics", .mode = DeletionMode::remove},
            {.url = "/Library/Caches/org.example.tool", .root = "/Library/Caches", .mode = DeletionMode::remove},
            {.url = "/Library/Caches/other", .root = "/Library/Caches", .mode = DeletionMode::trash},
            {.url = "/etc", .root = "/", .mode = DeletionMode::remove}}};
    auto report = ask<DeletionReport>("clean", request);
    // The outcomes are read by index below, so a wrong number of them has to end the test here.
    ASSERT_EQ(report.outcomes.size(), 4u);
    EXPECT_EQ(report.outcomes[0].result, DeletionResult::deleted);
    EXPECT_EQ(report.outcomes[1].result, DeletionResult::failure(0, "system items can only be removed permanently"));
    EXPECT_EQ(report.outcomes[2].result, DeletionResult::deleted);
    EXPECT_EQ(report.outcomes[3].result, SkipReason::protectedPath);
    EXPECT_FALSE(fs::exists("/private/var/db/diagnostics/store"));
    EXPECT_FALSE(fs::exists("/Library/Caches/org.example.tool/data/file"));
    EXPECT_TRUE(helperLog("deletions.log").contains("/Library/Caches/org.example.tool"));
    // Only the two deleted items count as handled, not the one that failed or the one that was
    // skipped.
    EXPECT_TRUE(helperLog().contains("System clean done: handled=2"));
}

TEST_F(Helper, EmptiesOnlyTheTrashOfWhoAsks) {
    // The file belongs to root although it lies in the Trash of the person.
    write(trashFolder + "/old/file", "x", 0);
    write("/private/var/root/.Trash/old", "root's");
    HelperTrashEmptyRequest request{
        .requests = {{.url = "/private/var/root/.Trash/old", .root = "/private/var/root/.Trash"},
                     {.url = trashFolder + "/..", .root = trashFolder}}};
    auto report = ask<DeletionReport>("empty", request);
    ASSERT_EQ(report.outcomes.size(), 2u);
    // The item does lie in the root that the request names. It is refused all the same, since that
    // Trash isn't the one of the user who asks.
    EXPECT_EQ(report.outcomes[0].result, SkipReason::protectedPath);
    EXPECT_EQ(report.outcomes[1].result, DeletionResult::deleted);
    EXPECT_FALSE(fs::exists(trashFolder + "/old"));
    EXPECT_TRUE(fs::exists("/private/var/root/.Trash/old"));
}

TEST_F(Helper, UninstallsIntoTheTrashAndPutsBack) {
    const std::string app = "/Applications/Example.app", job = "/Library/LaunchDaemons/org.example.job.plist",
                      cache = "/Library/Caches/org.example.app";
    write(app + "/Contents/Info.plist", "");
    write(job, "");
    write(cache + "/data");
    // The request mixes an app, a job, the app that the helper itself belongs to and a cache
    // folder. Only the third must stay where it is.
    HelperTrashRequest request{.requests = {{.url = app, .root = "/Applications"},
                                            {.url = job, .root = "/Library/LaunchDaemons"},
                                            {.url = application, .root = "/Applications"},
                                            {.url = cache, .root = "/Library/Caches"}}};
    auto report = ask<DeletionReport>("trash", request);
    ASSERT_EQ(report.outcomes.size(), 4u);
    EXPECT_EQ(report.outcomes[0].trashedTo, trashFolder + "/Example.app");
    EXPECT_EQ(report.outcomes[1].trashedTo, trashFolder + "/org.example.job.plist");
    EXPECT_EQ(report.outcomes[2].result, SkipReason::protectedPath) << "the app that holds the helper";
    EXPECT_EQ(report.outcomes[3].result, DeletionResult::trashed) << "no app, though named like one";
    EXPECT_FALSE(fs::exists(app));
    EXPECT_FALSE(fs::exists(job));

    // The first three pairs lead back from where the report said, or from the item's own name in
    // the Trash. The last names something that isn't there and must fail without spoiling the
    // others.
    HelperPutBackRequest back{{{app, trashFolder + "/Example.app"},
                               {job, trashFolder + "/org.example.job.plist"},
                               {cache, trashFolder + "/org.example.app"},
                               {app, trashFolder + "/missing"}}};
    auto reply = ask<HelperPutBackReply>("put-back", back);
    // An empty optional stands for an item that went back without an error.
    EXPECT_EQ(reply.errors, (Errors{{}, {}, {}, "notInTrash"}));
    EXPECT_TRUE(fs::exists(app + "/Contents/Info.plist"));
    EXPECT_TRUE(fs::exists(job));
    // This holds only if the Trash was empty before, so every test that fills it has to clear it.
    EXPECT_TRUE(fs::is_empty(trashFolder));
    fs::remove_all(app);
    fs::remove_all(cache);
    fs::remove(job);
}

/// What lies in a Trash, its user may have put there.
TEST_F(Helper, PutsBackOnlyWhatItTookAndOnlyToItsPlace) {
    const std::string tool = "/Library/Application Support/Example", agent = "/Library/LaunchAgents/org.example.plist",
                      daemon = "/Library/LaunchDaemons/org.example.plist", app = "/Applications/Dragged.app";
    write(tool + "/tool", "root starts this");
    write(agent);
    ask<DeletionReport>("trash", HelperTrashRequest{.requests = {{.url = tool, .root = mac::parent(tool)},
                                                                 {.url = agent, .root = mac::parent(agent)}}});
    // The helper's item gets another name and a file of the person takes its old one. A helper
    // that went by names would now put the planted file where root starts programs.
    fs::rename(trashFolder + "/Example", trashFolder + "/Renamed");
    write(trashFolder + "/Example/tool", "planted", person);
    // This app was never moved by the helper; it is written straight into the Trash.
    write(trashFolder + "/Dragged.app/file");
    // In turn: the planted file under the old name; a noted agent, but for the folder of daemons;
    // the noted tool under its new name; the agent for its own place; an app without a note, for
    // the folder of apps; and a path that reaches the folder of logs by way of "./". The third,
    // fourth and fifth go back.
    HelperPutBackRequest request{{{tool, trashFolder + "/Example"},
                                  {daemon, trashFolder + "/org.example.plist"},
                                  {tool, trashFolder + "/Renamed"},
                                  {agent, trashFolder + "/org.example.plist"},
                                  {app, trashFolder + "/Dragged.app"},
                                  {"/Library/Logs/./Norvale", trashFolder + "/Example"}}};
    EXPECT_EQ(ask<HelperPutBackReply>("put-back", request).errors,
              (Errors{"notAllowed", "notAllowed", {}, {}, {}, "notAllowed"}))
        << "the person may write into the folder of apps anyway, but not into that of the helper's logs";
    // The text shows that the renamed original came back and not the file that was planted.
    EXPECT_EQ(mac::readFile(tool + "/tool"), "root starts this");
    EXPECT_TRUE(fs::exists(trashFolder + "/Example/tool"));
    for (const std::string& path : {tool, agent, app, trashFolder + "/Example"})
        fs::remove_all(path);
}

/// From three folders the system starts programs as root.
TEST_F(Helper, PutsNothingThatOthersCouldChangeWhereTheSystemStartsIt) {
    struct Case {
        const char* what;
        std::function<void(const std::string& item)> make;
    };
    // Each case makes an item at the given path that somebody other than root could change: by its
    // owner, its permissions, its contents or the target of a link.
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
    HelperTrashRequest away;
    HelperPutBackRequest back;
    for (const std::string folder :
         {"/Library/LaunchDaemons", "/Library/LaunchAgents", "/Library/PrivilegedHelperTools"}) {
        for (const Case& item : cases) {
            // The name joins folder and case, as in "LaunchAgents the person's own file", so the
            // twelve items don't collide in the one Trash.
            std::string name = mac::lastComponent(folder) + " " + item.what, path = folder + "/" + name;
            item.make(path);
            away.requests.push_back({.url = path, .root = folder});
            back.items.push_back({path, trashFolder + "/" + name});
        }
    }
    // All twelve may be taken away. Only the way back is closed to them.
    EXPECT_EQ(ask<DeletionReport>("trash", away).handledCount(), away.requests.size());
    EXPECT_EQ(ask<HelperPutBackReply>("put-back", back).errors, Errors(back.items.size(), "notAllowed"));
    for (const auto& [original, trashed] : back.items) {
        // symlink_status looks at the link itself. A plain exists would follow it and call a link
        // without a target missing.
        EXPECT_FALSE(fs::exists(fs::symlink_status(original))) << original;
        EXPECT_TRUE(fs::exists(fs::symlink_status(trashed))) << trashed;
        fs::remove_all(trashed);
    }
    // Items held on their way back lie in a folder beside the logs. A refusal must not leave one
    // behind.
    for (const auto& left : fs::directory_iterator("/Library/Logs/Norvale"))
        EXPECT_FALSE(left.is_directory()) << left.path();
}

TEST_F(Helper, StartsAndStopsTheSystemsJobsOfApps) {
    const std::string job = "/Library/LaunchDaemons/org.example.sleeper.plist";
    write(job, "<plist><dict><key>Label</key><string>org.example.sleeper</string><key>ProgramArguments</key>"
               "<array><string>/bin/sleep</string><string>1000</string></array></dict></plist>");
    // The second file lies outside the folders of jobs. Its refusal must not stop the first from
    // being started or stopped.
    HelperServicesRequest request{{job, "/Users/demo/other.plist"}};
    auto refused = LaunchdActionResult::refused("not a launchd file");
    EXPECT_EQ(ask<HelperServicesReply>("start", request).results, (std::vector{LaunchdActionResult::done(), refused}));
    EXPECT_TRUE(run("/bin/launchctl", {"print", "system/org.example.sleeper"}).contains("path = " + job));
    EXPECT_EQ(ask<HelperServicesReply>("stop", request).results, (std::vector{LaunchdActionResult::done(), refused}));
    // The job was already stopped by the request before, so there is nothing left to do and this
    // counts as no error.
    EXPECT_EQ(ask<HelperServicesReply>("stop", request).results.at(0), LaunchdActionResult::unchanged());
    HelperServicesRequest own{{application + "/Contents/Library/LaunchDaemons/" + helperLabel + ".plist"}};
    // The helper may not stop its own job, even though the file lies inside an app in
    // /Applications.
    EXPECT_EQ(ask<HelperServicesReply>("stop", own).results.at(0), LaunchdActionResult::refused("protected label"));
    fs::remove(job);
}

// The text begins with "<plist><dict>", which is 13 characters. SwitchesThePersonsAgents inserts
// more keys at that position, so the beginning can't change alone.
std::string jobFile(const std::string& label) {
    return "<plist><dict><key>Label</key><string>" + label + "</string></dict></plist>";
}

/// The helper decides by itself which jobs it stops and starts.
TEST(SystemServices, TouchesOnlyJobsOfTheSystemsFolderAndOfApps) {
    const std::string folder = "/Library/LaunchDaemons/", inApp = "/Contents/Library/LaunchDaemons/a.plist";
    write(folder + "good.plist", jobFile("org.example.good"));
    // The capitals are on purpose: labels of the system must be known whatever their case.
    write(folder + "apple.plist", jobFile("COM.apple.example"));
    write(folder + "none.plist", "<plist><dict/></plist>");
    // The label would do here; only the ending of the name is wrong.
    write(folder + "text.txt", jobFile("org.example.good"));
    fs::create_symlink(folder + "good.plist", folder + "link.plist");
    fs::create_directory_symlink("/Library/LaunchDaemons", "/Library/Linked");
    write("/Library/LaunchAgents/agent.plist", jobFile("org.example.agent"));
    // The same app lies in two places, so the two answers can differ only because of the folder.
    for (const std::string app : {"/Applications/Example.app", "/Users/demo/Applications/Example.app"}) {
        write(app + inApp, jobFile("org.example.inside"));
        write(app + "/Contents/Info.plist",
              "<plist><dict><key>CFBundleIdentifier</key><string>org.example</string></dict></plist>");
    }
    struct Case {
        std::string file;
        // Either the label with the owner that the job is ascribed to, or the reason for the
        // refusal. Comparing the whole value checks both at once.
        std::expected<SystemServices::Target, SystemServices::Refusal> target;
    };
    auto refused = [](const char* reason) { return std::unexpected(SystemServices::Refusal{reason}); };
    const Case cases[] = {
        {folder + "good.plist",
         SystemServices::Target{"org.example.good", LaunchdOwnership::plistFile(folder + "good.plist")}},
        {"/Applications/Example.app" + inApp,
         SystemServices::Target{"org.example.inside", LaunchdOwnership::parentBundle("org.example")}},
        {folder + "apple.plist", refused("protected label")},
        {folder + "none.plist", refused("no label")},
        {folder + "text.txt", refused("not a launchd file")},
        {folder + "link.plist", refused("not a launchd file")},
        {"/Library/Linked/good.plist", refused("folder is a link")},
        {"/Library/LaunchAgents/agent.plist", refused("not in a launchd folder")},
        {"/Users/demo/Applications/Example.app" + inApp, refused("not inside an app in /Applications")},
    };
    for (const Case& job : cases)
        EXPECT_EQ(SystemServices::target(job.file), job.target) << job.file;
    // For a link, remove_all removes the link and not what it points to, so /Library/LaunchDaemons
    // itself stays.
    for (const std::string path : {"/Library/Linked", "/Applications/Example.app", "/Users/demo/Applications"})
        fs::remove_all(path);
    for (const char* name : {"good.plist", "apple.plist", "none.plist", "text.txt", "link.plist"})
        fs::remove(folder + name);
}

TEST(LaunchctlAgentSwitch, SwitchesThePersonsAgents) {
    const std::string file = "/Users/demo/Library/LaunchAgents/org.example.agent.plist", label = "org.example.agent";
    fs::create_directories("/Users/demo/Library/LaunchAgents");
    // Position 13 is just behind "<plist><dict>", so the new keys come before Label. Program names
    // the file to run, and the first argument is only the name that the process gets.
    write(file,
          jobFile(label).insert(13, "<key>Program</key><string>/bin/sleep</string><key>ProgramArguments</key>"
                                    "<array><string>sleep</string><string>1000</string></array>"),
          person);
    EXPECT_EQ(ask({"agent-on", label, file}), "done");
    EXPECT_EQ(ask({"agent-off", label}), "done");
    // Agents live in the domain of the logged-in person, here gui/501, and not in the system's.
    // Once switched off, the job must be unknown there.
    EXPECT_TRUE(run("/bin/launchctl", {"print", "gui/501/" + label}).contains("Could not find service"));
    // A file that is missing can't be loaded now, and the answer says so without calling it a
    // failure.
    EXPECT_EQ(ask({"agent-on", label, "/Users/demo/missing.plist"}), "nextLogin");
    // The file is a good one, but the label belongs to the system. Neither switching on nor
    // switching off may work with it.
    EXPECT_EQ(ask({"agent-on", "com.apple.Dock", file}), "failed");
    EXPECT_EQ(ask({"agent-off", "com.apple.Dock"}), "failed");
    fs::remove(file);
}

TEST_F(Helper, RunsTheMaintenanceTasks) {
    write("/private/var/db/TimeMachine/Snapshots/com.apple.TimeMachine.2026-01-31-101500.local");
    struct Case {
        MaintenanceRequest request;
        std::string summary;
    };
    // The summary lists every step with its result, so it also shows which steps a task consists
    // of. For "/" the index of the Data volume is rebuilt as well.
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
    // The log shows the snapshots before and after. The date is read from the name of the file
    // made above: 2026-01-31-101500 becomes 10:15:00 on that day.
    EXPECT_TRUE(helperLog().contains(" before=[2026-01-31 10:15:00.000] after=[] "));

    const fs::path icons = "/Library/Caches/com.apple.iconservices.store";
    write(icons / "index");
    // While this file exists, the cache isn't cleared. The report must then say so and not trust
    // that the request was accepted.
    write("/private/var/db/KeepsIcons");
    EXPECT_EQ(MaintenanceReport::fromJson(ask({"clear-icons"}))->summary(),
              "Clear icon cache: macOS did not clear the cache. It accepts one request per minute; try again later.");
    // The same request now succeeds, and the folder itself stays while its contents go.
    fs::remove("/private/var/db/KeepsIcons");
    EXPECT_EQ(MaintenanceReport::fromJson(ask({"clear-icons"}))->summary(), "Clear icon cache: ok");
    EXPECT_TRUE(fs::is_empty(icons));
}

} // namespace
} // namespace norvale
