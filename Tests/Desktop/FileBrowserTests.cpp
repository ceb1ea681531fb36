/*
 * Checks where a FileBrowser stands after a step. Making a folder moves into it with nothing
 * selected, ready for a file to be saved there.
 */
#include <Desktop/FileBrowser.h>
#include <Support/TempFolder.h>

#include <gtest/gtest.h>

namespace mac {
namespace {

TEST(FileBrowser, AFileIsSavedInTheFolderThatWasJustMadeForIt) {
    TempFolder documents;
    FileBrowser browser(documents.path());
    ASSERT_TRUE(browser.createFolder("Tables"));
    EXPECT_EQ(browser.folder.get(), documents / "Tables");
    EXPECT_TRUE(browser.selection->empty());
}

TEST(FileBrowser, TheStartupDiskShowsNothingOfTheSystemBelowAndCanStillBeChosen) {
    FileBrowser browser("/usr");
    // /usr is not listed in its parent, so the browser goes to / and selects nothing.
    browser.reveal("/usr");
    EXPECT_EQ(browser.folder.get(), "/");
    EXPECT_EQ(browser.item("/usr"), nullptr);
    EXPECT_TRUE(browser.selection->empty());
}

} // namespace
} // namespace mac
