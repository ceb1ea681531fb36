/*
 * Runs the app inventory and the library analysis against a disk prepared by a separate program,
 * and checks what they say about real paths. The suite set-up does the work once: it makes the
 * disk, gives up its rights, scans for apps and hands these to the analysis. The tests only read
 * the two stored results, so they may run in any order, but none of them means anything if the
 * set-up failed. The process has to start with the right to change its user and group.
 */
#include <UninstallerKit/AppInventory.h>
#include <UninstallerKit/LibraryAnalysis.h>

#include <Files/Path.h>
#include <Services/Process.h>
#include <Services/Users.h>

#include <algorithm>
#include <filesystem>
#include <gmock/gmock.h>
#include <map>
#include <unistd.h>

/// Whose the files of the sample disk are.
namespace norvale {
namespace {

using testing::IsSupersetOf;
using testing::Pair;

class SampleDisk : public testing::Test {
protected:
    /// Only the system may make the disk; everything else is done by the person at the Mac.
    static void SetUpTestSuite() {
        // Comes before the ids change, as the program needs the rights given up below. It can fail
        // in two ways, by not running at all or by ending with a status other than 0, and the
        // message covers both.
        const auto made = mac::runProgram("/usr/libexec/mac/make-disk", {});
        ASSERT_TRUE(made && made->status == 0) << (made ? made->error : made.error());
        // The group goes first: once the user id is given up, the process may no longer change its
        // group. Setting the real, effective and saved ids together leaves no way back.
        ASSERT_EQ(setresgid(20, 20, 20), 0);
        ASSERT_EQ(setresuid(501, 501, 501), 0);
        const std::string home = mac::homeFolder();
        // The home folder's Applications becomes a link to Large, so the scan has to go through a
        // link to reach the apps there. This must be done before the scan.
        std::filesystem::rename(home + "/Applications", home + "/Large");
        std::filesystem::create_directory_symlink(home + "/Large", home + "/Applications");
        inventory = AppInventory{AppInventory::defaultRoots(home)}.scan([](auto&) { return std::nullopt; });
        analysis = LibraryAnalysis::of(inventory.apps, {mac::KnownApplications::find(), home});
    }

    // Compares whole paths, and the path must be one that the scan found, as the result is used
    // without a look at the end of the list.
    static const InstalledApp& app(const std::string& path) {
        return *std::ranges::find(inventory.apps, path, &InstalledApp::url);
    }
    /// The names and reasons of an app's files.
    static std::map<std::string, std::string> filesOf(const std::string& name) {
        std::map<std::string, std::string> files;
        // An app without any related files makes at() throw, so it can't pass for one with an
        // empty list. Items of the same name in two folders leave one reason, that of the later
        // item.
        for (const RelatedItem& item : analysis.related.at("/Applications/" + name + ".app"))
            files[mac::lastComponent(item.path())] = item.reason;
        return files;
    }
    // The path is relative to the home folder. An empty answer means that no app has the item.
    static std::string ownerOf(const std::string& path) {
        for (const auto& [owner, items] : analysis.related)
            if (std::ranges::count(items, mac::joined(mac::homeFolder(), path), &RelatedItem::url) > 0) return owner;
        return {};
    }

    // Static, because GoogleTest makes a new fixture object for each test, while the scan should
    // run once.
    static inline AppInventoryResult inventory;
    static inline LibraryAnalysis analysis;
};

TEST_F(SampleDisk, AppsAreReadAsTheyAre) {
    EXPECT_EQ(inventory.skippedSymlinks, 1) << "Safari belongs to the system";
    EXPECT_EQ(std::ranges::count(inventory.apps, "Safari", &InstalledApp::name), 0);
    EXPECT_EQ(std::ranges::count(inventory.apps, "Inkwell", &InstalledApp::name), 2);
    EXPECT_EQ(app("/Applications/Paper Lantern.app").source, AppSource::appStore);
    EXPECT_EQ(app("/Applications/Paper Lantern.app").ownership, AppOwnership::needsAdmin);
    EXPECT_EQ(app("/Applications/Inkwell.app").ownership, AppOwnership::user);
    // The app is listed under the path with the link in it, not under Large.
    EXPECT_EQ(app(mac::homeFolder() + "/Applications/Inkwell.app").ownership, AppOwnership::user) << "behind a link";
    EXPECT_TRUE(analysis.unreadableLocations.empty());
}

TEST_F(SampleDisk, FilesAreFoundUnderTheirApps) {
    EXPECT_THAT(filesOf("Drawing Board"),
                IsSupersetOf({Pair("com.brindleworks.DrawingBoard", "bundle ID com.brindleworks.DrawingBoard"),
                              Pair("com.brindleworks.DrawingBoard.plist", "bundle ID com.brindleworks.DrawingBoard"),
                              Pair("Drawing Board", "name"),
                              Pair("Drawing Board.qlgenerator", "plugin com.brindleworks.DrawingBoard.preview")}));
    EXPECT_THAT(filesOf("Tunnel Gate"),
                IsSupersetOf({Pair("com.pellanova.pkg.gate.plist", "installed by package"),
                              Pair("com.pellanova.TunnelGate.menu.plist", "launchd program inside app"),
                              Pair("com.pellanova.TunnelGate.daemon", "bundle ID com.pellanova.TunnelGate"),
                              Pair("com.pellanova.TunnelGate.daemon.plist", "bundle ID com.pellanova.TunnelGate")}));
    EXPECT_THAT(filesOf("Longhand"), IsSupersetOf({Pair("com.quillmere.sync.plist", "launchd program inside app"),
                                                   Pair("Longhand_0A1B2C3D.plist", "crash report of Longhand")}));
    // Works in both directions: group containers must be shared, and everything else of this app
    // must not be.
    for (const RelatedItem& item : analysis.related.at("/Applications/Field Map.app"))
        EXPECT_EQ(item.isUnshared(), item.category != RelatedCategory::groupContainers) << item.path();
}

TEST_F(SampleDisk, OthersKeepTheirFiles) {
    // The name goes on after "com.wexbridge.Parlour", so a plain comparison of beginnings would
    // give it to that identifier.
    EXPECT_EQ(ownerOf("Library/Preferences/com.wexbridge.Parlour.beta.plist"), "");
    for (const char* path : {"Library/Application Support/Google", "Library/Caches/Google", "Library/Caches/towerctl",
                             "Library/Caches/rclone", "Library/Application Support/Fernlocke Recorder"})
        EXPECT_EQ(ownerOf(path), "") << path;
}

TEST_F(SampleDisk, LeftoversAreThoseOfRemovedApps) {
    std::map<std::string, std::string> hints;
    // A group without a related app is kept with an empty hint, which differs from a group that
    // isn't there at all.
    for (const LeftoverGroup& group : analysis.leftovers)
        hints[group.id] = group.relatedApp.value_or("");
    EXPECT_THAT(hints, IsSupersetOf({Pair("com.fernlocke.Recorder", ""), Pair("com.oldmoor.Converter", ""),
                                     Pair("com.quillmere.Notebook", "Same developer as Inkwell"),
                                     Pair("com.osterfold.RadioTuner", "Same developer as Tidal Player"),
                                     Pair("net.playgrove.PixelGarden", "Shares “pixelgarden” with Pixel Garden")}));
    for (const char* id : {"com.starhollow.NightSky", "com.wexbridge.Parlour", "com.apple.Safari"})
        EXPECT_FALSE(hints.contains(id)) << id;
}

} // namespace
} // namespace norvale
