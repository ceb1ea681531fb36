/*
 * Checks the rules that decide from a path, and partly from what lies there, whether an item may
 * be removed. Tables pair a path with the expected answer: UserFileRules for files found by a
 * search, appDataLock for the libraries of apps, and SpaceLensLocks for items of any kind, with
 * the reason why one stays. Where flags, links or the kind of item matter, the tests first make
 * them in a temporary home. Other paths are judged without existing.
 */
#include <SafeDelete/AppDataLock.h>
#include <SafeDelete/SpaceLensLock.h>
#include <SafeDelete/UserFileRules.h>

#include <Data/CaseNames.h>
#include <Files/Attributes.h>

#include "Support/TempFolder.h"

#include <gtest/gtest.h>

using namespace norvale;

namespace {

// A failed assertion here leaves this function only, and the calling test goes on.
void hide(const std::string& path) { ASSERT_TRUE(mac::setExtraAttributes(path, {.flags = mac::FileFlags::hidden})); }

} // namespace

TEST(UserFileRules, onlyOrdinaryFilesMayGo) {
    TempFolder home;
    const struct {
        const char* path;
        // mayReturn follows mayGo unless a row gives it. Three rows do: a search from the home
        // folder must pass over these files, but canRemove is told of no search root and accepts
        // them.
        bool mayGo, mayReturn = mayGo;
    } cases[] = {
        {"film.mov", true},
        {"Documents/report.pdf", true},
        {"Library/Caches/x", false},
        {".hidden", false},
        // A search of the folder itself finds these.
        {"Projects/.git/config", false, true},
        {"Projects/node_modules/tool/a.js", false, true},
        {"Tool.app/Contents/a", false},
        {"secret/x", false, true},
        {"notes.SQLite", false},
        {"store.db-wal", false},
        {"Music/Music/Media.localized/x.m4a", false},
        {"Music/Media/x.mp3", true},
        {"cloud.mov", false},
    };
    for (const auto& test : cases)
        home.write(test.path, "x");
    // The flag is on the folder alone, and "secret/x" is protected through it.
    hide(home / "secret");
    // A dataless file has its content elsewhere and not on this disk.
    ASSERT_TRUE(mac::setExtraAttributes(home / "cloud.mov", {.flags = mac::FileFlags::dataless}));
    for (const auto& [path, mayGo, mayReturn] : cases) {
        EXPECT_EQ(!UserFileRules::isProtected(home / path, {home.path()}, home.path(), {}), mayGo) << path;
        EXPECT_EQ(UserFileRules::canRemove(home / path, home.path()), mayReturn) << path;
    }
    // The target may go, as the table says, but a link to it may not.
    std::filesystem::create_symlink("film.mov", home / "link.mov");
    EXPECT_TRUE(UserFileRules::isProtected(home / "link.mov", {home.path()}, home.path(), {}));
    EXPECT_TRUE(UserFileRules::isProtected(home / "Documents", {home.path()}, home.path(), {}));
    // Without a search root nothing counts as found, so even an ordinary file is protected.
    EXPECT_TRUE(UserFileRules::isProtected(home / "film.mov", {}, home.path(), {}));
    // Naming a folder as the root doesn't open places outside the home folder.
    EXPECT_TRUE(UserFileRules::isProtected("/etc/passwd", {"/etc"}, home.path(), {}));
}

// These files don't exist, so the path has to be enough. ".AVD" shows that case doesn't matter,
// and "Music/Media" that a folder's name alone makes no library.
TEST(AppDataLock, coversAppsLibraries) {
    const std::pair<const char*, std::optional<AppDataLock>> cases[] = {
        {"/Users/a/Music/Music/Media.localized/x.m4a", AppDataLock::music},
        {"/Users/a/Movies/TV/Media.localized/x.mov", AppDataLock::tv},
        {"/Users/a/Music/iTunes/iTunes Media/x", AppDataLock::music},
        {"/Users/a/Music/Media/x.mp3", std::nullopt},
        {"/Users/a/.android/avd/Pixel_7.AVD/disk.img", AppDataLock::androidEmulator},
        {"/Users/a/sdk/system-images/x", AppDataLock::androidSystemImage},
    };
    for (auto [path, lock] : cases)
        EXPECT_EQ(appDataLock(path), lock) << path;
}

