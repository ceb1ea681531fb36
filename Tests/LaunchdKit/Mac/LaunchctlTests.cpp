#include <LaunchdKit/Launchctl.h>
#include <LaunchdKit/LaunchdStopper.h>

#include <CoreKit/LogRecorder.h>
#include <Services/Process.h>
#include <Services/Users.h>

#include <filesystem>
#include <fstream>
#include <gmock/gmock.h>
#include <thread>
#include <unistd.h>

namespace norvale {
namespace {

using testing::HasSubstr;
using testing::IsEmpty;
using testing::StartsWith;

/// A job that runs until it is stopped: the user's own as user 501, the system's as user 0.
struct LaunchctlTest : testing::Test {
    const std::string label = "org.example.sleeper";
    const bool isSystem = getuid() == 0;
    const LaunchdDomain domain = isSystem ? LaunchdDomain::system() : LaunchdDomain::user(getuid());
    const std::string folder = isSystem ? "/Library/LaunchDaemons" : mac::homeFolder() + "/Library/LaunchAgents";
    const std::string plist = folder + "/" + label + ".plist";
    LogRecorder log;
    Launchctl launchctl{Log::app};

    void SetUp() override {
        std::filesystem::create_directories(folder);
        std::ofstream(plist) << "<plist version=\"1.0\"><dict><key>Label</key><string>" << label
                             << "</string><key>ProgramArguments</key><array><string>/bin/sleep</string><string>1000"
                                "</string></array><key>RunAtLoad</key><true/></dict></plist>";
    }
    void TearDown() override {
        launchctl.run({"bootout", domain.target() + "/" + label}, false);
        std::filesystem::remove(plist);
    }
};

TEST_F(LaunchctlTest, StartsAndStopsAJob) {
    EXPECT_EQ(launchctl.query(label, domain), LaunchdQuery::notLoaded());
    EXPECT_EQ(LaunchdStopper::start(label, plist, domain, launchctl), LaunchdActionResult::done());

    auto query = launchctl.query(label, domain);
    EXPECT_EQ(query.status.path, plist);
    ASSERT_TRUE(query.status.pid);
    // Its process becomes the program, and the user's, a moment later.
    const auto program = [&] { return mac::ProcessList::executablePath(*query.status.pid); };
    for (int i = 0; i < 500 && program() != "/usr/bin/sleep"; ++i)
        std::this_thread::sleep_for(std::chrono::milliseconds(10));
    EXPECT_EQ(mac::ProcessList::userID(*query.status.pid), getuid());

    auto other = LaunchdOwnership::parentBundle("org.example.app");
    EXPECT_EQ(LaunchdStopper::stop(label, domain, other, launchctl),
              LaunchdActionResult::notOurs("set up by " + plist));
    EXPECT_EQ(LaunchdStopper::stop(label, domain, LaunchdOwnership::plistFile(plist), launchctl),
              LaunchdActionResult::done());
    EXPECT_EQ(mac::ProcessList::executablePath(*query.status.pid), std::nullopt);
    EXPECT_THAT(log.lines(), IsEmpty());
}

TEST_F(LaunchctlTest, ReportsFailures) {
    auto error = launchctl.bootout(label, domain);
    ASSERT_TRUE(error);
    EXPECT_THAT(*error, StartsWith("launchctl exit "));
    ASSERT_EQ(log.lines().size(), 1u);
    EXPECT_THAT(log.lines().front(),
                StartsWith("[ERROR] [app] launchctl bootout " + domain.target() + "/" + label + " exit="));
    EXPECT_TRUE(launchctl.bootstrap("/missing.plist", domain));
}

TEST_F(LaunchctlTest, RestartsTheDock) {
    EXPECT_EQ(launchctl.run({"kickstart", "-k", "gui/501/com.apple.Dock.agent"}).status, 0);
}

} // namespace
} // namespace norvale
