/*
 * Runs the scanner and the switcher end to end against a running launchd and a disk of sample apps
 * that is made once for the suite. item and turn scan anew on each call, so they see the present
 * state. launchd acts in its own time, which is why many checks are polled with isSoon. The tests
 * share the disk, so whatever one of them turns off or damages it also puts right again.
 */
#include <Files/AtomicWrite.h>
#include <HelperClient/LaunchctlAgentSwitch.h>
#include <LoginItemsKit/LoginItemSwitcher.h>
#include <LoginItemsKit/LoginItemsScanner.h>
#include <Services/Process.h>
#include <Services/Users.h>

#include <chrono>
#include <csignal>
#include <gmock/gmock.h>
#include <thread>
#include <unistd.h>

// The sample disk's agents, as the person at the Mac finds and switches them. The test itself runs as user 0, which may
// restart services and spoil records.

namespace norvale {
namespace {

const std::string home = "/Users/demo";
const std::string agent = "com.wexbridge.Parlour.updater", menu = "com.pellanova.TunnelGate.menu";

/// Everything that the test does meanwhile is done by the person.
struct AsPerson {
    // The real and effective user become 501 while the saved one stays 0, without which the
    // destructor could not switch back.
    AsPerson() {
        EXPECT_EQ(setresuid(501, 501, 0), 0);
        mac::setHomeFolder(home);
    }
    ~AsPerson() { EXPECT_EQ(setresuid(0, 0, 0), 0); }
};

// A program that can't be run yields a default result instead of an error, so callers have to
// judge by the effect.
std::string run(const std::string& program, const std::vector<std::string>& arguments) {
    return mac::runProgram(program, arguments).value_or(mac::ProgramResult()).output;
}

// Checks before it first sleeps, so a condition that already holds costs no time. It gives up
// after 500 tries, which is five seconds of sleep plus the time that the checks take.
bool isSoon(const std::function<bool()>& isTrue) {
    for (int i = 0; i < 500; ++i, std::this_thread::sleep_for(std::chrono::milliseconds(10)))
        if (isTrue()) return true;
    return false;
}

LoginItemsScan scan() {
    const AsPerson person;
    LoginItemsScanner scanner(home);
    scanner.canSwitchAgents = scanner.canAddToOpenAtLogin = true;
    return scanner.scan(false);
}

LoginItem item(const std::string& label) {
    // The loop keeps the whole temporary scan alive, as items is a member of it.
    for (const LoginItem& found : scan().items)
        if (found.label == label) return found;
    ADD_FAILURE() << label << " isn't listed";
    return {};
}

LoginItemSwitchResult turn(const std::string& label, bool on) {
    // This has to come before person: item makes an AsPerson of its own, whose end would set the
    // user back to 0 and let the switch below run with those rights.
    const LoginItem found = item(label);
    const AsPerson person;
    const LoginItemSwitcher switcher{std::make_shared<LaunchctlAgentSwitch>(),
                                     {"/tmp/removed.json", 200, Log::loginItems, "Removed"}};
    return mac::runToEnd(switcher.switchItem(found, on));
}

void settings(const std::string& verb, const std::string& label) { run("/usr/libexec/mac/login-items", {verb, label}); }

/// Ends all services and loads them anew, as after a restart of the Mac.
void restartServices() {
    for (const pid_t pid : mac::ProcessList::allPIDs())
        if (mac::ProcessList::executablePath(pid) == "/usr/libexec/mac/launchd") kill(pid, SIGTERM);
    // Waits until launchctl no longer shows any services, so that the new launchd doesn't start
    // beside the old one. A failed ASSERT leaves only this function, not the test that called it.
    ASSERT_TRUE(isSoon([] { return !run("/bin/launchctl", {"print", "system"}).contains("services = {"); }));
    run("/usr/libexec/mac/launchd", {});
}

struct LoginItems : testing::Test {
    static void SetUpTestSuite() {
        run("/usr/libexec/mac/make-disk", {"apps", "bundled-services", "login-items"});
        restartServices();
    }
};

TEST_F(LoginItems, AnAgentThatWasTurnedOffStaysOff) {
    // Turning off an agent that hasn't started yet would not show that a running one gets stopped.
    ASSERT_TRUE(isSoon([] { return item(agent).isRunning; }));
    EXPECT_EQ(item(agent).state, LoginItemState::on);
    EXPECT_EQ(turn(agent, false), LoginItemSwitchResult::done);
    const auto isOff = [] {
        const LoginItem found = item(agent);
        return found.state == LoginItemState::off && !found.isRunning &&
               found.control.kind == LoginItemControl::Kind::launchAgent;
    };
    // Not polled: once turn has answered done, the agent must already be off and ended.
    EXPECT_TRUE(isOff());
    restartServices();
    // Once another agent runs, the agents have been loaded, so one that is absent was kept off and
    // isn't merely late.
    ASSERT_TRUE(isSoon([] { return item(menu).isRunning; })) << "the others started again";
    EXPECT_TRUE(isOff());

    EXPECT_EQ(turn(agent, true), LoginItemSwitchResult::done);
    EXPECT_TRUE(isSoon([] { return item(agent).isRunning; }));
    EXPECT_EQ(item(agent).state, LoginItemState::on);
}

TEST_F(LoginItems, FollowTheSystemSettings) {
    settings("refuse", menu);
    EXPECT_TRUE(isSoon([] { return !item(menu).isRunning; }));
    EXPECT_EQ(item(menu).state, LoginItemState::off);
    // Unlike an agent switched off through launchctl, this one is locked, as the refusal was made
    // in the settings.
    EXPECT_EQ(item(menu).control, LoginItemControl::locked(LoginItemLock::turnedOffInSettings));
    restartServices();
    ASSERT_TRUE(isSoon([] { return item(agent).isRunning; }));
    EXPECT_FALSE(item(menu).isRunning);
    settings("allow", menu);
    EXPECT_TRUE(isSoon([] { return item(menu).isRunning; }));
    EXPECT_EQ(item(menu).state, LoginItemState::on);
}

TEST_F(LoginItems, ShowDaemonsOfTheSystemAsRunning) {
    EXPECT_TRUE(isSoon([] { return item("com.pellanova.TunnelGate.daemon").isRunning; }));
}

TEST_F(LoginItems, AreListedWithoutTheRecords) {
    const auto before = scan();
    EXPECT_EQ(before.staleRecordCount, 1u);
    const std::string records = "/private/var/db/com.apple.backgroundtaskmanagement/"
                                "BackgroundItems-v13-FFFFEEEE-DDDD-CCCC-BBBB-AAAA000001F5.btm";
    const auto sound = mac::readFile(records);
    // The first 500 bytes leave a file that exists but can't be decoded.
    ASSERT_TRUE(sound && mac::replaceFile(records, sound->substr(0, 500)));
    const auto after = scan();
    // Put back before the checks on the damaged scan, so that a failure there leaves the disk
    // intact for other tests.
    ASSERT_TRUE(mac::replaceFile(records, *sound));
    EXPECT_EQ(after.sources.at(1).second, LoginSourceStatus::unavailable("unknown format"));
    EXPECT_FALSE(after.readSources.contains(LoginItemSource::records));
    // Items from the records may vanish along with them, but those from other sources must all be
    // there still.
    for (const LoginItem& found : before.items)
        if (found.source != LoginItemSource::records)
            EXPECT_THAT(after.items, testing::Contains(testing::Field(&LoginItem::id, found.id)));
}

} // namespace
} // namespace norvale
