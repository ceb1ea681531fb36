/*
 * Tests the session behind the login items screen, and the screen itself, with a real list in a
 * test home and agents whose switch deletes their files. Work goes on in the background while a
 * test lets the main queue run until a condition holds. A latch holds back removals from the list,
 * so that a test can look at the state in between. The fixture provides two agents and one listed
 * app, and lets a search end before the session goes away.
 */
#include <LoginItemsUI/LoginItemTexts.h>
#include <LoginItemsUI/LoginItemsRootView.h>

#include <CommonUI/ModulePaletteStyle.h>
#include <Services/Pasteboard.h>
#include <Views/AppActivity.h>
#include <Views/Screen.h>

#include "Support/RunFor.h"
#include "Support/TestHome.h"

#include <gmock/gmock.h>

#include <latch>

namespace norvale {
namespace {

using namespace std::chrono_literals;
using testing::ElementsAre;
using testing::IsEmpty;

/// Switches an agent off by removing its file, so that only a later scan shows it.
struct Agents : LaunchAgentSwitching {
    std::string folder;
    mac::Task<LoginItemSwitchResult> disableAgent(std::string label) override {
        // The slow agent is switched first but ends last, so a scan may run after the fast one is
        // done while the slow one is still pending.
        co_await mac::sleepFor(label == "org.slow" ? 30ms : 1ms);
        std::filesystem::remove(folder + "/" + label + ".plist");
        co_return LoginItemSwitchResult::done;
    }
    mac::Task<LoginItemSwitchResult> enableAgent(std::string, std::string) override {
        co_return LoginItemSwitchResult::nextLogin;
    }
};

/// The real list, which may take its time.
struct List : SharedFileListReader {
    // Starts closed, so a test that takes an app off the list has to count it down, and only once.
    // After that it stays open for later removals too.
    std::latch mayGoOn{1};
    bool remove(const std::string& app) override {
        // Blocks the calling thread. The test's own thread opens the latch, so the removal must
        // run on another one.
        mayGoOn.wait();
        return SharedFileListReader::remove(app);
    }
};

struct LoginItemsUITest : testing::Test {
    TestHome home;
    AccessStore access{Edition::direct};
    std::shared_ptr<Agents> agents = std::make_shared<Agents>();
    std::shared_ptr<List> list = std::make_shared<List>();
    const std::string app = home.makeFolder("Applications/Fieldnotes.app");
    LoginItemsSession session{access, agents, list};

    LoginItemsUITest() {
        agents->folder = home / "Library/LaunchAgents";
        for (const std::string label : {"org.fast", "org.slow"})
            home.write("Library/LaunchAgents/" + label + ".plist",
                       "<plist><dict><key>Label</key><string>" + label +
                           "</string><key>Program</key><string>/bin/sh</string></dict></plist>");
        list->add(app);
    }
    // A search that is still going on must not outlive the session it reports to.
    ~LoginItemsUITest() override {
        waitUntil([&] { return !session.isSearching(); });
    }