TEST(SpaceLensLock, tellsWhyAnItemStays) {
    TempFolder home;
    for (const char* file : {"Documents/report.pdf", "Projects/.git/config", "data/app.sqlite", "secret/x",
                             "Pictures/P.photoslibrary/a.jpg", "Applications/Tool.app/Contents/Info.plist"})
        home.write(file, "x");
    hide(home / "secret");
    // The name ends like the journal file of an SQLite database, but a folder is no database.
    home.makeFolder("travel-journal");
    std::filesystem::create_symlink("Documents", home / "link");

    using enum SpaceLensLock;
    // Several reasons can fit one path, and these rows fix which is told: a file inside an
    // application is reported as inside a package, not as part of an application.
    const std::pair<std::string, std::optional<SpaceLensLock>> cases[] = {
        {home.path(), standardFolder},
        {home / "Documents", standardFolder},
        {home / "Documents/report.pdf", std::nullopt},
        {home / "Projects", std::nullopt},
        {home / "Library/Caches/x", library},
        {home / ".zshrc", hidden},
        {home / "Projects/.git/config", hidden},
        {home / "secret/x", hidden},
        {home / "Pictures/P.photoslibrary", appLibrary},
        {home / "Pictures/P.photoslibrary/a.jpg", insidePackage},
        {home / "Applications/Tool.app", application},
        {home / "Applications/Tool.app/Contents/Info.plist", insidePackage},
        {home / "link", notRegular},
        {home / "data/app.sqlite", database},
        {home / "travel-journal", std::nullopt}, // a folder
        {home / "gone.sqlite", std::nullopt},
        {"/Volumes/Backup", diskRoot},
        {"/Volumes/Backup/Backups.backupdb/x", timeMachine},
        {"/Volumes/Data/disk.sparsebundle", timeMachine},
        {"/Volumes/Data/Movies/film.mov", std::nullopt},
        {"/", outsideUserArea},
        {"/Applications/Tool.app", outsideUserArea},
    };
    for (const auto& [path, lock] : cases) {
        auto found = SpaceLensLocks::lock(path, home.path());
        // The case name goes into the message to make a wrong answer readable.
        EXPECT_EQ(found, lock) << path << (found ? mac::caseName(*found) : "");
    }
    // With the home folder on another disk, it and the folder above it are still standard folders.
    // Judged by the disk alone they would be ordinary items.
    for (auto path : {"/Volumes/Data/Users", "/Volumes/Data/Users/me"})
        EXPECT_EQ(SpaceLensLocks::lock(path, "/Volumes/Data/Users/me"), standardFolder) << path;
    EXPECT_EQ(message(diskRoot), "The whole disk can't be removed.");
    // For an item outside the home folder, the request's root is the disk it lies on.
    EXPECT_EQ(SpaceLensRoots::requestRoot("/Volumes/Data/Movies/film.mov", home.path()), "/Volumes/Data");
}

// lock() goes by the path as written, and allowsRemoval() also by where the path leads. Through
// the link, the first finds no reason to refuse and the second refuses.
TEST(SpaceLensLock, removalIsOfferedWhereItemsReallyLie) {
    TempFolder home, elsewhere;
    home.write("Projects/a", "x");
    elsewhere.write("a", "x");
    EXPECT_TRUE(SpaceLensLocks::allowsRemoval(home / "Projects/a", home.path()));
    std::filesystem::create_directory_symlink(elsewhere.path(), home / "Documents");
    EXPECT_FALSE(SpaceLensLocks::lock(home / "Documents/a", home.path()));
    EXPECT_FALSE(SpaceLensLocks::allowsRemoval(home / "Documents/a", home.path()));
}
