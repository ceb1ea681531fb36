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

} // namespace
} // namespace mac
