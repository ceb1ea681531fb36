/*
 * Drives the uninstaller section through a Screen by pressing its buttons and reading its texts,
 * on the files of a test home. The fixture lays out a few apps and their files; its tests scan
 * first, then press their way on and check both the screen and the disk. Screen and session share
 * their state, so a test may also set a selection in the session and let the screen settle. Work
 * goes on in tasks, which is why results are awaited by running the main queue. The last two tests
 * show single views, without a scan.
 */
#include <UninstallerUI/UninstallerRootView.h>

#include <CommonUI/ByteText.h>
#include <CommonUI/ModulePaletteStyle.h>
#include <Support/TestHome.h>
#include <UninstallerUI/Notes.h>
#include <UninstallerUI/UninstallResultView.h>
#include <Views/Screen.h>
#include <Views/ViewTree.h>

#include <gmock/gmock.h>

namespace norvale {
namespace {

// The apps here are told apart by this identifier alone, so two bundles with the same one count as
// copies of one app.
std::string plist(const std::string& identifier) {
    return "<plist><dict><key>CFBundleIdentifier</key><string>" + identifier + "</string></dict></plist>";
}

/// The section as its user sees it.
struct UninstallerScreenTest : testing::Test {
    // The order of these members matters: the session is built from the access store and the
    // screen's view from the session, and they are destroyed in reverse.
    TestHome home;
    AccessStore access{Edition::direct};
    UninstallerSession session{access};
    Screen screen{View(UninstallerRootView{session}).modifier(ModuleScreen{ModulePalette::uninstaller})};

    UninstallerScreenTest() {
        home.makeFolder(".Trash");
        // Set before any scan, so that the search covers the test home and not the Mac that runs
        // the tests.
        session.scan.findKnownApps = [this] { return mac::KnownApplications::findIn({home.path()}); };
        // Notes and Twin share an identifier, so the preferences file belongs to both and stays
        // while one of them does. The cache called Notes goes with Notes alone, and org.gone.tool
        // has no app, which makes it the leftover.
        home.write("Applications/Notes.app/Contents/Info.plist", plist("com.example.notes"));
        home.write("Applications/Twin.app/Contents/Info.plist", plist("com.example.notes"));
        home.write("Applications/Other.app/Contents/Info.plist", plist("com.example.other"));
        home.write("Library/Preferences/com.example.notes.plist", "shared by two copies");
        home.write("Library/Caches/Notes/data", "x");
        home.write("Library/Caches/org.gone.tool/data", "x");
    }

    /// The tasks of a session need it until they end.
    ~UninstallerScreenTest() {
        // Waits in the destructor's body, while the members that the tasks use are still there.
        mac::MainQueue::runUntil([&] { return session.scan.leftoversReady() && !session.history.isRestoring(); });
    }

