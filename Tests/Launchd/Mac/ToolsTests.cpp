#include <Files/AtomicWrite.h>
#include <Files/Mounts.h>
#include <Services/Process.h>

#include <gmock/gmock.h>

#include <chrono>
#include <csignal>
#include <filesystem>
#include <thread>
#include <unistd.h>

// The system's tools change what they say they change.

namespace {

class SystemTools : public testing::Test {
protected:
    void SetUp() override {
        if (getuid() != 0) GTEST_SKIP() << "they change the system only for user 0";
    }

    static std::string run(const std::string& tool, const std::vector<std::string>& arguments) {
        auto result = mac::runProgram(tool, arguments, {.joinsErrorToOutput = true});
        return result && result->status == 0 ? result->output : "failed: " + (result ? result->output : result.error());
    }

    static void make(const std::string& file) {
        std::filesystem::create_directories(std::filesystem::path(file).parent_path());
        ASSERT_TRUE(mac::replaceFile(file, "content"));
    }
};

TEST_F(SystemTools, DeleteSnapshotsForGood) {
    make("/private/var/db/TimeMachine/Snapshots/com.apple.TimeMachine.2025-05-01-103000.local");
    const auto purgeable = [] {
        const auto disk = mac::volumeCapacity("/");
        return disk->availableForImportantUsage - disk->available;
    };
    EXPECT_GT(purgeable(), 0);
    const std::vector<std::string> list{"listlocalsnapshots", "/"};
    EXPECT_EQ(run("/usr/bin/tmutil", list), "Snapshots for disk /:\ncom.apple.TimeMachine.2025-05-01-103000.local\n");
    EXPECT_EQ(run("/usr/bin/tmutil", {"deletelocalsnapshots", "/"}), "Deleted local snapshot '2025-05-01-103000'\n");
    EXPECT_EQ(run("/usr/bin/tmutil", list), "Snapshots for disk /:\n");
    EXPECT_EQ(purgeable(), 0);
}

TEST_F(SystemTools, EraseTheStoredLog) {
    make("/private/var/db/diagnostics/Persist/1.tracev3");
    make("/private/var/db/uuidtext/4E/0A");
    EXPECT_EQ(run("/usr/bin/log", {"erase", "--all"}), "Deleted selected logs\n");
    EXPECT_FALSE(std::filesystem::exists("/private/var/db/diagnostics/Persist/1.tracev3"));
    EXPECT_TRUE(std::filesystem::exists("/private/var/db/uuidtext/4E/0A"));
}

TEST_F(SystemTools, EmptyTheDnsCacheOnAHangUp) {
    for (pid_t pid : mac::ProcessList::allPIDs())
        if (mac::ProcessList::executablePath(pid) == "/usr/sbin/mDNSResponder") ASSERT_EQ(kill(pid, SIGHUP), 0);
    for (int i = 0; i < 200 && mac::readFile("/private/var/log/mDNSResponder.log").value_or("").empty(); ++i)
        std::this_thread::sleep_for(std::chrono::milliseconds(10));
    EXPECT_EQ(mac::readFile("/private/var/log/mDNSResponder.log"), "mDNSResponder: SIGHUP: Purge cache\n");
}

} // namespace
