/*
 * Runs the finder over awkward folders with a small set of rules and checks both the files found
 * and the counts of what was passed over. Rules see a directory before it is entered and a file
 * before it is listed; size, dataless state and privacy are handled by the finder itself. A last
 * test reads the date of last use from a single file.
 */
#include "AwkwardTree.h"

#include <FileScanKit/FileFinder.h>
#include <FileScanKit/SpotlightDates.h>
#include <gmock/gmock.h>
#include <gtest/gtest.h>

namespace norvale {
namespace {

using testing::UnorderedElementsAre;

// Refuses folders by name or flag but files by name alone, so the two counts of exclusions can be
// told apart.
struct VisibleFiles : FindRules {
    bool shouldDescend(std::string_view name, const std::string&, std::uint32_t flags) const override {
        return !name.starts_with('.') && !(flags & mac::FileFlags::hidden);
    }
    bool shouldInclude(std::string_view name, const std::string&, std::uint32_t) const override {
        return !name.ends_with(".part");
    }
};

FileFinder finder(FindOptions options) { return {std::move(options), std::make_shared<VisibleFiles>()}; }

std::vector<std::string> paths(const FindReport& report) {
    std::vector<std::string> paths;
    for (const auto& file : report.files)
        paths.push_back(file.path);
    return paths;
}

TEST(FileFinder, FindsFilesOfASizeThatTheRulesAccept) {
    AwkwardTree tree;
    // This and the next two files are large enough to be found, so nothing but the rules can keep
    // them out.
    tree.write("big/film.part", std::string(50'000, 'p'));
    tree.write(".cache/film", std::string(50'000, 'p'));
    tree.write("hidden/film", std::string(50'000, 'p'));
    ASSERT_TRUE(mac::setExtraAttributes(tree / "hidden", {.flags = mac::FileFlags::hidden}));

    // The root is reached through a link, yet the paths found must begin with the plain path of
    // the tree.
    auto report = finder({.minimumAllocatedSize = 16'000}).find(tree / "link/..");
    ASSERT_TRUE(report);
    auto broken = tree / AwkwardTree::brokenName + "/" + AwkwardTree::brokenName;
    EXPECT_THAT(paths(*report),
                UnorderedElementsAre(tree / "big/data", tree / "big/deep/again", tree / "other/third", broken));
    EXPECT_EQ(report->excludedFiles, 1);
    // These are .cache, refused for its name, and hidden, refused for its flag.
    EXPECT_EQ(report->excludedDirectories, 2);
    // Files too small or refused count as well: three names of big/data, text, sparse, the two bad
    // names and film.part.
    EXPECT_EQ(report->filesScanned, 8); // no links, no pipe, nothing of the excluded folders

    auto& file = *std::ranges::find(report->files, tree / "other/third", &FoundFile::path);
    auto status = *mac::fileStatus(file.path);
    EXPECT_EQ(file, (FoundFile{.path = file.path,
                               .logicalSize = 300'000,
                               .allocatedSize = status.allocatedSize,
                               .linkCount = 3,
                               .fileID = status.fileID,
                               .creationDate = status.created,
                               .modificationDate = status.modified,
                               .accessDate = status.accessed}));
}

TEST(FileFinder, CountsWhatItLeavesOut) {
    TempFolder folder;
    for (auto name : {"cloud.mov", "small.mov"}) {
        auto path = folder.write(name, "");
        // Without the std::string two pointers would be compared instead of the letters.
        std::filesystem::resize_file(path, name == std::string("cloud.mov") ? 5'000'000 : 10);
        ASSERT_TRUE(mac::setExtraAttributes(path, {.flags = mac::FileFlags::dataless}));
    }
    folder.makeFolder("cloud");
    ASSERT_TRUE(mac::setExtraAttributes(folder / "cloud", {.flags = mac::FileFlags::dataless}));
    for (auto name : {"Desktop/a", "Desktop2/a", "Documents/a"})
        folder.write(name, "text");

    FindOptions options{.minimumAllocatedSize = 1};
    // The root itself is on the list and is searched all the same. Desktop2 shows that whole names
    // are compared, not beginnings, and the note names the folders in sorted order although they
    // are passed in another.
    options.privacyProtectedPaths = {folder / "Documents", folder / "Desktop", folder.path()};
    auto report = finder(options).find(folder.path());
    EXPECT_THAT(paths(*report), UnorderedElementsAre(folder / "Desktop2/a"));
    // Both dataless files count, the one of 10 bytes as well as the large one.
    EXPECT_EQ(report->skippedDatalessFiles, 2);
    EXPECT_EQ(report->skippedDatalessDirectories, 1);
    EXPECT_EQ(report->privacyNote(), "Not searched (macOS privacy, no Full Disk Access): " + folder / "Desktop" + ", " +
                                         (folder / "Documents"));
    EXPECT_EQ(FindReport().privacyNote(), std::nullopt);
}

TEST(FileFinder, FailsOnlyForTheRoot) {
    TempFolder folder;
    // Zero workers could never finish, so the count is raised to one. The empty root still counts
    // as one directory scanned.
    auto report = finder({.minimumAllocatedSize = 0, .workerCount = 0}).find(folder.path());
    EXPECT_EQ(report->directoriesScanned, 1);
    EXPECT_EQ(report->workerCount, 1);
    auto missing = finder({.minimumAllocatedSize = 0}).find(folder / "missing");
    // A root that cannot be read makes the whole search fail, with its path and the system's code
    // in the error.
    EXPECT_EQ(missing.error(), FileScanError::cannotReadRoot(folder / "missing", 2));
}

TEST(SpotlightDates, AreMissingUntilAFileWasUsed) {
    TempFolder folder;
    auto path = folder.write("file", "");
    EXPECT_EQ(SpotlightDates::lastUsedDate(path), std::nullopt);
    // Sets the date on the file itself, so the test need not wait for the system to notice a use.
    ASSERT_TRUE(mac::setExtraAttributes(path, {.lastUsed = mac::fileDate(5, 0)}));
    EXPECT_EQ(SpotlightDates::lastUsedDate(path), mac::fileDate(5, 0));
}

} // namespace
} // namespace norvale
