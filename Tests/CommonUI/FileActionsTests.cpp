/*
 * Checks the folder text shown for a file and the copying of paths to the pasteboard, which is
 * shared and gets overwritten.
 */
#include <CommonUI/FileActions.h>

#include <Services/Pasteboard.h>
#include <gtest/gtest.h>

using namespace norvale;

TEST(FileActionsTest, ShowsFoldersWithinTheHomeFolderAsASteps) {
    struct {
        // The home folder is matched by whole names, so "/Users/annex" is outside "/Users/ann" and
        // keeps its full path.
        std::string path, home, text;
    } cases[] = {
        {"/Users/ann/Documents/Work/report.pdf", "/Users/ann/", "Documents › Work"},
        {"/Users/ann/report.pdf", "/Users/ann", ""},
        {"/Users/annex/Work/report.pdf", "/Users/ann", "/Users/annex/Work"},
        {"/Volumes/Backup/report.pdf", "/Users/ann", "/Volumes/Backup"},
        {"/Users/ann/report.pdf", "/", "Users › ann"},
        {"/report.pdf", "/", ""},
    };
    for (const auto& test : cases)
        EXPECT_EQ(FileActions::folderBreadcrumb(test.path, test.home), test.text) << test.path;
}

TEST(FileActionsTest, CopiesPathsInOrder) {
    FileActions::copyPaths({"/b", "/a"});
    // Sorted, not in the order given.
    EXPECT_EQ(mac::Pasteboard::general().text(), "/a\n/b");
    FileActions::copyPaths({});
    EXPECT_EQ(mac::Pasteboard::general().text(), "");
}
