/*
 * Checks how login items are put together from the open-at-login list, remembered removals,
 * launchd jobs, background records and the programs that are running. The fixture makes a real
 * Foo.app with a program inside and gives the builder callbacks with fixed or settable answers. A
 * test fills the builder's fields first, then calls build, jobItems or embeddedItems and compares
 * names, states and controls.
 */
#include <LoginItemsKit/LoginItemsBuilder.h>

#include "Support/TempFolder.h"

#include <gmock/gmock.h>

namespace norvale {
namespace {

using Control = LoginItemControl;
using enum LoginItemState;
using testing::ElementsAre;

struct LoginItemsBuilderTest : testing::Test {
    TempFolder folder;
    const std::string app = folder.makeFolder("Foo.app"), program = folder.write("Foo.app/Contents/MacOS/agent", "");
    // legacyState reads settings at the time of the call, so a test can change the answer later.
    // As settings is declared after builder, nothing may call it while the fixture is being built.
    LoginItemsBuilder builder{.legacyState = [this](const std::string&) { return settings; },
                              .applicationURL = [](const std::string&) { return std::nullopt; },
                              .developerName = [](const std::string&) { return "Signer"; },
                              .canSwitchAgents = true,
                              .canAddToOpenAtLogin = true};
    LoginItemState settings = unknown;