    static void waitUntil(const std::function<bool()>& isTrue) { EXPECT_TRUE(mac::MainQueue::runUntil(isTrue)); }
    // Returns only when the search has ended, so that session.scan() has a result. item reads it
    // unchecked, so it needs such a search first.
    void scan() {
        session.refresh();
        waitUntil([&] { return !session.isSearching(); });
    }
    // The pointer leads into the session's present scan. A later scan may replace that, so look
    // the item up again instead of keeping the pointer.
    const LoginItem* item(const std::string& name) const {
        for (const LoginItem& found : session.scan()->items)
            if (found.name == name) return &found;
        return nullptr;
    }
};

TEST_F(LoginItemsUITest, SwitchesNeverJumpBack) {
    scan();
    session.switchItem(*item("org.slow"), false);
    session.switchItem(*item("org.fast"), false);
    const auto showsAsOn = [&](const std::string& name) {
        const LoginItem* found = item(name);
        // A pending state wins over the scan. Without one, an agent that is found counts as on,
        // since here an agent that is off has no file to be found.
        return found && session.pendingState(found->id).value_or(true);
    };
    waitUntil([&] {
        // Checked on every pass while waiting, so even a brief return to on fails the test, not
        // just a wrong end.
        EXPECT_FALSE(showsAsOn("org.slow"));
        EXPECT_FALSE(showsAsOn("org.fast"));
        return !item("org.slow") && !item("org.fast");
    });
    EXPECT_THAT(session.changedIDs(), testing::SizeIs(2));
}

TEST_F(LoginItemsUITest, AnEntryThatIsBeingTurnedOffIsNeverLost) {
    scan();
    session.switchItem(*item("Fieldnotes"), false);
    const auto isNoted = [&] { return home.has("Library/Application Support/Norvale/removed-login-items.json"); };
    // Waits up to 6000 times 5 ms, or 30 seconds. The removal is still held by the latch, so the
    // note has to be written before it.
    for (int i = 0; i < 6000 && !isNoted(); ++i)
        runFor(5ms);
    ASSERT_TRUE(isNoted());
    scan(); // has read the list before the switch is done
    // The scan still found the app in the list, and the pending state has to hide that until the
    // switch ends.
    EXPECT_EQ(session.pendingState(item("Fieldnotes")->id), false);
    list->mayGoOn.count_down();
    waitUntil([&] { return !session.pendingState("openAtLogin:" + app); });
    // The app has left the list by now, so this item, shown as off, can only come from the noted
    // removal.
    ASSERT_TRUE(item("Fieldnotes"));
    EXPECT_EQ(item("Fieldnotes")->state, LoginItemState::off);

    session.switchItem(*item("Fieldnotes"), true);
    waitUntil([&] { return !session.pendingState("openAtLogin:" + app); });
    EXPECT_EQ(item("Fieldnotes")->state, LoginItemState::on);
    // Turning it on again must not leave a second entry.
    EXPECT_THAT(*list->entries(), testing::SizeIs(1));
}

TEST_F(LoginItemsUITest, SearchesSortsAndCopies) {
    scan();
    const auto names = [&](bool background) {
        std::vector<std::string> all;
        for (const LoginItemRow& row : session.rows(background))
            if (!row.item.url->starts_with("/Library/")) all.push_back(row.name()); // this machine's own
        return all;
    };
    EXPECT_THAT(names(false), ElementsAre("Fieldnotes"));
    EXPECT_THAT(names(true), ElementsAre("org.fast", "org.slow"));
    // The false asks for descending order, so slow comes before fast.
    session.sortOrder = mac::SortOrder{{"name", false}};
    EXPECT_THAT(names(true), ElementsAre("org.slow", "org.fast"));
    session.searchText = "ORG.F";
    EXPECT_THAT(names(true), ElementsAre("org.fast"));
    EXPECT_THAT(names(false), IsEmpty());
    // With nothing selected the path of the one row that the search leaves is copied, and it is
    // the path of the agent's file, not of its program.
    session.copyPaths({});
    EXPECT_EQ(mac::Pasteboard::general().text(), agents->folder + "/org.fast.plist");
    session.showInFinder({});
    EXPECT_FALSE(session.canRemoveFromList({}));
}

TEST_F(LoginItemsUITest, TheScreenFollows) {
    Screen screen{View(LoginItemsRootView{session, "Performance"}).modifier(ModuleScreen{ModulePalette::performance}),
                  {1000, 600}};
    screen.settle();
    EXPECT_TRUE(screen.shows("Looking for login items…"));
    EXPECT_FALSE(session.isSearching()) << "the host begins";
    scan();
    screen.settle();
    EXPECT_TRUE(screen.shows("Open at Login"));
    // This test doesn't look at the state in between, so the removal may run through.
    list->mayGoOn.count_down();
    ASSERT_TRUE(screen.press("Fieldnotes"));
    waitUntil([&] { return !session.isSearching() && !session.pendingState("openAtLogin:" + app); });
    screen.settle();
    EXPECT_EQ(item("Fieldnotes")->state, LoginItemState::off);
    // The app is off and kept only as a noted removal, which is what can be forgotten further
    // down.
    EXPECT_TRUE(session.canRemoveFromList({"openAtLogin:" + app}));

    std::filesystem::remove_all(agents->folder); // in System Settings, say
    mac::noteAppActive();
    // Lets the screen react and begin its search. Without this the wait below could end at once,
    // as no search would be running yet.
    screen.settle();
    waitUntil([&] { return !session.isSearching(); });
    EXPECT_FALSE(item("org.fast"));

    session.removeFromList({"openAtLogin:" + app});
    waitUntil([&] { return !session.isSearching(); });
    EXPECT_FALSE(item("Fieldnotes"));
}

TEST_F(LoginItemsUITest, AsksBeforeItTakesOffWhatItCantAddAgain) {
    const auto sandbox = "APP_SANDBOX_CONTAINER_ID";
    // Set before the store and the session are made. The environment belongs to the whole process,
    // so it has to be unset at the end, or later tests would run as if sandboxed.
    setenv(sandbox, "com.norvale.Norvale", 1);
    AccessStore storeAccess{Edition::appStore};
    // Has no agent switch and shares the fixture's list, so the latch holds back its removals as
    // well.
    LoginItemsSession sandboxed{storeAccess, nullptr, list};
    Screen screen{View(LoginItemsRootView{sandboxed, "Performance"}).modifier(ModuleScreen{ModulePalette::performance}),
                  {1000, 600}};
    const auto settle = [&] {
        waitUntil([&] { return !sandboxed.isSearching() && !sandboxed.pendingState("openAtLogin:" + app); });
        screen.settle();
    };
    sandboxed.refresh();
    settle();
    list->mayGoOn.count_down();
    EXPECT_TRUE(screen.shows("Grant Access…"));
    ASSERT_TRUE(screen.press("Remove"));
    screen.settle();
    EXPECT_TRUE(screen.shows("Remove \"Fieldnotes\" from Open at Login?"));
    // Pressing the button only asks. The list may change only after the Return key has confirmed
    // it.
    EXPECT_THAT(*list->entries(), testing::SizeIs(1));
    screen.key(Key::returnKey);
    settle();
    EXPECT_THAT(*list->entries(), IsEmpty());
    EXPECT_TRUE(screen.shows("Add Back…"));
    unsetenv(sandbox);
}

TEST(LoginItemTexts, SayWhatIsMeant) {
    using enum LaunchTrigger;
    // The triggers are given in the other order than they are shown, and a daemon's atLogin reads
    // "At startup".
    LoginItemRow row{{.kind = LoginItemKind::systemDaemon, .triggers = {onDemand, atLogin}, .isRunning = true}};
    EXPECT_EQ(row.startsText(), "At startup, On demand");
    EXPECT_EQ(row.statusText(), "Unknown · Running");
    // A missing program outranks both the state and the fact that the item is running.
    row.item.isBroken = true;
    EXPECT_EQ(row.statusText(), "Program missing");
    // Replaces the whole item, so the triggers, isRunning and isBroken are back at their defaults.
    row.item = {
        .name = "Foo", .state = LoginItemState::off, .control = LoginItemControl::locked(LoginItemLock::insideApp)};
    EXPECT_EQ(row.startsText(), "–");
    EXPECT_EQ(row.developer(), "–");
    EXPECT_EQ(row.statusHelp(), "Turned off in System Settings.");

    using enum LoginItemSwitchResult;
    // A switch that is done needs no words. One that waits for the next login does, although it
    // didn't fail.
    EXPECT_EQ(LoginItemTexts::switchNotice(row.item, true, done), std::nullopt);
    EXPECT_EQ(LoginItemTexts::switchProblem(row.item, true, nextLogin)->title, "Foo changes at your next login");
    EXPECT_EQ(LoginItemTexts::switchProblem(row.item, false, failed)->message,
              "Norvale could not turn Foo off. Use System Settings instead.");
}

} // namespace
} // namespace norvale
