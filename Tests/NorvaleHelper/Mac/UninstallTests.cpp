/*
 * Uninstalls several apps through the helper on a prepared Mac, puts them back, and checks that
 * files, services, Dock tiles and login items are again as they were. The state is taken as
 * snapshots: a map from path to description, a set of service labels and two lists. differences()
 * looks one way, so the tests ask it in both directions. Disk, services and fixture have to be set
 * up before the first snapshot, or the preparations themselves would count as changes. The second
 * test kills the app or the helper halfway and expects the same recovery.
 */
#include "HelperFixture.h"

#include <Data/PropertyList.h>
#include <Files/AtomicWrite.h>
#include <Services/Process.h>

#include <csignal>
#include <fmt/format.h>
#include <fstream>
#include <gmock/gmock.h>
#include <map>
#include <sys/stat.h>
#include <thread>

namespace norvale {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using testing::UnorderedElementsAre;

const std::string home = "/Users/demo";

/// What changes by itself, or is compared as a list below.
bool isIgnored(const std::string& path) {
    // The trash fills while apps are away, so it can't be part of the comparison. A folder named
    // here is left out with its whole content, because everything() doesn't enter it.
    return path == trashFolder || path.ends_with("/Logs/Norvale") || path.ends_with("/com.apple.dock.plist") ||
           path.ends_with("/com.apple.sharedfilelist") || path.contains("com.norvale.Norvale") ||
           path.contains("/.writing-"); // what a killed program left of a file goes a day later
}

// One line of text that differs when something about the item has changed. An item that vanishes
// after it was listed leaves the zeroed status as it is and becomes "0 0:0" instead of failing.
std::string description(const fs::path& path) {
    struct stat status{};
    // lstat describes a symbolic link itself; stat would describe its target and miss a link that
    // was replaced.
    lstat(path.c_str(), &status);
    auto text = fmt::format("{:o} {}:{}", status.st_mode, status.st_uid, status.st_gid);
    // Folders and links go without a date: moving an item out of a folder and back changes the
    // folder's date, which would then look like a difference.
    if (!S_ISREG(status.st_mode)) return text;
    auto content = mac::readFile(path).value_or("");
    // The hash stands for the content, so failure messages and the map stay small. The date counts
    // in whole seconds.
    return text + fmt::format(" {} {}", status.st_mtim.tv_sec, std::hash<std::string>()(content));
}

/// Every file and folder where apps leave something, with its rights, owner, date and content.
std::map<std::string, std::string> everything() {
    std::map<std::string, std::string> files;
    for (const std::string& folder :
         {std::string("/Applications"), std::string("/Library"), std::string("/private/var/db/receipts"), home}) {
        std::error_code error;
        // A folder that can't be opened gives the end iterator at once, and so adds nothing to the
        // map.
        for (fs::recursive_directory_iterator item(folder, error), end; item != end; ++item) {
            if (isIgnored(item->path()))
                item.disable_recursion_pending();
            else
                files[item->path()] = description(item->path());
        }
    }
    return files;
}

/// What one map has and the other lacks or has otherwise.
std::vector<std::string> differences(const std::map<std::string, std::string>& left,
                                     const std::map<std::string, std::string>& right) {
    // Paths that only the right map has are not reported. With left {a:1, b:2} and right {a:1,
    // b:3, c:4} the result is just b; c appears when the maps are swapped.
    std::vector<std::string> paths;
    for (const auto& [path, text] : left)
        if (auto other = right.find(path); other == right.end() || other->second != text) paths.push_back(path);
    return paths;
}

// Labels come with their domain, as "gui/501/com.example.agent", so the same label in both domains
// counts twice. What stands before the last tab of a line is dropped, so a change there doesn't
// look like another service.
std::set<std::string> services() {
    std::set<std::string> labels;
    for (const std::string domain : {"system", "gui/501"}) {
        std::istringstream text(run("/bin/launchctl", {"print", domain}));
        for (std::string line; std::getline(text, line);)
            if (auto at = line.rfind('\t'); line.contains(" - ")) labels.insert(domain + "/" + line.substr(at + 1));
    }
    return labels;
}

// Turns the entries of one array in a property list into texts, in the order of the file. The file
// must hold the key, and each entry what the given function reads.
std::vector<std::string> listed(const std::string& file, std::string_view key,
                                const std::function<std::string(const mac::PropertyList&)>& text) {
    std::vector<std::string> texts;
    auto list = mac::PropertyList::parse(mac::readFile(home + "/Library/" + file).value_or(""));
    for (const auto& item : *list->find(key)->array())
        texts.push_back(text(item));
    return texts;
}
std::vector<std::string> dock() {
    return listed("Preferences/com.apple.dock.plist", "persistent-apps", [](const mac::PropertyList& tile) {
        return tile.find("tile-data")->find("file-data")->text("_CFURLString").value();
    });
}
std::vector<std::string> openAtLogin() {
    return listed("Application Support/com.apple.sharedfilelist/com.apple.LSSharedFileList.SessionLoginItems.sfl3",
                  "items", [](const mac::PropertyList& item) { return item.text("url").value(); });
}

/// Ends all services and loads them anew, as after a restart of the Mac.
void restartServices() {
    // SIGTERM merely asks for the end. The wait below lasts until no services are printed, so that
    // the new launchd doesn't start beside the old one.
    for (pid_t pid : mac::ProcessList::allPIDs())
        if (mac::ProcessList::executablePath(pid) == "/usr/libexec/mac/launchd") kill(pid, SIGTERM);
    // A failed ASSERT leaves this function alone; the test that called it goes on.
    ASSERT_TRUE(
        isSoon([] { return run("/bin/launchctl", {"print", "system"}).find("services = {") == std::string::npos; }));
    run("/usr/libexec/mac/launchd", {});
}

/// Several apps at once, with all that belongs to them, and back again.
TEST_F(Helper, UninstallsAppsAndPutsEverythingBack) {
    run("/usr/libexec/mac/make-disk", {"apps", "bundled-services", "login-items"});
    // Owners are crossed on purpose: the person's file in a folder of root's, and root's file in
    // the person's home. Since the description contains the owner, an item that came back with
    // another one would show up as a difference.
    const std::string ownFolder = "/Library/Application Support/com.wexbridge.Parlour";
    write(ownFolder + "/Rooms.db", "the person's, where only root may write", person);
    ASSERT_EQ(chown(ownFolder.c_str(), person, 20), 0);
    write(home + "/Library/Preferences/com.wexbridge.Parlour.installer.plist", "root's, in the home folder", 0);
    restartServices();
    // The fixture was set up before the services were ended and loaded anew, so this is done again
    // before the helper is asked for anything.
    SetUp();
    const auto filesBefore = everything();
    const auto servicesBefore = services();
    const auto dockBefore = dock(), loginBefore = openAtLogin();

    ASSERT_EQ(ask({"uninstall", "Signal Tower", "Parlour", "Tunnel Gate", "Fieldnotes", "Tidal Player"}),
              mac::Json::array());
    const auto without = everything();
    // Whatever is still there must have been there before with the same description, so
    // uninstalling has neither added nor altered a file outside the ignored places.
    EXPECT_THAT(differences(without, filesBefore), IsEmpty()) << "what stays is as it was";
    auto gone = differences(filesBefore, without);
    for (const std::string path :
         {"/Applications/Signal Tower.app", "/Applications/Parlour.app", "/Applications/Tunnel Gate.app",
          "/Library/LaunchDaemons/com.pellanova.TunnelGate.daemon.plist",
          "/Library/PrivilegedHelperTools/com.pellanova.TunnelGate.daemon",
          "/Library/Application Support/com.wexbridge.Parlour", "/Users/demo/Library/Caches/com.tarnwell.Fieldnotes",
          "/Users/demo/Library/Group Containers/group.com.tarnwell.shared",
          "/Users/demo/Library/LaunchAgents/com.wexbridge.Parlour.updater.plist"})
        EXPECT_THAT(gone, testing::Contains(path));
    EXPECT_TRUE(without.contains(home + "/Library/Caches/towerctl")) << "a tool of the person's own";
    EXPECT_TRUE(without.contains("/Applications/Longhand.app/Contents/Info.plist"));
    // Begins with the former services and takes away those that still run, which leaves the ones
    // that were stopped.
    auto stopped = servicesBefore;
    for (const auto& label : services())
        stopped.erase(label);
    // These two are kept apart because putting the apps back doesn't start them again. The set is
    // sorted, so begin and rbegin are agent and helper, in the order that ElementsAre needs below.
    const std::set<std::string> bundled{"gui/501/com.harrowgate.SignalTower.agent",
                                        "gui/501/com.harrowgate.SignalTower.helper"};
    EXPECT_THAT(stopped,
                ElementsAre(*bundled.begin(), *bundled.rbegin(), "gui/501/com.pellanova.TunnelGate.menu",
                            "gui/501/com.wexbridge.Parlour.updater", "system/com.pellanova.TunnelGate.daemon"));
    EXPECT_THAT(dock(), ElementsAre("file:///Applications/Safari.app/", "file:///Applications/Google%20Chrome.app/"));
    EXPECT_THAT(openAtLogin(), IsEmpty());

    ASSERT_EQ(ask({"put-back-apps"}), mac::Json::array());
    const auto filesAfter = everything();
    EXPECT_THAT(differences(filesBefore, filesAfter), IsEmpty());
    EXPECT_THAT(differences(filesAfter, filesBefore), IsEmpty());
    // is_empty throws when the folder is missing, so the trash must still exist and hold nothing.
    EXPECT_TRUE(fs::is_empty(trashFolder));
    // The Dock must have its old order again, while login items may come back in another one.
    EXPECT_EQ(dock(), dockBefore);
    EXPECT_THAT(openAtLogin(), testing::UnorderedElementsAreArray(loginBefore));
    auto expected = servicesBefore;
    for (const auto& label : bundled)
        expected.erase(label);
    EXPECT_EQ(services(), expected) << "an app's own services come with the next login";
    // A restart stands for the next login: now the two bundled services must be back as well.
    restartServices();
    EXPECT_EQ(services(), servicesBefore);
}

// The first process whose path ends this way, or 0 if there is none yet, which lets isSoon ask
// again. Comparing the end keeps "/MacOS/Norvale" from matching NorvaleHelper.
pid_t processOf(const std::string& program) {
    for (pid_t pid : mac::ProcessList::allPIDs())
        if (mac::ProcessList::executablePath(pid).value_or("").ends_with(program)) return pid;
    return 0;
}

/// The app or the helper is killed as soon as an item has moved. What has gone by then comes back, whoever moved it.
TEST_F(Helper, AnUninstallThatIsKilledComesBack) {
    run("/usr/libexec/mac/make-disk", {"apps", "login-items"});
    restartServices();
    const auto filesBefore = everything();
    const auto servicesBefore = services();
    const auto dockBefore = dock(), loginBefore = openAtLogin();
    // On a busy machine, the app could have ended before anybody sees it.
    const std::string waiting = "/private/tmp/uninstall";
    // The shell writes its own number into the file named by $0, waits until the test removes that
    // file, and then becomes the app through exec, which keeps the number. So the test knows the
    // process before the app does anything.
    const std::string beginWhenKnown = "echo $$ >$0; while [ -e $0 ]; do sleep 0.01; done; exec " + application +
                                       "/Contents/MacOS/Norvale uninstall Parlour 'Tunnel Gate'";
    // The victim is killed once the item lies in the trash. Different items stop the work at
    // different points.
    const struct {
        std::string victim, item;
    } cases[] = {
        {"/MacOS/Norvale", "Parlour.app"},
        {"/MacOS/Norvale", "Tunnel Gate.app"},
        {"/MacOS/Norvale", "com.pellanova.TunnelGate.menu.plist"},
        {"/MacOS/NorvaleHelper", "Tunnel Gate.app"},
        {"/MacOS/NorvaleHelper", "com.pellanova.TunnelGate.menu.plist"},
    };
    for (const auto& [victim, item] : cases) {
        SCOPED_TRACE(victim + " killed after " + item);
        SetUp();
        // runAs is waited for on a thread of its own, because this one has to watch the trash and
        // kill in the meantime.
        std::thread uninstall([&] { runAs(person, {"/bin/sh", "-c", beginWhenKnown, waiting}); });
        pid_t app = 0, process = 0;
        // The file can exist before the number is in it. Reading then fails and leaves 0, and the
        // next round tries again.
        EXPECT_TRUE(isSoon([&] { return std::ifstream(waiting) >> app && app != 0; }));
        EXPECT_TRUE(isSoon([&] { return (process = victim == "/MacOS/Norvale" ? app : processOf(victim)) != 0; }));
        fs::remove(waiting);
        const auto limit = std::chrono::steady_clock::now() + std::chrono::minutes(1);
        // Looks without a pause, so that the kill follows the move as closely as possible. The
        // limit keeps the test from hanging when the item never arrives.
        while (!fs::exists(trashFolder + "/" + item) && std::chrono::steady_clock::now() < limit) {
        }
        if (process != 0) kill(process, SIGKILL); // 0 would be this test and all that it started
        uninstall.join();

        SetUp(); // the helper ends its work without the app, and needs a moment to start again
        EXPECT_EQ(ask({"put-back-apps"}), mac::Json::array());
        const auto filesAfter = everything();
        EXPECT_THAT(differences(filesBefore, filesAfter), IsEmpty());
        EXPECT_THAT(differences(filesAfter, filesBefore), IsEmpty());
        EXPECT_TRUE(fs::is_empty(trashFolder));
        EXPECT_EQ(services(), servicesBefore);
        EXPECT_EQ(dock(), dockBefore);
        EXPECT_THAT(openAtLogin(), testing::UnorderedElementsAreArray(loginBefore));
    }
}

} // namespace
} // namespace norvale
