/*
 * Checks how app tiles are read from the Dock's list, taken out and put back. The list is real
 * settings data under a test home, while the restart of the Dock is replaced by FakeDock, which
 * succeeds, fails or changes the list as a test asks. The fixture stores the list and then reads
 * the tiles from it; the tests pass these to remove() and putBack() and compare both the answers
 * and the stored entries.
 */
#include <UninstallerKit/DockPreferences.h>
#include <UninstallerKit/Log.h>
#include <UninstallerKit/UninstallDock.h>

#include <Services/Settings.h>

#include "Support/TestHome.h"

#include <gmock/gmock.h>

namespace norvale {
namespace {

using mac::PropertyList;
using testing::ElementsAre;
using testing::IsEmpty;

/// The real list, and a Dock that restarts as it is told.
struct FakeDock : DockPreferences {
    // Only the restart is replaced; the reading of tiles is inherited.
    FakeDock() : DockPreferences(501, Launchctl(Log::uninstaller)) {}
    // One answer for each restart, and the last one stays for all that follow: {false} fails every
    // time. It must not be empty.
    std::vector<bool> restarts{true};
    std::function<void()> whenRestarted = [] {};
    bool restartDock() override {
        bool works = restarts.front();
        if (restarts.size() > 1) restarts.erase(restarts.begin());
        // Runs after a failed restart too, and before the caller learns the outcome, so a test can
        // change the list as the Dock would.
        whenRestarted();
        return works;
    }
};

// A guid of 0 leaves the key out, and so does a null label. The key "kept" means nothing to the
// tests but shows, when whole entries are compared, that unknown data survives.
PropertyList entry(std::int64_t guid, const std::string& url, const char* label = nullptr) {
    PropertyList::Dictionary data{{"file-data", PropertyList::Dictionary{{"_CFURLString", url}}}};
    if (label) data.insert_or_assign("file-label", label);
    PropertyList::Dictionary entry{{"tile-data", std::move(data)}, {"kept", "as it was"}};
    if (guid > 0) entry.insert_or_assign("GUID", guid);
    return entry;
}

class UninstallDockTest : public testing::Test {
protected:
    // The list has to be stored before the tiles are read. The paths are asked for in another
    // order than the Dock's, and one has a slash at the end.
    UninstallDockTest() {
        settings.setValue("persistent-apps", list);
        tiles = editor->tiles({"/Applications/Second.app/", "/Applications/First One.app"});
    }

    std::vector<DockTile> remove(std::vector<DockTile> some) { return mac::runToEnd(dock.remove(std::move(some))); }
    std::vector<std::string> putBack(std::vector<DockTile> some) {
        return mac::runToEnd(dock.putBack(std::move(some)));
    }
    PropertyList stored() const { return settings.value("persistent-apps").value(); }

    TestHome home;
    mac::Settings settings = mac::Settings::of("com.apple.dock");
    // Second is there twice: once as a plain path with a GUID, once as a file URL without one.
    // Neither has a label.
    const PropertyList::Array list{
        entry(1, "file:///Applications/First%20One.app/", "First"),
        entry(2, "/Applications/Second.app"),
        entry(0, "file:///Applications/Second.app/"),
        entry(4, "file:///Applications/Third.app", "Third"),
    };
    std::shared_ptr<FakeDock> editor = std::make_shared<FakeDock>();
    UninstallDock dock{editor};
    std::vector<DockTile> tiles;
};

TEST_F(UninstallDockTest, TakesAppsOutAndPutsThemBackInPlace) {
    // Tiles come in the order of the list, with positions counted from 0. Second gets its label
    // from the file name, and its entry without a GUID yields no tile.
    EXPECT_THAT(tiles, ElementsAre(DockTile{1, 0, "/Applications/First One.app", "First"},
                                   DockTile{2, 1, "/Applications/Second.app", "Second"}));
    EXPECT_EQ(DockPreferences::readTiles(home.path(), {"/Applications/Second.app"}), std::vector{tiles[1]});
    EXPECT_EQ(remove(tiles), tiles);
    // The entry without a GUID was no tile, so it stays.
    EXPECT_EQ(stored(), (PropertyList::Array{list[2], list[3]}));

    // Two entries are left at this point. First and Last are added, which makes four; Second
    // counts as put back because its other entry is still there. Position 99 is far beyond the end
    // and does no harm.
    EXPECT_THAT(putBack({tiles[1], tiles[0], {9, 99, "/Applications/Last.app", "Last"}}),
                ElementsAre("Second", "First", "Last"));
    auto entries = *stored().array();
    ASSERT_EQ(entries.size(), 4u) << "Second has a tile already";
    EXPECT_EQ(entries[0].find("tile-data")->find("file-data")->text("_CFURLString"),
              "file:///Applications/First%20One.app/");
    EXPECT_EQ(entries[1], list[2]);
}

TEST_F(UninstallDockTest, KnowsANameInBothSpellings) {
    // The list has "é" as one character, the tile below as "e" with a combining accent. Both mean
    // the same file.
    settings.setValue("persistent-apps", PropertyList::Array{entry(1, "file:///Applications/Caf%C3%A9.app/")});
    EXPECT_THAT(putBack({{1, 0, "/Applications/Cafe\u0301.app", "Café"}}), ElementsAre("Café"));
}

TEST_F(UninstallDockTest, TriesTwiceWhenTheDockBringsATileBack) {
    // Only the first restart writes a tile back, in place of the whole list. The second attempt
    // takes that one out, which is why the list ends up empty.
    editor->whenRestarted = [this, isFirst = true]() mutable {
        if (std::exchange(isFirst, false)) settings.setValue("persistent-apps", PropertyList::Array{list[1]});
    };
    EXPECT_EQ(remove(tiles), tiles);
    EXPECT_EQ(stored(), PropertyList::Array());
}

TEST_F(UninstallDockTest, SaysWhatStays) {
    editor->restarts = {false};
    // With no restart that works, no tile is reported as removed or put back.
    EXPECT_THAT(remove(tiles), IsEmpty());
    EXPECT_THAT(putBack(tiles), IsEmpty());

    editor->restarts = {true};
    // A string where an array belongs.
    settings.setValue("persistent-apps", "no list");
    EXPECT_THAT(editor->tiles({"/Applications/Second.app"}), IsEmpty());
    EXPECT_THAT(remove(tiles), IsEmpty());
    EXPECT_EQ(stored(), PropertyList("no list")) << "what can't be read isn't replaced";
}

} // namespace
} // namespace norvale
