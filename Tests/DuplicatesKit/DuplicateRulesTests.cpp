/*
 * Asks the rules about names in a temporary home, and the lock about plain path strings, to pin
 * down which folders and files a search for duplicates must leave alone.
 */
#include <DuplicatesKit/DuplicateLock.h>
#include <DuplicatesKit/DuplicateRules.h>

#include <Files/Path.h>
#include <Support/TempFolder.h>
#include <gtest/gtest.h>

namespace norvale {
namespace {

TEST(DuplicateRules, StayOutOfWorkingTreesAndPrograms) {
    TempFolder home;
    DuplicateRules rules(home.path());
    auto enters = [&](auto name) { return rules.shouldDescend(name, home.makeFolder(name), 0); };
    home.makeFolder("Project/.git");
    // A submodule has a file named .git where a checkout has a folder; either one must keep the
    // search out.
    home.write("Submodule/.git", "gitdir: elsewhere");
    for (auto name : {"Project", "Submodule", "drive_c", "Library", "bin", "Assets.xcassets"})
        EXPECT_FALSE(enters(name)) << name;
    for (auto name : {"Photos", "Drive_C"})
        EXPECT_TRUE(enters(name)) << name;

    for (auto name : {"setup.EXE", "libz.dylib", "libz.so.1.2", ".photo.jpg", "photos.sqlite"})
        EXPECT_FALSE(rules.shouldInclude(name, "", 0)) << name;
    // Near misses: "so" has no dot before it, and in notes.so.9a the part after .so is not a plain
    // number.
    for (auto name : {"photo.jpg", "so", "notes.so.9a", "film.9"})
        EXPECT_TRUE(rules.shouldInclude(name, "", 0)) << name;
}

TEST(DuplicateLock, NamesTheAppWhoseDataItIs) {
    auto lock = [](auto path) { return DuplicateLock::resolve(path); };
    // This path holds both a music library and CapCut/User Data; the music library wins.
    EXPECT_EQ(lock("/Users/ann/Music/Music/Media/CapCut/User Data/a.mp3")->appData, AppDataLock::music);
    EXPECT_TRUE(lock("/Users/ann/Movies/CapCut/User Data/a.mp4")->isCapCut());
    EXPECT_FALSE(lock("/Users/ann/Movies/capcut/user data/a.mp4"));
}

} // namespace
} // namespace norvale
