#include <Services/Process.h>
#include <Services/RunningApplications.h>

#include <Support/TempFolder.h>
#include <csignal>
#include <filesystem>
#include <gmock/gmock.h>
#include <sys/wait.h>
#include <unistd.h>

using namespace testing;

TEST(RunningApplicationsTest, ListsTheUsersOpenApps) {
    TempFolder folder;
    folder.write("Mail.app/Contents/Info.plist",
                 "<plist><dict><key>CFBundleIdentifier</key><string>com.example.mail</string>"
                 "<key>CFBundleName</key><string>Post</string><key>LSUIElement</key><true/></dict></plist>");
    auto executable = folder.makeFolder("Mail.app/Contents/MacOS") + "/Mail";
    std::filesystem::copy_file("/bin/sleep", executable);

    pid_t pid = ::fork();
    if (pid == 0) {
        ::execl(executable.c_str(), "Mail", "60", nullptr);
        ::_exit(1);
    }
    mac::RunningApplication expected{.pid = pid,
                                     .bundleIdentifier = "com.example.mail",
                                     .localizedName = "Post",
                                     .bundlePath = folder / "Mail.app",
                                     .executablePath = executable,
                                     .isRegular = false};
    std::vector<mac::RunningApplication> found;
    for (int i = 0; i < 200 && found.empty(); ++i) {
        ::usleep(10'000);
        for (const auto& app : mac::runningApplications())
            if (app.pid == pid) found.push_back(app);
    }
    std::filesystem::remove(executable);
    EXPECT_EQ(mac::ProcessList::executablePath(pid), executable) << "also when its file is gone";
    ::kill(pid, SIGKILL);
    ::waitpid(pid, nullptr, 0);
    EXPECT_THAT(found, ElementsAre(expected));
}
