/*
 * Covers finding a newer version in a feed and the log lines the updater writes. The feed is a
 * file inside an app in a temporary folder. The updater's callbacks are called by hand, so its log
 * can be compared line by line and in order.
 */
#include <Updates/DirectUpdater.h>

#include <CoreKit/LogRecorder.h>
#include <Support/TempFolder.h>

#include <gmock/gmock.h>

namespace norvale {
namespace {

TEST(UpdateFeed, NamesOnlyNewerVersions) {
    TempFolder folder;
    // Each call overwrites the feed in the same app. The slash binds tighter than the plus, so the
    // path is joined before the scheme goes in front.
    auto found = [&](const char* feed, const char* version) {
        folder.write("Example.app/Contents/Resources/updates.json", feed);
        return findUpdate("file://" + folder / "Example.app", version);
    };
    constexpr auto feed = R"({"displayVersion": "1.2", "version": "1.10"})";
    // Parts are compared as numbers: 10 is above 9, though as text "1.10" sorts before "1.9".
    EXPECT_EQ(found(feed, "1.9").value(), (UpdateItem{"1.2", "1.10", folder / "Example.app"}));
    EXPECT_FALSE(found(feed, "1.10").value());
    EXPECT_FALSE(found(feed, "2").value());
    // Here the outer result fails; above it held an empty value, meaning no newer version.
    EXPECT_FALSE(found("{}", "1"));
    EXPECT_FALSE(findUpdate("https://updates.example/", "1"));
    EXPECT_FALSE(findUpdate("file:///Missing.app", "1"));
}

TEST(DirectUpdater, LogsWhatTheUpdaterDoes) {
    TempFolder folder;
    auto bundleWith = [&](const std::string& name, const std::string& keys) {
        folder.write(name + "/Contents/Info.plist", "<plist version=\"1.0\"><dict>" + keys + "</dict></plist>");
        return mac::Bundle(folder / name);
    };
    auto bare = bundleWith("Bare.app", "<key>NorvaleUpdateKey</key><string></string>");
    auto signedApp = bundleWith("Signed.app", "<key>NorvaleUpdateKey</key><string>key</string>");

    // Must exist before the first start, whose line is expected at the top.
    LogRecorder log;
    DirectUpdater(bare).start();
    DirectUpdater updater(signedApp);
    updater.start();
    updater.didFindUpdate({"1.2", "118"});
    updater.didNotFindUpdate();
    updater.willInstallUpdate({"1.2", "118"});
    updater.didAbort({"Feed", 2, "no connection"});
    EXPECT_THAT(log.lines(),
                testing::ElementsAre("[ERROR] [app] Updater: not started, NorvaleUpdateKey missing",
                                     "[INFO] [app] Updater: started feed=none automaticChecks=true interval=86400s",
                                     "[INFO] [app] Updater: found 1.2 (118)", "[INFO] [app] Updater: up to date",
                                     "[INFO] [app] Updater: installing 1.2 (118)",
                                     "[ERROR] [app] Updater: aborted Feed 2: no connection"));
}

} // namespace
} // namespace norvale
