#include <LoginItemsKit/LaunchdJob.h>
#include <LoginItemsKit/RunningPrograms.h>

#include "Support/TempFolder.h"

#include <gmock/gmock.h>

namespace norvale {
namespace {

using enum LaunchTrigger;

std::string job(const std::string& keys) {
    return "<plist><dict><key>Label</key><string>org.example.job</string>" + keys + "</dict></plist>";
}

TEST(LaunchdJob, TellsTheProgramAndWhenItStarts) {
    struct Case {
        std::string keys;
        std::optional<std::string> program;
        std::set<LaunchTrigger> triggers;
    };
    const std::string arguments = "<key>ProgramArguments</key><array><string>/opt/tool</string></array>";
    const std::string inApp = "<key>BundleProgram</key><string>Contents/MacOS/agent</string>";
    const Case cases[] = {
        {arguments + "<key>RunAtLoad</key><true/><key>StartInterval</key><integer>9</integer>",
         "/opt/tool",
         {atLogin, schedule}},
        {arguments + "<key>RunAtLoad</key><false/><key>KeepAlive</key><dict/>", "/opt/tool", {}},
        {arguments + "<key>StartOnMount</key><false/><key>MachServices</key><dict/>",
         "/opt/tool",
         {fileChange, onDemand}},
        {"<key>Program</key><string>tool</string>", std::nullopt, {}},
        {arguments + inApp, "/Applications/Foo.app/Contents/MacOS/agent", {}},
    };
    for (const Case& one : cases) {
        const auto parsed = LaunchdJob::parse(job(one.keys), "x.plist", "/Applications/Foo.app");
        ASSERT_TRUE(parsed) << one.keys;
        EXPECT_EQ(parsed->program, one.program) << one.keys;
        EXPECT_EQ(parsed->triggers, one.triggers) << one.keys;
    }
    EXPECT_EQ(LaunchdJob::parse(job(inApp), "x.plist")->program, std::nullopt);
}

TEST(LaunchdFolder, CountsWhatIsNoJob) {
    TempFolder folder;
    const std::string program = "<key>Program</key><string>/bin/ls</string>";
    folder.write("b.plist", job(program));
    folder.write("a.plist", job(program));
    folder.write("placeholder.plist", "<plist><dict/></plist>");
    folder.write("list.plist", "<plist><array/></plist>");
    folder.write("other.PLIST", job(program));
    const auto contents = LaunchdFolder{LoginItemKind::userAgent, folder.path()}.read();
    EXPECT_EQ(contents.status, LoginSourceStatus::read(2));
    EXPECT_EQ(contents.jobs.front().file, folder / "a.plist");
    EXPECT_EQ(contents.placeholders, 1u);
    EXPECT_THAT(contents.invalidFiles, testing::ElementsAre(folder / "list.plist"));

    EXPECT_EQ((LaunchdFolder{LoginItemKind::userAgent, folder / "none"}.read().status), LoginSourceStatus::read(0));
    EXPECT_FALSE((LaunchdFolder{LoginItemKind::userAgent, folder / "a.plist"}.read().status.isRead()));
}

TEST(RunningPrograms, KnowsTheProgramsOfAnApp) {
    const RunningPrograms running{{"/Applications/Foo.app/Contents/MacOS/Foo", "/opt/tool"}};
    EXPECT_TRUE(running.isRunning("/Applications/Foo.app"));
    EXPECT_TRUE(running.isRunning("/opt/tool"));
    EXPECT_FALSE(running.isRunning("/Applications/Fo.app"));
    EXPECT_FALSE(running.isRunning("/opt"));
}

TEST(DeveloperName, StandsInTheCertificate) {
    const std::vector<std::pair<std::string, std::optional<std::string>>> cases{
        {"Developer ID Application: Example (West) Corp (ABCDE12345)", "Example (West) Corp"},
        {"Apple Development: Ann (ABCDE12345)", std::nullopt},
        {"Example Corp (ABCDE12345)", std::nullopt},
        {"Example (ABCDE12345): Corp", std::nullopt},
        {"", std::nullopt},
    };
    for (const auto& [certificate, name] : cases)
        EXPECT_EQ(developerIn(certificate), name) << certificate;
}

} // namespace
} // namespace norvale
