/*
 * Pins down what an app and its helper have to agree on: the JSON of requests and replies, how
 * strictly it is read back, the names that tie the two programs together, the verdict on a running
 * helper against the bundled one, and the count of work that keeps a helper from closing. The
 * exact forms are compared as parsed JSON, so the order of keys doesn't matter, but their names
 * and values do.
 */
#include <HelperProtocol/HelperActivity.h>
#include <HelperProtocol/HelperIdentity.h>
#include <HelperProtocol/HelperPayloads.h>
#include <HelperProtocol/HelperUpdateCheck.h>
#include <HelperProtocol/HelperXPC.h>

#include <gtest/gtest.h>

using namespace norvale;
using namespace std::chrono_literals;

namespace {

/// What an app and a helper of different versions rely on.
TEST(HelperPayloads, HaveTheirExactForm) {
    DeletionRequest item{.url = "/Library/Caches/a é", .root = "/Library/Caches", .mode = DeletionMode::remove};
    // Fields left at their defaults are written out too, such as expectedBytes, and paths become
    // file URLs with escaped UTF-8: "a é" turns into a%20%C3%A9.
    const std::string itemText = R"({"contentsOnly":false,"expectedBytes":0,"mode":"remove","ownerBundleIDs":[],)"
                                 R"("root":"file:///Library/Caches","url":"file:///Library/Caches/a%20%C3%A9"})";
    EXPECT_EQ(mac::toJson(SystemCleanRequest{{item}, true, {{"org.example", {"Example"}}}}),
              mac::Json::parse(R"({"requests":[)" + itemText +
                               R"(],"dryRun":true,"runningApps":[{"bundleID":"org.example","names":["Example"]}]})"));
    // An item without an error stays in the list as null, which keeps the later entries at their
    // positions.
    EXPECT_EQ(mac::toJson(HelperPutBackReply{{std::nullopt, "notAllowed"}}),
              mac::Json::parse(R"({"errors":[null,"notAllowed"]})"));
    EXPECT_EQ(mac::toJson(HelperServicesRequest{{"/Library/LaunchDaemons/a b.plist"}}),
              mac::Json::parse(R"({"files":["file:///Library/LaunchDaemons/a%20b.plist"]})"));
    EXPECT_EQ(mac::toJson(HelperServicesReply{{LaunchdActionResult::done(), LaunchdActionResult::refused("no label")}}),
              mac::Json::parse(R"({"results":[{"done":{}},{"refused":{"_0":"no label"}}]})"));
}

template <class T>
void expectSame(const T& value) {
    EXPECT_EQ(decodePayload<T>(encodePayload(value)), value);
}

TEST(HelperPayloads, SurviveTheRoad) {
    DeletionRequest item{.url = "/Applications/A.app", .root = "/Applications"};
    expectSame(SystemCleanRequest{{item}, true, {{std::nullopt, {"A"}}}});
    expectSame(HelperTrashRequest{{item, item}});
    expectSame(HelperTrashEmptyRequest{});
    // The byte 0xff is not valid UTF-8; a path has to survive the JSON text byte for byte all the
    // same.
    expectSame(HelperPutBackRequest{{{"/Library/a\xff", "/Users/ann/.Trash/a"}}});
    // An empty error text must not turn into "no error" on the way.
    expectSame(HelperPutBackReply{{std::nullopt, ""}});
    expectSame(HelperServicesRequest{{"/Library/LaunchDaemons/a b.plist"}});
    expectSame(HelperServicesReply{{LaunchdActionResult::failed("x")}});
}

TEST(HelperPayloads, NeedEveryFieldAndIgnoreOthers) {
    EXPECT_TRUE(decodePayload<HelperTrashEmptyRequest>(R"({"requests":[],"dryRun":true,"more":1})"));
    EXPECT_FALSE(decodePayload<HelperTrashEmptyRequest>(R"({"requests":[]})"));
    EXPECT_FALSE(decodePayload<HelperServicesRequest>(R"({"files":["https://example.org/a.plist"]})"));
    EXPECT_FALSE(decodePayload<HelperPutBackReply>(R"({"errors":[1]})"));
}

TEST(HelperIdentity, NamesAppAndHelper) {
    EXPECT_EQ(HelperIdentity::helperIdentifier("org.example"), "org.example.helper");
    EXPECT_EQ(HelperIdentity::appIdentifier("org.example.helper"), "org.example");
    // Just one suffix comes off. A name that consists of the suffix alone would leave nothing, so
    // it gives no app at all.
    EXPECT_EQ(HelperIdentity::appIdentifier("a.helper.helper"), "a.helper");
    EXPECT_EQ(HelperIdentity::appIdentifier(".helper"), std::nullopt);
    EXPECT_EQ(HelperIdentity::appIdentifier("org.example"), std::nullopt);
    EXPECT_EQ(HelperIdentity::requirement("a", "T"),
              R"(anchor apple generic and identifier "a" and certificate leaf[subject.OU] = "T")");
}

TEST(HelperUpdateCheck, ComparesCodes) {
    using enum HelperUpdateCheck::Verdict;
    struct Case {
        std::optional<std::string> running, bundle;
        HelperUpdateCheck::Verdict verdict;
    };
    // An absent code on either side, two empty ones, or "-" from the running helper give unknown.
    // A "-" in the bundle counts as a different code and gives outdated.
    const Case cases[] = {{"a", "a", current}, {"a", "b", outdated},         {"a", "-", outdated},
                          {"-", "a", unknown}, {std::nullopt, "a", unknown}, {"a", std::nullopt, unknown},
                          {"", "", unknown}};
    for (const Case& pair : cases)
        EXPECT_EQ(HelperUpdateCheck::verdict(pair.running, pair.bundle), pair.verdict);
    EXPECT_EQ(HelperUpdateCheck::shortCode("0123456789abcdef0123"), "0123456789abcdef");
    EXPECT_EQ(HelperUpdateCheck::shortCode(""), "-");
}

TEST(HelperActivity, ClosesOnlyWhenIdle) {
    HelperActivity activity;
    // An end without a begin must not push the count below zero, or the next begin would bring it
    // to 0 and work in progress would look idle.
    activity.end();
    EXPECT_EQ(activity.runningCount(), 0);
    EXPECT_TRUE(activity.begin());
    EXPECT_FALSE(activity.closeIfIdle());
    // Replies are counted apart from work: closing succeeds once the work has ended, though the
    // reply isn't out, and waitUntilIdle goes on waiting until endReply.
    activity.beginReply();
    activity.end();
    EXPECT_TRUE(activity.closeIfIdle());
    EXPECT_FALSE(activity.begin());
    EXPECT_FALSE(activity.waitUntilIdle(1ms)) << "a reply is still on its way";
    activity.endReply();
    EXPECT_TRUE(activity.waitUntilIdle(1ms));
}

} // namespace
