/*
 * Pins down the JSON text in which requests, results, reports and trash records are exchanged and
 * stored, and the sums a DeletionReport makes. expectForm compares the encoded text letter by
 * letter and then reads the expected text back, so a change on either side shows. faultOf serves
 * the texts that must be refused. The DeletionReport tests at the end need no JSON: they count,
 * merge and summarise outcomes built from the shared request.
 */
#include <SafeDelete/DeletionReport.h>
#include <SafeDelete/PutBack.h>
#include <SafeDelete/RunningAppInfo.h>
#include <SafeDelete/TrashRecord.h>

#include <Data/Json.h>

#include "Print.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

using namespace norvale;
using namespace std::chrono_literals;

namespace {

// The space in the url and the slash at the end of the root are there on purpose: the first must
// become %20, and the second must survive the way there and back.
const DeletionRequest request = {
    .url = "/Users/u/Library/Caches/My App",
    .root = "/Users/u/Library/Caches/",
    .contentsOnly = false,
    .mode = DeletionMode::trash,
    .ownerBundleIDs = {"com.example.app"},
    .expectedBytes = 4096,
};

/// The text that crosses to the other program, and the way back.
template <class Value>
void expectForm(const Value& value, const std::string& text) {
    // Keys stand in alphabetical order and slashes are escaped, and both are part of the
    // comparison.
    EXPECT_EQ(mac::encodeCompact(value.toJson()), text);
    auto json = mac::decode(text);
    ASSERT_TRUE(json) << json.error();
    auto read = Value::fromJson(*json);
    ASSERT_TRUE(read) << read.error();
    EXPECT_EQ(*read, value);
}

// Gives an empty text when the value could be read. The text must be valid JSON, since the decoded
// result is used without a check.
template <class Value>
std::string faultOf(const std::string& text) {
    auto read = Value::fromJson(*mac::decode(text));
    return read ? "" : read.error();
}

} // namespace

TEST(WireForm, requestsKeepFolderURLs) {
    expectForm(request,
               R"({"contentsOnly":false,"expectedBytes":4096,"mode":"trash","ownerBundleIDs":["com.example.app"],)"
               R"("root":"file:\/\/\/Users\/u\/Library\/Caches\/",)"
               R"("url":"file:\/\/\/Users\/u\/Library\/Caches\/My%20App"})");
}

TEST(WireForm, results) {
    // A case is an object with its name as the one key. An unnamed value inside it gets the key
    // "_0", and a case without values holds an empty object.
    expectForm(DeletionResult(DeletionResult::wouldDelete), R"({"wouldDelete":{}})");
    expectForm(DeletionResult(SkipReason::notFound), R"({"skipped":{"_0":{"notFound":{}}}})");
    expectForm(DeletionResult(SkipReason::running("Mail")), R"({"skipped":{"_0":{"appRunning":{"_0":"Mail"}}}})");
    // The message is made from the code: 13 is EACCES.
    expectForm(DeletionResult::failure(13), R"({"failed":{"code":13,"message":"Permission denied"}})");
}

// The count of attoseconds has 128 bits: a signed upper half, then an unsigned lower one. 20 s are
// 2 * 10^19, which is 1 * 2^64 + 1553255926290448384. -1 ns is -10^9, so the upper half is -1 and
// the lower 2^64 - 10^9.
TEST(WireForm, durationsAreTwoHalvesOfAttoseconds) {
    const std::pair<std::chrono::nanoseconds, std::string> cases[] = {
        {0s, "[0,0]"},
        {1500ms, "[0,1500000000000000000]"},
        {10s, "[0,10000000000000000000]"}, // needs an unsigned number
        {20s, "[1,1553255926290448384]"},
        {-1ns, "[-1,18446744072709551616]"},
    };
    for (const auto& [duration, text] : cases)
        expectForm(DeletionReport{.duration = duration},
                   R"({"dryRun":false,"duration":)" + text + R"(,"outcomes":[],"wasCancelled":false})");
}

TEST(WireForm, reportWithEverything) {
    DeletionReport report{
        .outcomes = {{request, DeletionResult::trashed, "/Users/u/.Trash/My App"}},
        .dryRun = true,
        .freeBytesBefore = 10,
        .freeBytesAfter = 30,
    };
    auto json = report.toJson();
    EXPECT_EQ(DeletionReport::fromJson(json), report);
    EXPECT_EQ(json["freeBytesBefore"], 10);
    // Here the slashes are bare, as they are escaped only when the value becomes text.
    EXPECT_EQ(json["outcomes"][0]["trashedTo"], "file:///Users/u/.Trash/My%20App");
}