    LaunchdJob job(const std::string& label, std::optional<std::string> path) const {
        return {.file = folder / (label + ".plist"), .label = label, .program = std::move(path)};
    }
    // at throws when the builder leaves the job out, so a missing item ends the test instead of
    // reading past the end.
    LoginItem itemOf(const LaunchdJob& one, LoginItemKind kind = LoginItemKind::userAgent) const {
        return builder.jobItems({one}, kind).at(0);
    }
    // Describes Foo.app itself. Helper records refer to it by giving its identifier, 2.foo, as
    // their container.
    BackgroundRecord appRecord(std::int64_t disposition) const {
        return {.identifier = "2.foo", .developer = "Foo Corp", .kind = 2, .disposition = disposition, .url = app};
    }
};

TEST_F(LoginItemsBuilderTest, ListsAppsThatOpenAtLogin) {
    const std::string other = folder.makeFolder("Other.app");
    builder.records = {appRecord(1)};
    // The first argument is what is listed now, the second what was removed earlier. Deleted.app
    // is dropped because its folder is gone, while Away.app stays, as its whole volume is absent.
    // "Old name" becomes Other, after the folder its path leads to, in spite of the slash at the
    // end. Foo also gets a row that is off, whose lock goes with the record of disposition 1.
    const auto items = builder.build({{"Foo", app}, {"Notes.app", std::nullopt}},
                                     {{.name = "Foo", .path = app},
                                      {.name = "Old name", .path = other + "/"},
                                      {.name = "Deleted", .path = folder / "Deleted.app"},
                                      {.name = "Away", .path = "/Volumes/Not connected/Away.app"}});
    std::vector<std::tuple<std::string, LoginItemState, Control>> rows;
    for (const LoginItem& item : items)
        rows.emplace_back(item.name, item.state, item.control);
    const auto switched = Control::of(Control::Kind::openAtLogin);
    EXPECT_THAT(rows, ElementsAre(std::tuple("Foo", on, switched),
                                  std::tuple("Notes", on, Control::locked(LoginItemLock::missingApp)),
                                  std::tuple("Foo", off, Control::locked(LoginItemLock::turnedOffInSettings)),
                                  std::tuple("Other", off, switched), std::tuple("Away", off, switched)));
    // The record's developer wins over "Signer", which the callback would have given.
    EXPECT_EQ(items[0].developer, "Foo Corp");
    // With no path the id is made from the listed name, and unlike the shown name it keeps its
    // ending.
    EXPECT_EQ(items[1].id, "openAtLogin:Notes.app");
}

TEST_F(LoginItemsBuilderTest, LeavesOutTheJobsOfMacOS) {
    // A job is left out only when both signs agree: a label that begins with com.apple. and a
    // program in /System. Here one sign alone, or an absent program, keeps the job in the list.
    const auto items =
        builder.jobItems({job("com.apple.a", "/System/Library/a"), job("com.apple.b", "/usr/local/bin/b"),
                          job("com.apple.c", std::nullopt), job("org.d", "/System/Library/d")},
                         LoginItemKind::systemAgent);
    EXPECT_THAT(items, ElementsAre(testing::Field(&LoginItem::label, "com.apple.b"),
                                   testing::Field(&LoginItem::label, "com.apple.c"),
                                   testing::Field(&LoginItem::label, "org.d")));
    EXPECT_EQ(items[0].control, Control::locked(LoginItemLock::protectedLabel));
}

TEST_F(LoginItemsBuilderTest, TellsWhoSwitchedAJobOff) {
    const auto job = this->job("org.example", program);
    const auto agent = Control::of(Control::Kind::launchAgent);
    const auto inSettings = Control::locked(LoginItemLock::turnedOffInSettings);
    const BackgroundRecord allowed{.identifier = "8.x", .kind = 0x10008, .disposition = 3, .url = job.file};
    BackgroundRecord refused = allowed;
    // The two records differ only in the bit of value 2: 3 has it, 1 doesn't.
    refused.disposition = 1;

    // One row of the table: isDisabled, system and records go in, state and control are expected,
    // and what names the row when it fails.
    struct Case {
        std::string what;
        bool isDisabled;
        LoginItemState system;
        std::vector<BackgroundRecord> records;
        LoginItemState state;
        Control control;
    };
    // A known answer of the system beats the record, which decides only when that answer is
    // unknown. Who switched the job off decides the control: in "launchd alone" the system says
    // off but the record allows the job, so launchd is the cause and the agent can be switched
    // here. In "both" the record refuses it, so the lock of the settings stays even though the
    // system says on.
    const Case cases[] = {
        {"nobody knows", false, unknown, {}, unknown, agent},
        {"the system says on", false, on, {refused}, on, agent},
        {"the system says off", false, off, {allowed}, off, inSettings},
        {"only the record says off", false, unknown, {refused}, off, inSettings},
        {"launchd alone", true, off, {allowed}, off, agent},
        {"launchd, without records", true, off, {}, off, agent},
        {"both", true, on, {refused}, off, inSettings},
    };
    for (const Case& one : cases) {
        builder.disabled = one.isDisabled ? DisabledJobs{{"org.example"}, {}} : DisabledJobs();
        builder.records = one.records;
        settings = one.system;
        const LoginItem item = itemOf(job);
        EXPECT_EQ(item.state, one.state) << one.what;
        EXPECT_EQ(item.control, one.control) << one.what;
        // A daemon is locked in every row, whatever its state.
        EXPECT_EQ(itemOf(job, LoginItemKind::systemDaemon).control, Control::locked(LoginItemLock::systemDaemon));
    }
}

TEST_F(LoginItemsBuilderTest, NamesJobs) {
    // The name comes from the app around the program, else from the program's file, and for a tool
    // of macOS such as ssh-agent from the label, since the tool's name wouldn't tell the jobs that
    // use it apart.
    EXPECT_EQ(itemOf(job("org.a", program)).name, "Foo");
    EXPECT_EQ(itemOf(job("org.a", program)).application, app);
    EXPECT_EQ(itemOf(job("org.a", "/opt/tool/runner")).name, "runner");
    EXPECT_EQ(itemOf(job("org.a", "/usr/bin/ssh-agent")).name, "org.a");
    EXPECT_TRUE(itemOf(job("org.a", "/opt/tool/runner")).isBroken);
}

TEST_F(LoginItemsBuilderTest, FindsHelpersInsideApps) {
    // BundleProgram is relative to the app, so it has to be joined to the app's path to reach the
    // file that the fixture wrote.
    folder.write("Foo.app/Contents/agent.plist",
                 "<plist><dict><key>Label</key><string>foo.agent</string><key>BundleProgram"
                 "</key><string>Contents/MacOS/agent</string></dict></plist>");
    const auto helper = [](std::int64_t kind, const std::string& url, const std::string& container = "2.foo") {
        return BackgroundRecord{
            .identifier = "8.foo.agent", .kind = kind, .disposition = 3, .url = url, .container = container};
    };
    builder.records = {appRecord(3),
                       helper(8, "Contents/agent.plist"),
                       helper(4, "Contents/Helper.app"),
                       helper(8, "Contents/gone.plist"),
                       helper(0x10008, "Contents/agent.plist"),
                       helper(8, "x", "2.gone")};
    // Holds full paths, so the first helper counts as running only if its relative program was
    // resolved exactly.
    builder.running.paths = {program};
    const auto [items, stale] = builder.embeddedItems();
    ASSERT_EQ(items.size(), 3u);
    EXPECT_EQ(stale, 1u);
    EXPECT_EQ(items[0].program, program);
    EXPECT_TRUE(items[0].isRunning);
    // The helper's own record names no developer, so this one comes from the record of its
    // container.
    EXPECT_EQ(items[0].developer, "Foo Corp");
    // For this kind the url itself, joined to the app's path, is the program. It is listed
    // although the test never creates Helper.app.
    EXPECT_EQ(items[1].program, app + "/Contents/Helper.app");
    EXPECT_EQ(items[2].program, std::nullopt);
}

} // namespace
} // namespace norvale
