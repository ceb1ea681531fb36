#include <Services/Process.h>
#include <Services/RunningApplications.h>
#include <Services/SharedFileList.h>
#include <Services/Users.h>

#include <filesystem>
#include <fstream>
#include <gmock/gmock.h>
#include <unistd.h>

using namespace testing;

TEST(LoginWindow, OpensWhatIsListedUnderOpenAtLogin) {
    if (getuid() == 0) GTEST_SKIP() << "the system has no such list";
    const std::string contents = mac::homeFolder() + "/Applications/Notes.app/Contents";
    std::filesystem::create_directories(contents + "/MacOS");
    std::filesystem::copy_file("/System/Library/CoreServices/Dock.app/Contents/MacOS/Dock", contents + "/MacOS/Notes");
    std::ofstream(contents + "/Info.plist")
        << "<plist><dict><key>CFBundleExecutable</key><string>Notes</string></dict></plist>";
    const auto list = mac::SharedFileList::create(mac::SharedFileList::Kind::sessionLoginItems);
    ASSERT_TRUE(list && list->append(std::filesystem::path(contents).parent_path()));

    ASSERT_TRUE(mac::runProgram("/usr/libexec/mac/loginwindow", {}));
    EXPECT_THAT(mac::runningApplications(),
                Contains(Field(&mac::RunningApplication::executablePath, contents + "/MacOS/Notes")));
}