TEST(WireForm, historyAndPutBack) {
    TrashRecord record{
        .id = *mac::Uuid::parse("E621E1F8-C36C-495A-93FC-0C247A3E6E5F"),
        .date = *mac::decodeDate("2026-01-31T10:00:00Z"),
        .files = {{"/Users/u/a", "/Users/u/.Trash/a", 7}},
    };
    expectForm(
        record,
        R"({"date":"2026-01-31T10:00:00Z",)"
        R"("files":[{"bytes":7,"original":"file:\/\/\/Users\/u\/a","trashed":"file:\/\/\/Users\/u\/.Trash\/a"}],)"
        R"("id":"E621E1F8-C36C-495A-93FC-0C247A3E6E5F"})");
    // A birth date is written only if there is one. This one is far above 2^53, so a reader that
    // went through a double would lose its last digits.
    expectForm(TrashedItem{"/a", "/b", 7, 1'700'000'000'123'456'789},
               R"({"birth":1700000000123456789,"bytes":7,"original":"file:\/\/\/a","trashed":"file:\/\/\/b"})");
    expectForm(PutBackItem{"/a", "/b"}, R"({"original":"file:\/\/\/a","trashed":"file:\/\/\/b"})");
    expectForm(RunningAppInfo{.names = {"Mail"}}, R"({"names":["Mail"]})");
}

// Keys that aren't known are passed over, not counted: one unknown key alone makes zero cases, and
// beside a known one it does no harm. The value of a known key must still be an object.
TEST(WireForm, aCaseIsExactlyOneKnownKey) {
    const std::string oneExpected = "Invalid number of keys found, expected one.";
    EXPECT_EQ(faultOf<SkipReason>(R"({"notFound":{},"cancelled":{}})"), oneExpected);
    EXPECT_EQ(faultOf<SkipReason>(R"({"somethingElse":{}})"), oneExpected);
    EXPECT_EQ(faultOf<SkipReason>(R"({"notFound":{"more":1},"somethingElse":{}})"), "");
    EXPECT_NE(faultOf<SkipReason>(R"({"notFound":1})"), "");
}

TEST(WireForm, refusesWhatIsNoFileURL) {
    auto json = request.toJson();
    // The rest of the request stays valid, so the url alone decides. %00 would put a zero byte
    // into the path, where C functions take it for the end.
    for (const char* url : {"https://example.com/a", "/Users/u/a", "file:///a%00b", ""}) {
        json["url"] = url;
        EXPECT_FALSE(DeletionRequest::fromJson(json)) << url;
    }
}

TEST(DeletionReport, countsAndMerges) {
    auto outcome = [](DeletionResult result, std::int64_t bytes) {
        DeletionOutcome made{request, std::move(result), std::nullopt};
        made.request.expectedBytes = bytes;
        return made;
    };
    DeletionReport first{
        .outcomes = {outcome(DeletionResult::trashed, 100), outcome(SkipReason::notFound, 50),
                     outcome(DeletionResult::wouldDelete, 25)},
        .dryRun = true,
        .freeBytesBefore = 10,
        .duration = 1s,
    };
    EXPECT_EQ(first.handledCount(), 2u);
    // What was trashed and what would be deleted count as handled: 100 + 25. The 50 skipped bytes
    // don't.
    EXPECT_EQ(first.handledBytes(), 125);
    EXPECT_EQ(first.skippedCount(), 1u);
    // With no figure for afterwards there is no difference to give.
    EXPECT_EQ(first.freedBytes(), std::nullopt);

    auto merged = first.merging({.outcomes = {outcome(DeletionResult::failure(2), 1)},
                                 .wasCancelled = true,
                                 .freeBytesBefore = 20,
                                 .freeBytesAfter = 5,
                                 .duration = 2s});
    EXPECT_EQ(merged.outcomes.size(), 4u);
    // A merged report is a dry run only if both were, but one cancelled part is enough to make it
    // cancelled.
    EXPECT_FALSE(merged.dryRun);
    EXPECT_TRUE(merged.wasCancelled);
    // The first report lacks the figure for afterwards, so its 10 before stand against the other's
    // 5 after: 5 - 10 = -5.
    EXPECT_EQ(merged.freedBytes(), -5);
    EXPECT_EQ(merged.duration, 3s);

    // Two disks, so the gains are added: 7 + 20 = 27. Setting the last figure against the first
    // would give 8920.
    const DeletionReport home{.freeBytesBefore = 100, .freeBytesAfter = 107},
        otherDisk{.freeBytesBefore = 9000, .freeBytesAfter = 9020};
    EXPECT_EQ(home.merging(otherDisk).freedBytes(), 27);
    EXPECT_EQ(home.merging({}).freedBytes(), 7);
    EXPECT_EQ(DeletionReport().merging(otherDisk).freedBytes(), 20);
}

TEST(DeletionReport, summaryNamesReasonsInOrder) {
    auto summary = [](std::vector<DeletionResult> results) {
        std::vector<DeletionOutcome> outcomes;
        for (auto& result : results)
            outcomes.push_back({request, result, std::nullopt});
        return DeletionReport::skipSummary(outcomes);
    };
    // The protected path was given first but is named last, so the order isn't that of the
    // outcomes. The leading space lets the text follow straight on a log line.
    EXPECT_EQ(summary({SkipReason::protectedPath, SkipReason::notFound, SkipReason::notFound, DeletionResult::deleted}),
              " skipReasons=[not found x2, protected location x1] (paths: deletions.log)");
    // Cancelled items, running apps and failures are no part of this summary, and with nothing to
    // name it is empty.
    EXPECT_EQ(summary({SkipReason::cancelled, SkipReason::running("Mail"), DeletionResult::failure(1)}), "");
}
