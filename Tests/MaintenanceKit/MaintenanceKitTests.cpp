/*
 * Checks the JSON form of maintenance requests and reports, and the parsers that turn the output
 * of command line tools into snapshots, a backup state and Spotlight volumes. The parsers get
 * literal text, so no tool has to run.
 */
#include <Data/Json.h>
#include <MaintenanceKit/LocalSnapshots.h>
#include <MaintenanceKit/MaintenanceReport.h>
#include <MaintenanceKit/SpotlightVolume.h>

#include <gtest/gtest.h>

using namespace norvale;

namespace {

TEST(MaintenanceValues, HaveTheirExactForm) {
    EXPECT_EQ(mac::toJson(MaintenanceRequest{MaintenanceTask::flushDNS}), mac::Json::parse(R"({"task":"flushDNS"})"));
    // An empty error is still an error and has to be written, while a step without one leaves the
    // key out.
    EXPECT_EQ(mac::toJson(MaintenanceReport{{{"a", {}}, {"b", ""}}}),
              mac::Json::parse(R"({"steps":[{"name":"a"},{"name":"b","error":""}]})"));
    auto read = [](const char* text) { return MaintenanceRequest::fromJson(mac::Json::parse(text)); };
    // A null path reads like an absent one, though writing leaves the key out.
    EXPECT_EQ(read(R"({"task":"flushDNS","volumePath":null})"), MaintenanceRequest{MaintenanceTask::flushDNS});
    EXPECT_FALSE(read(R"({"task":"format"})"));
    EXPECT_FALSE(read(R"({"volumePath":"/"})"));
    EXPECT_EQ((MaintenanceRequest{MaintenanceTask::rebuildSpotlight, "/"}.logDescription()), "rebuildSpotlight /");
}

TEST(MaintenanceReport, SucceedsOnlyWhenEveryStepDid) {
    // A report without steps shows that nothing was done, so it doesn't count as a success.
    EXPECT_FALSE(MaintenanceReport{}.succeeded());
    MaintenanceReport report{{{"Flush directory cache", {}}, {"Flush DNS cache", "not running"}}};
    EXPECT_FALSE(report.succeeded());
    EXPECT_EQ(report.summary(), "Flush directory cache: ok; Flush DNS cache: not running");
    EXPECT_FALSE((MaintenanceReport{{{"a", ""}}}.succeeded()));
}

TEST(LocalSnapshots, AreReadOldestFirst) {
    // Of the four lines two remain: the heading is no snapshot, and 13 is no month. The tool lists
    // the later date first, so the result has to be sorted.
    auto dates = LocalSnapshots::parse("Snapshots for disk /:\ncom.apple.TimeMachine.2024-05-01-103000.local\n"
                                       "com.apple.TimeMachine.2024-13-01-103000.local\n"
                                       "com.apple.TimeMachine.2024-04-30-080000.local\n",
                                       mac::TimeZone::utc);
    ASSERT_EQ(dates.size(), 2u);
    EXPECT_EQ(mac::encodeDate(dates[0]), "2024-04-30T08:00:00Z");
    EXPECT_EQ(mac::encodeDate(dates[1]), "2024-05-01T10:30:00Z");
    EXPECT_EQ(LocalSnapshots::parseIsBackingUp("{\n    Running = 1;\n}"), true);
    EXPECT_EQ(LocalSnapshots::parseIsBackingUp("{\n    Running = 0;\n}"), false);
    // The key must match as a whole, as NotRunning ends in Running. An answer that can't be read
    // is nullopt, not false.
    EXPECT_EQ(LocalSnapshots::parseIsBackingUp("{ NotRunning = 0; }"), std::nullopt);
}

TEST(SpotlightVolume, ListsTheStartupDiskOnceAndVisibleVolumes) {
    // The Data volume is left out because "/" stands for it. Off isn't indexed, .hidden isn't
    // visible, A/B lies too deep, and Last has no line about its state. My Disk is kept without
    // the carriage return at the end of its line.
    auto volumes = SpotlightVolume::parse("/:\n\tIndexing enabled. \n"
                                          "/System/Volumes/Data:\n\tIndexing enabled. \n"
                                          "/Volumes/My Disk:\r\n\tIndexing enabled. \r\n"
                                          "/Volumes/Off:\n\tIndexing disabled.\n"
                                          "/Volumes/.hidden:\n\tIndexing enabled. \n"
                                          "/Volumes/A/B:\n\tIndexing enabled. \n"
                                          "/Volumes/Last:");
    EXPECT_EQ(volumes, (std::vector<SpotlightVolume>{{"/"}, {"/Volumes/My Disk"}}));
    // The startup disk is listed once but indexed in two places, so its one entry leads to both
    // paths.
    EXPECT_EQ(SpotlightVolume::indexPaths("/"), (std::vector<std::string>{"/", "/System/Volumes/Data"}));
    EXPECT_EQ(SpotlightVolume::indexPaths("/Volumes/A"), std::vector<std::string>{"/Volumes/A"});
}

} // namespace