    bool waitFor(const std::string& text) {
        return mac::MainQueue::runUntil([&] { return screen.shows(text); });
    }
    void scan() {
        screen.settle();
        ASSERT_TRUE(screen.press("Scan"));
        ASSERT_TRUE(waitFor("Select apps to uninstall"));
        // The list of apps can show before the leftovers are ready, so this is a second wait.
        mac::MainQueue::runUntil([&] { return session.scan.leftoversReady(); });
        screen.settle();
    }
};

TEST_F(UninstallerScreenTest, LeadsThroughAnUninstallAndBack) {
    scan();
    EXPECT_TRUE(screen.shows("Select an App"));
    EXPECT_FALSE(screen.press("Uninstall…")) << "nothing is marked";
    ASSERT_TRUE(screen.press("Uninstall Notes"));
    ASSERT_TRUE(screen.press("Uninstall…"));
    ASSERT_TRUE(waitFor("Move 1 app to the Trash?"));
    // Taken from the session, so the text is compared with the sum of the choices and not with a
    // fixed number.
    const std::string size = ByteText::string(session.appChoices.bytes());
    EXPECT_TRUE(screen.shows("Notes, App and 1 related file, " + size)) << "screen readers leave out single words";
    // This is the preferences file: Twin uses it, too, and isn't marked.
    EXPECT_TRUE(screen.shows("1 related file stays because it can't be removed now."));
    // Escape declines the question but keeps the mark on Notes, so Uninstall… can be pressed again
    // below without marking it anew.
    screen.key(Key::escape);
    mac::MainQueue::runUntil([&] { return session.uninstall.stage() == UninstallStage::none; });
    EXPECT_TRUE(home.has("Applications/Notes.app"));

    ASSERT_TRUE(waitFor("Select an App"));
    ASSERT_TRUE(screen.press("Uninstall…"));
    ASSERT_TRUE(waitFor("Move to Trash"));
    ASSERT_TRUE(screen.press("Move to Trash"));
    ASSERT_TRUE(waitFor("Notes, Moved to Trash with 1 related file"));
    EXPECT_FALSE(home.has("Applications/Notes.app"));
    ASSERT_TRUE(screen.press("Put Back"));
    // Two items: the app and its cache folder.
    ASSERT_TRUE(waitFor("Put back 2 items to their original places."));
    EXPECT_FALSE(screen.shows("Put Back"));
    EXPECT_TRUE(home.has("Applications/Notes.app"));
    EXPECT_TRUE(screen.press("Done"));
    EXPECT_TRUE(waitFor("Select an App"));
}

TEST_F(UninstallerScreenTest, ShowsWhatStaysAndWhy) {
    scan();
    // Selecting in the session changes nothing on the screen until it settles.
    session.lists.selectedApps = UninstallerLists::Keys{home / "Applications/Notes.app"};
    screen.settle();
    EXPECT_TRUE(screen.shows("Notes.app"));
    EXPECT_TRUE(screen.shows("By Name"));
    // Files that stay are folded away until their heading is pressed.
    EXPECT_FALSE(screen.shows("com.example.notes.plist"));
    ASSERT_TRUE(screen.press("Stays on your Mac (1)"));
    screen.settle();
    EXPECT_TRUE(screen.shows("Also used by Twin. Select those apps too to remove it."));
    // With Twin marked as well, no app is left that needs the file. It leaves the group of those
    // that stay and gets a checkbox that can be pressed.
    ASSERT_TRUE(screen.press("Uninstall Twin"));
    screen.settle();
    EXPECT_FALSE(screen.shows("Stays on your Mac (1)"));
    EXPECT_TRUE(screen.press("com.example.notes.plist")) << "its checkbox";

    // The point lies 5 to the right of the name, at half its height: the menu must open beside the
    // text, too.
    const Rect name = screen.find("Notes.app")->frame;
    const Point besideIt{name.right() + 5, name.center().y};
    EXPECT_TRUE(screen.tree().contextMenu({.location = besideIt, .windowLocation = besideIt}));

    // Other has no files besides its bundle, which brings up the text for an empty list.
    session.lists.selectedApps = UninstallerLists::Keys{home / "Applications/Other.app"};
    Screen low(UninstallerRootView{session}, {780, 420});
    ASSERT_TRUE(low.shows("No related files found."));
    const double top = low.find("No related files found.")->frame.y;
    EXPECT_GE(top, low.find("Other.app")->frame.bottom()) << "it lies over nothing in a low window";
}

TEST_F(UninstallerScreenTest, RemovesLeftovers) {
    scan();
    ASSERT_TRUE(screen.press("Leftovers"));
    screen.settle();
    EXPECT_TRUE(screen.shows("Select a Leftover"));
    ASSERT_TRUE(screen.press("Remove org.gone.tool"));
    ASSERT_TRUE(screen.press("Remove…"));
    ASSERT_TRUE(waitFor("Move 1 leftover to the Trash?"));
    ASSERT_TRUE(screen.press("Move to Trash"));
    ASSERT_TRUE(waitFor("Moved to Trash"));
    EXPECT_FALSE(home.has("Library/Caches/org.gone.tool"));
    ASSERT_TRUE(screen.press("Done"));
    ASSERT_TRUE(waitFor("No Leftovers"));

    ASSERT_TRUE(screen.press("Recently Uninstalled"));
    ASSERT_TRUE(waitFor("Leftovers: org.gone.tool"));
    ASSERT_TRUE(screen.press("Put Back"));
    ASSERT_TRUE(waitFor("Put back org.gone.tool: 1 item."));
    EXPECT_TRUE(home.has("Library/Caches/org.gone.tool/data"));
    // Checked without a wait, so Escape must clear the flag at once.
    screen.key(Key::escape);
    EXPECT_FALSE(session.isHistoryPresented);
}

TEST(UninstallerNotes, AskForWhatTheUserMovedHimself) {
    // One report has an item that is missing from the Trash, the other is a success that involved
    // Finder items. Each must bring up its own text and not that of the other, hence the
    // comparison with the report's address.
    const RestoreReport blocked{.blocked = {{RestoreBlock::notInTrash, "a"}}}, restored{.hadFinderItems = true};
    for (const RestoreReport* report : {&blocked, &restored}) {
        Screen screen(VStack{{}, FinderStepNotice{{"/Library/a"}, report}, RestoreResultText{*report, true}},
                      {480, 400});
        EXPECT_EQ(screen.shows("Show in Finder"), report == &blocked);
        EXPECT_EQ(screen.shows("If you moved other files to the Trash in the Finder, put them back there, too."),
                  report == &restored);
    }
}

/// The App Store edition can't change the Dock.
TEST(UninstallResultView, SpeaksOfTheDockUntilTheAppIsBack) {
    TestHome home;
    home.makeFolder(".Trash");
    const std::string folder = home.makeFolder("Applications"), app = home.makeFolder("Applications/Notes.app");
    // A Dock tile that points to the app's folder is what the result view has to find.
    home.write("Library/Preferences/com.apple.dock.plist",
               "<plist><dict><key>persistent-apps</key><array><dict><key>GUID</key><integer>1</integer>"
               "<key>tile-data</key><dict><key>file-data</key><dict><key>_CFURLString</key><string>" +
                   app + "</string></dict></dict></dict></array></dict></plist>");
    AccessStore access{Edition::appStore};
    UninstallerSession session{access};
    // No scan has run in this session, so the check of the plan is replaced by one that agrees.
    session.uninstall.isPlanValid = []() -> mac::Task<bool> { co_return true; };
    session.uninstall.ask(
        {.jobs = {{.app = {.url = app, .name = "Notes"}, .bundleRequest = {.url = app, .root = folder}}}});
    session.uninstall.confirm();
    mac::MainQueue::runUntil([&] { return session.uninstall.stage() == UninstallStage::finished; });

    Screen screen(UninstallResultView{session}, {600, 500});
    const std::string request =
        "Notes is still in the Dock. Control-click the icon and choose Options > Remove from Dock.";
    EXPECT_TRUE(screen.shows(request));
    ASSERT_TRUE(screen.press("Put Back"));
    EXPECT_TRUE(mac::MainQueue::runUntil([&] { return screen.shows("Put back 1 item to its original place."); }));
    EXPECT_FALSE(screen.shows(request));
}

} // namespace
} // namespace norvale
