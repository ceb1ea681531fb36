#include <PerformanceKit/AppQuitter.h>

#include <Services/KnownApplications.h>
#include <filesystem>
#include <fstream>
#include <gmock/gmock.h>

using namespace testing;

namespace norvale {
namespace {

using AppQuitter::Outcome;

/// An app in the user's own folder, opened. `answer` is how it answers a request to quit (see the Mac's Resident.cpp).
OpenApp openedApp(const std::string& name, const std::string& answer) {
    auto bundle = "/Users/demo/Applications/" + name + ".app";
    std::filesystem::create_directories(bundle + "/Contents/MacOS");
    std::filesystem::create_directories(bundle + "/Contents/Resources");
    std::filesystem::copy_file("/System/Library/CoreServices/Dock.app/Contents/MacOS/Dock",
                               bundle + "/Contents/MacOS/" + name);
    std::ofstream(bundle + "/Contents/Info.plist")
        << "<plist><dict><key>CFBundleIdentifier</key><string>com.example." << name
        << "</string><key>CFBundleExecutable</key><string>" << name << "</string></dict></plist>";
    std::ofstream(bundle + "/Contents/Resources/" + answer) << "";
    EXPECT_TRUE(mac::runToEnd(AppQuitter::reopen({0, bundle})));
    return AppQuitter::runningApps("com.example." + name).at(0);
}

Outcome quit(const OpenApp& app) {
    auto waiting = mac::start(AppQuitter::quitAndWait(app, true));
    mac::MainQueue::postAfter(std::chrono::seconds(8), [&] { waiting.cancel(); });
    return mac::runToEnd(waiting.value());
}

TEST(SampleApps, QuitAtOnceOrLaterOrNotAtAll) {
    auto ready = openedApp("Ready", "nothing"), slow = openedApp("Slow", "SavesBeforeQuitting"),
         stubborn = openedApp("Stubborn", "AsksBeforeQuitting");
    EXPECT_TRUE(mac::runToEnd(AppQuitter::reopen(ready))) << "brings it to the front";
    EXPECT_THAT(AppQuitter::runningApps("com.example.Ready"), ElementsAre(ready));
    EXPECT_EQ(quit(ready), Outcome::quit);
    EXPECT_EQ(quit(slow), Outcome::quit);
    EXPECT_EQ(quit(stubborn), Outcome::cancelled);
    EXPECT_THAT(AppQuitter::runningApps("com.example.Stubborn"), ElementsAre(stubborn));

    auto known = mac::KnownApplications::find();
    EXPECT_THAT(known.paths("com.example.ready"), ElementsAre(ready.bundlePath));
}

} // namespace
} // namespace norvale
