/*
 * Opens real apps in the user's folder and checks quitting, scanning and advice against them from
 * end to end. openedApp() builds a bundle around a copy of the Dock's program, and a file in its
 * resources decides how it behaves. The tests then work with the running process, so openedApp()
 * returns after waiting for it to come to rest.
 */
#include <PerformanceKit/AppQuitter.h>
#include <PerformanceKit/PerformanceAdvisor.h>
#include <PerformanceKit/PerformanceScanner.h>

#include <Services/KnownApplications.h>
#include <Support/RunFor.h>
#include <filesystem>
#include <fstream>
#include <gmock/gmock.h>

using namespace testing;

namespace norvale {
namespace {

using AppQuitter::Outcome;

/// Whether the program has done as it was told and only waits for signals.
bool isAtRest(pid_t pid) {
    std::string status;
    std::getline(std::ifstream("/proc/" + std::to_string(pid) + "/stat"), status);
    // The state follows the program's name in brackets, and S means sleeping. If the process is
    // gone, the line is empty and the answer is no.
    return status.contains(") S ");
}

/// An app in the user's own folder, opened. The file `behaviour` says what it does (see the Mac's Resident.cpp).
OpenApp openedApp(const std::string& name, const std::string& behaviour, const std::string& text = {}) {
    auto bundle = "/Users/demo/Applications/" + name + ".app";
    std::filesystem::create_directories(bundle + "/Contents/MacOS");
    std::filesystem::create_directories(bundle + "/Contents/Resources");
    // copy_file fails when the target exists, so a name can be used once per home folder.
    std::filesystem::copy_file("/System/Library/CoreServices/Dock.app/Contents/MacOS/Dock",
                               bundle + "/Contents/MacOS/" + name);
    // The stream is a temporary that closes at the end of the statement, so the file is complete
    // before the app is opened.
    std::ofstream(bundle + "/Contents/Info.plist")
        << "<plist><dict><key>CFBundleIdentifier</key><string>com.example." << name
        << "</string><key>CFBundleExecutable</key><string>" << name << "</string></dict></plist>";
    std::ofstream(bundle + "/Contents/Resources/" + behaviour) << text;
    EXPECT_TRUE(mac::runToEnd(AppQuitter::reopen({0, bundle})));
    std::vector<OpenApp> apps; // none while its process is still the program that opens it
    // Up to 1000 rounds of 5 ms, so at least five seconds before giving up. If no app was found by
    // then, at(0) throws and the test fails.
    for (int i = 0; i < 1000 && (apps.empty() || !isAtRest(apps[0].pid)); ++i) {
        runFor(std::chrono::milliseconds(5));
        apps = AppQuitter::runningApps("com.example." + name);
    }
    return apps.at(0);
}

Outcome quit(const OpenApp& app) {
    auto waiting = mac::start(AppQuitter::quitAndWait(app, true));
    // Turns an app that won't quit into the outcome "cancelled" after eight seconds. The task is
    // captured by value because this can run after quit() has returned.
    mac::MainQueue::postAfter(std::chrono::seconds(8), [waiting] { waiting.cancel(); });
    return mac::runToEnd(waiting.value());
}

TEST(SampleApps, QuitAtOnceOrLaterOrNotAtAll) {
    auto ready = openedApp("Ready", "nothing"), slow = openedApp("Slow", "SavesBeforeQuitting"),
         stubborn = openedApp("Stubborn", "AsksBeforeQuitting");
    // Opening through the link must find the app that already runs: the list still has one entry,
    // with the same number and the real path.
    std::filesystem::create_directory_symlink(ready.bundlePath, "/Users/demo/Ready.app");
    EXPECT_TRUE(mac::runToEnd(AppQuitter::reopen({0, "/Users/demo/Ready.app"}))) << "brings it to the front";
    EXPECT_THAT(AppQuitter::runningApps("com.example.Ready"), ElementsAre(ready));
    EXPECT_EQ(quit(ready), Outcome::quit);
    EXPECT_EQ(quit(slow), Outcome::quit);
    EXPECT_EQ(quit(stubborn), Outcome::cancelled);
    EXPECT_THAT(AppQuitter::runningApps("com.example.Stubborn"), ElementsAre(stubborn));

    auto known = mac::KnownApplications::find();
    // The identifier was written as com.example.Ready, so it is found regardless of case, and
    // under its real path alone.
    EXPECT_THAT(known.paths("com.example.ready"), ElementsAre(ready.bundlePath));
}

TEST(SampleMac, ShowsWhatStrainsIt) {
    openedApp("Heavy", "HoldsMemory", "120");
    openedApp("Film", "KeepsMacAwake", "Playing a film");
    const auto snapshot = mac::runToEnd(PerformanceScanner::measure()).value();
    const auto heavy = PerformanceAdvisor::heavyApps(snapshot, "");
    // Stops here if the count is wrong, since the next lines read the first element.
    ASSERT_EQ(heavy.size(), 1u);
    EXPECT_EQ(heavy[0].app.name, "Heavy");
    EXPECT_TRUE(heavy[0].app.quittable);
    const auto features = PerformanceAdvisor::notableFeatures(snapshot);
    ASSERT_EQ(features.size(), 1u);
    EXPECT_EQ(features[0].feature, SystemFeature::spotlight);
    EXPECT_THAT(PerformanceAdvisor::warnings(snapshot, mac::now()),
                AllOf(Contains(KeepsAwake{{"Film"}}), Contains(LongUptime{15})));

    EXPECT_EQ(quit(AppQuitter::runningApps("com.example.Film").at(0)), Outcome::quit);
    // An empty list says that nothing keeps the Mac awake; a missing one would mean that this
    // isn't known, and fails the test.
    EXPECT_THAT(SleepBlocker::current(), Optional(IsEmpty()));
}

} // namespace
} // namespace norvale
