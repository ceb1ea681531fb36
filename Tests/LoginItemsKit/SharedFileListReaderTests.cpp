/*
 * Checks the reader of the open-at-login list in a test home, with real app folders for its
 * entries. add and remove go by path, while entriesOf yields the numbers that removeEntries takes.
 */
#include <LoginItemsKit/SharedFileListReader.h>

#include <Services/SharedFileList.h>

#include "Support/TestHome.h"

#include <gmock/gmock.h>

namespace norvale {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

struct SharedFileListReaderTest : testing::Test {
    TestHome home;
    SharedFileListReader list;
    const std::string app = home.makeFolder("Foo.app"), helper = home.makeFolder("Foo.app/Contents/Helper.app"),
                      other = home.makeFolder("Foo.app2");
};

TEST_F(SharedFileListReaderTest, KeepsEachAppOnce) {
    EXPECT_TRUE(list.add(app));
    EXPECT_TRUE(list.add(app + "/"));
    EXPECT_THAT(*list.entries(), ElementsAre(OpenAtLoginEntry{"Foo", app}));
    // Goes around the reader's check for duplicates, so the app is listed twice and remove has to
    // take out both.
    mac::SharedFileList::create(mac::SharedFileList::Kind::sessionLoginItems)->append(app); // someone else adds it
    EXPECT_TRUE(list.remove(app));
    EXPECT_THAT(*list.entries(), IsEmpty());
}

TEST_F(SharedFileListReaderTest, KnowsTheEntriesOfAnApp) {
    // The order gives the entries their numbers: 1 for Foo.app2, 2 for the helper, 3 for the app.
    // Foo.app2 begins with the same text as Foo.app but isn't inside it, so a plain comparison of
    // prefixes would wrongly match it.
    for (const auto& path : {other, helper, app})
        list.addEntry(path);
    EXPECT_THAT(*list.entriesOf(app), ElementsAre(OpenAtLoginAppEntry{2, helper}, OpenAtLoginAppEntry{3, app}));
    EXPECT_EQ(list.removeEntries({{2}, {3}, {77}}), 3u) << "what isn't listed is gone, too";
    EXPECT_THAT(*list.entries(), ElementsAre(OpenAtLoginEntry{"Foo", other}));
    EXPECT_EQ(list.removeEntries({}), 0u);
}

TEST_F(SharedFileListReaderTest, KeepsEntriesWhoseAppIsGone) {
    list.add(app);
    std::filesystem::remove_all(app);
    // The entry stays without a path, so looking it up by path finds nothing.
    EXPECT_THAT(*list.entries(), ElementsAre(OpenAtLoginEntry{"Foo", std::nullopt}));
    EXPECT_THAT(*list.entriesOf(app), IsEmpty());
}

} // namespace
} // namespace norvale
