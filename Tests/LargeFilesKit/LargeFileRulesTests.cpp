/*
 * Checks which folders a search enters and which files it reports, judged by name, path and file
 * flags. Most cases are plain strings; the first test needs real folders because it resolves a
 * link.
 */
#include <LargeFilesKit/LargeFileRules.h>

#include <Files/Attributes.h>
#include <Support/TempFolder.h>
#include <filesystem>
#include <gmock/gmock.h>

namespace norvale {
namespace {

using testing::UnorderedElementsAre;

TEST(LargeFileRules, ExcludesTheLibraryOfTheRealHome) {
    TempFolder folder;
    auto home = folder.makeFolder("ann");
    std::filesystem::create_directory_symlink(home, folder / "link");
    // A trailing slash must not end up doubled in the path, since excluded paths are compared as
    // text.
    EXPECT_THAT(LargeFileRules(home + "/").excludedPaths(), UnorderedElementsAre(home + "/Library"));
    EXPECT_THAT(LargeFileRules(folder / "link").excludedPaths(), UnorderedElementsAre(home + "/Library"));
    EXPECT_THAT(LargeFileRules("/").excludedPaths(), UnorderedElementsAre("/Library"));
}

TEST(LargeFileRules, StaysOutOfWhatIsNotTheUsersOwn) {
    LargeFileRules rules("/Users/ann");
    auto enters = [&](std::string name, std::uint32_t flags = 0) {
        return rules.shouldDescend(name, "/Users/ann/" + name, flags);
    };
    // Names are compared exactly: Node_Modules is entered, node_modules is not.
    for (auto name : {"Documents", "Node_Modules", "Notes 2.0"})
        EXPECT_TRUE(enters(name)) << name;
    for (auto name : {".git", "node_modules", "Backups.backupdb", "Tool.app", "Library"})
        EXPECT_FALSE(enters(name)) << name;
    EXPECT_FALSE(enters("Documents", mac::FileFlags::hidden));
    // Library is kept out by its full path below the home, not by its name.
    EXPECT_TRUE(rules.shouldDescend("Library", "/Library", 0));

    auto reports = [&](auto name, std::uint32_t flags = 0) { return rules.shouldInclude(name, "", flags); };
    // A database ending counts at the end of the name alone, so x.sqlite.bak is reported; Data.DB
    // shows that case is ignored here.
    for (auto name : {"Film.mov", "x.sqlite.bak", "db"})
        EXPECT_TRUE(reports(name)) << name;
    for (auto name : {".Film.mov", "store.sqlite", "store.sqlite-wal", "Data.DB", "x.db-journal"})
        EXPECT_FALSE(reports(name)) << name;
    EXPECT_FALSE(reports("Film.mov", mac::FileFlags::hidden));
}

} // namespace
} // namespace norvale
