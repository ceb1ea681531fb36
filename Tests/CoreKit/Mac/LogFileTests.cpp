#include <CoreKit/FileLogSink.h>
#include <Services/Process.h>
#include <Services/Users.h>

#include <fstream>
#include <gmock/gmock.h>
#include <iterator>
#include <unistd.h>

namespace norvale {
namespace {

/// The app logs in the user's Library, a program of the system in the system's.
TEST(LogFile, HoldsTheLaunchLine) {
    ASSERT_EQ(mac::runProgram("/Applications/Norvale.app/Contents/MacOS/Norvale", {})->status, 0);
    std::ifstream file(getuid() == 0 ? "/Library/Logs/Norvale/helper.log"
                                     : mac::homeFolder() + "/Library/Logs/Norvale/app.log");
    std::string text{std::istreambuf_iterator<char>(file), {}};
    EXPECT_THAT(text, testing::HasSubstr(" [INFO] [app] Launch: Norvale 1.0.0 ("));
}

} // namespace
} // namespace norvale
