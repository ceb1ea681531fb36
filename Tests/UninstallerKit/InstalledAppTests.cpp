/*
 * Builds small app bundles and Library folders in a temporary folder and checks what the readers
 * make of them. AppInventory finds the apps, and AppProfile takes one of its results, or an app
 * made by hand, and gathers the identifiers and names it carries. LibrarySnapshot reads the
 * folders where related files may lie. Many cases mix in torn, hidden or oversized input, which
 * must be passed over without spoiling the rest.
 */
#include <UninstallerKit/AppInventory.h>
#include <UninstallerKit/AppProfile.h>
#include <UninstallerKit/AppWhereabouts.h>
#include <UninstallerKit/DiskSize.h>
#include <UninstallerKit/LibrarySnapshot.h>

#include <Messages/CodeSignature.h>
#include <Messages/SigningKey.h>
#include <Support/TempFolder.h>

#include <filesystem>
#include <gmock/gmock.h>

namespace norvale {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using testing::UnorderedElementsAre;

std::string plist(const std::string& keysAndValues) { return "<plist><dict>" + keysAndValues + "</dict></plist>"; }

// Key and value are put in unescaped, so neither may contain XML's special characters.
std::string text(const std::string& key, const std::string& value) {
    return "<key>" + key + "</key><string>" + value + "</string>";
}

/// A program signed under this identifier.
void writeProgram(const TempFolder& folder, const std::string& name, const std::string& identifier,
                  const std::vector<std::string>& groups = {}) {
    // One key is made at the first call and signs every program in this process.
    static const mac::SigningKey key = mac::SigningKey::random();
    const std::string path = folder.write(name, "#!/bin/sh");
    std::filesystem::permissions(path, std::filesystem::perms(0755));
    // A failed assertion leaves this helper but not the test that called it, which then goes on
    // with an unsigned program.
    ASSERT_TRUE(mac::signProgram(path, key, identifier, {}, groups));
}

TEST(AppInventory, FindsAppsDownToItsDepth) {
    TempFolder folder;
    // With a depth of 2, "Tools/Deep.app" is reached but "Tools/More/Too deep.app" is not. Apps
    // aren't searched for further apps, and hidden names are passed over. "X.APP" doesn't count as
    // an app because of its capitals, so it is entered like a folder and gives "In capitals".
    for (const char* app : {"App 10.app", "app 9.app", "Tools/Deep.app", "Tools/More/Too deep.app", ".Hidden.app",
                            ".hidden/Inside.app", "app 9.app/Contents/Nested.app", "X.APP/In capitals.app"})
        folder.makeFolder(app);
    std::filesystem::create_directory_symlink(folder / "app 9.app", folder / "Alias.app");
    std::filesystem::create_directory_symlink(folder / "Tools", folder / "Linked tools");

    // Reached twice, each app is listed once.
    const AppInventory inventory{{{folder.path(), 2}, {folder / "Tools/", 1}, {folder / "missing", 1}}};
    const auto found = inventory.scan([](const std::string&) { return std::nullopt; });
    std::vector<std::string> names;
    for (const InstalledApp& app : found.apps)
        names.push_back(app.name);
    // Names are ordered without regard to case and with digits read as numbers, so "app 9"
    // precedes "App 10".
    EXPECT_THAT(names, ElementsAre("app 9", "App 10", "Deep", "In capitals"));
    // There are two links, but only one adds to the count. Neither leads to an app being listed
    // again.
    EXPECT_EQ(found.skippedSymlinks, 1);
    // A root that doesn't exist is not reported as unreadable.
    EXPECT_THAT(found.unreadableRoots, IsEmpty());
}

TEST(AppInventory, ReadsWhatTheAppSaysOfItself) {
    TempFolder folder;
    // The executable is a number where a string belongs. It is ignored, and the other keys are
    // still read.
    folder.write("Notes.app/Contents/Info.plist",
                 plist(text("CFBundleIdentifier", "com.example.notes") + text("CFBundleName", "Notes") +
                       text("CFBundleDisplayName", "Notes Pro") + text("CFBundleVersion", "812") +
                       "<key>CFBundleExecutable</key><integer>1</integer>"));
    // An empty receipt is enough: its presence marks the app as coming from the App Store.
    folder.write("Notes.app/Contents/_MASReceipt/receipt", "");
    folder.write("Torn.app/Contents/Info.plist", "<plist><dict><key>CFBundle");
    const auto date = mac::dateFromUnix(std::int64_t(1'700'000'000));

    const auto apps = AppInventory{{{folder.path(), 1}}}.scan([&](const std::string&) { return date; }).apps;
    ASSERT_EQ(apps.size(), 2);
    EXPECT_EQ(apps[0], (InstalledApp{.url = folder / "Notes.app",
                                     .bundleIdentifier = "com.example.notes",
                                     .name = "Notes",
                                     .version = "812",
                                     .source = AppSource::appStore,
                                     .lastUsed = date,
                                     .alternateNames = {"Notes", "Notes Pro"}}));
    // With a plist that can't be parsed the app is still listed, under the name of its folder and
    // without an identifier.
    EXPECT_EQ(apps[1], (InstalledApp{.url = folder / "Torn.app", .name = "Torn", .lastUsed = date}));
}

/// Every beginning of an identifier is looked up: one of a million parts took all memory.
TEST(AppProfile, IgnoresIdentifiersThatAreTooLong) {
    for (const std::size_t length : {255, 256}) {
        // "a." and 253 letters make 255, the longest that is accepted; one letter more is dropped.
        const std::string identifier = "a." + std::string(length - 2, 'b');
        const std::string info = plist(text("CFBundleIdentifier", identifier));
        TempFolder folder;
        // The same identifier is placed in the app, its plug-in, a signed program and a Quick Look
        // generator, so the limit is tested on each way in. When accepted, the three inside the
        // app merge into one.
        folder.write("Apps/A.app/Contents/Info.plist", info);
        folder.write("Apps/A.app/Contents/PlugIns/B.appex/Contents/Info.plist", info);
        writeProgram(folder, "Apps/A.app/Contents/MacOS/C", identifier);
        folder.write("Library/QuickLook/D.qlgenerator/Contents/Info.plist", info);

        const auto apps = AppInventory{{{folder / "Apps", 1}}}.scan([](const std::string&) { return std::nullopt; });
        const auto snapshot = LibrarySnapshot::read(RelatedLocations::all(folder.path(), folder / "root"));
        const std::size_t expected = length == 255 ? 1 : 0;
        EXPECT_EQ(apps.apps.at(0).bundleIdentifier.has_value(), expected == 1);
        EXPECT_EQ(AppProfile::of(apps.apps.at(0)).identifiers.size(), expected);
        EXPECT_EQ(snapshot.listings.at(0).bundleIdentifiers.size(), expected);
    }
}

TEST(AppWhereabouts, LeavesOutWhatWasThrownAway) {
    TempFolder home;
    const std::string info = plist(text("CFBundleIdentifier", "com.example.notes"));
    for (const char* app : {".Trash/Old.app", "Downloads/New.app", "Disk/.Trashes/501/Older.app"})
        home.write(std::string(app) + "/Contents/Info.plist", info);
    const AppWhereabouts whereabouts{mac::KnownApplications::findIn({home.path()}), home.path()};
    // The identifier is found in spite of its different case. The copies in the home's trash and
    // in a disk's trash are left out.
    EXPECT_THAT(whereabouts.apps("com.Example.notes"), ElementsAre(home / "Downloads/New.app"));
}

TEST(DiskSize, CountsWhatCanBeRead) {
    TempFolder folder;
    folder.write("App.app/a", std::string(10'000, 'x'));
    folder.write("App.app/b/c", "x");
    // Space is counted in whole blocks of 4,096 bytes: 10,000 bytes take three, or 12,288, and the
    // single byte takes one. The folders themselves add nothing. The test thus relies on a file
    // system with blocks of that size.
    EXPECT_EQ(DiskSize::measure(folder / "App.app"), (MeasuredSize{12'288 + 4'096, true}));
    EXPECT_EQ(DiskSize::measure(folder / "App.app/a"), (MeasuredSize{12'288, true}));
    // The flag tells a size that couldn't be measured from one that is really zero.
    EXPECT_EQ(DiskSize::measure(folder / "missing"), (MeasuredSize{0, false}));
}

TEST(AppProfile, CollectsIdentifiersOfWhatTheAppCarries) {
    TempFolder folder;
    const auto bundle = [&](const std::string& path, const std::string& identifier, const std::string& executable) {
        folder.write("Notes.app/Contents/" + path + "/Contents/Info.plist",
                     plist(text("CFBundleIdentifier", identifier) + text("CFBundleExecutable", executable)));
    };
    bundle("PlugIns/Share.appex", "com.example.notes.share", "Share sheet");
    // An app from another developer may carry Apple's parts, whose identifiers must not be taken
    // for its own. Neither this service nor the framework below adds an identifier or an
    // executable name.
    bundle("XPCServices/Apple.xpc", "com.apple.service", "Helper");
    bundle("Frameworks/Kit.framework", "org.framework.kit", "Kit");
    folder.write("Notes.app/Contents/PlugIns/Torn.appex/Contents/Info.plist", "bplist00 and then nothing");
    writeProgram(folder, "Notes.app/Contents/MacOS/Notes", "com.example.notes", {"group.com.example"});
    // Signed under a plain word without a dot, so it counts as an executable name but not as an
    // identifier.
    writeProgram(folder, "Notes.app/Contents/MacOS/rclone", "rclone");
    writeProgram(folder, "Notes.app/Contents/Helpers/sync", "org.example.sync");
    // Has no signature, and its name doesn't appear in the profile either.
    folder.write("Notes.app/Contents/MacOS/unsigned", "#!/bin/sh");
    folder.write("Notes.app/Contents/Info.plist", plist(text("CFBundleExecutable", "Notes")));

    InstalledApp app{.url = folder / "Notes.app",
                     .bundleIdentifier = "com.example.notes",
                     .name = "Notes",
                     .executableName = "Notes"};
    const auto profile = AppProfile::of(app);
    EXPECT_THAT(profile.identifiers,
                UnorderedElementsAre("com.example.notes", "com.example.notes.share", "org.example.sync"));
    // The other identifiers may come in any order, but the app's own comes first.
    EXPECT_EQ(profile.identifiers.front(), "com.example.notes");
    EXPECT_THAT(profile.executableNames, UnorderedElementsAre("Notes", "Share sheet", "rclone", "sync"));
    EXPECT_THAT(profile.appGroups, ElementsAre("group.com.example"));

    // Once the app itself is Apple's, the Apple identifiers inside it do belong to it.
    app.bundleIdentifier = "com.apple.notes";
    EXPECT_THAT(AppProfile::of(app).identifiers, testing::Contains("com.apple.service"));
}

TEST(AppProfile, RecognisesNamesThatTellAnApp) {
    // A key is the name in lower case without spaces. "Go" and "Data" give none, while three
    // Japanese characters are enough.
    const std::pair<std::string, std::optional<std::string>> cases[] = {
        {"Photo Editor Pro 2", "photoeditorpro2"}, {"Go", {}},           {"Data", {}},
        {"Apple Tree Notes", "appletreenotes"},    {"日本語", "日本語"},
    };
    for (const auto& [name, key] : cases)
        EXPECT_EQ(AppProfile::nameKey(name), key) << name;
    // The same name written with a composed or a combining accent must give one key, or equal
    // names wouldn't match.
    EXPECT_EQ(AppProfile::nameKey("Caf\u00e9 Noir"), AppProfile::nameKey("Cafe\u0301 Noir"));
}

TEST(LibrarySnapshot, ReadsWhatMatchingNeeds) {
    TempFolder disk;
    // A single string for the associated identifiers is read as a list of one.
    disk.write("home/Library/LaunchAgents/a.plist",
               plist("<key>ProgramArguments</key><array><string>/bin/a</string></array>" +
                     text("AssociatedBundleIdentifiers", "com.example.a")));
    disk.write("home/Library/LaunchAgents/torn.plist", "<plist><dict>");
    disk.write("home/Library/LaunchAgents/notes.txt", "");
    disk.write("home/Library/LaunchAgents/.hidden.plist", "");
    disk.write("root/Library/QuickLook/A.qlgenerator/Contents/Info.plist",
               plist(text("CFBundleIdentifier", "com.example.ql")));
    disk.write("root/var/db/receipts/p.plist", plist(text("InstallPrefixPath", "Applications/A.app")));
    disk.write("root/var/db/receipts/p.bom", "");
    // A file where a folder is expected makes the location unreadable. The many locations that
    // don't exist are passed over silently.
    disk.write("home/Library/Caches", "no folder");

    const auto locations = RelatedLocations::all(disk / "home", disk / "root");
    // Changes with each location that is added or taken away, so this number has to be kept in
    // step.
    EXPECT_EQ(locations.size(), 47);
    const auto snapshot = LibrarySnapshot::read(locations);
    EXPECT_THAT(snapshot.unreadable, ElementsAre(disk / "home/Library/Caches"));
    ASSERT_EQ(snapshot.listings.size(), 3);
    const auto& jobs = snapshot.listings[0];
    EXPECT_THAT(jobs.entries, ElementsAre("a.plist", "notes.txt", "torn.plist"));
    // The torn job is kept with empty details, and the text file is listed as an entry without
    // any.
    EXPECT_THAT(jobs.launchd, UnorderedElementsAre(std::pair("a.plist", LaunchdInfo{"/bin/a", {"com.example.a"}}),
                                                   std::pair("torn.plist", LaunchdInfo{})));
    EXPECT_EQ(snapshot.listings[1].bundleIdentifiers.at("A.qlgenerator"), "com.example.ql");
    EXPECT_TRUE(snapshot.listings[2].location.isSystem);
    // The path is kept as the receipt has it, without a leading slash. The .bom file beside it
    // gives none.
    EXPECT_THAT(snapshot.listings[2].installPaths, ElementsAre(std::pair("p.plist", "Applications/A.app")));
}

} // namespace
} // namespace norvale
