#include <LaunchdKit/LaunchdActionResult.h>
#include <LaunchdKit/LaunchdControlling.h>
#include <LaunchdKit/LaunchdOwnership.h>
#include <LaunchdKit/LaunchdPlist.h>

#include <Data/Json.h>
#include <Support/TempFolder.h>

#include <gtest/gtest.h>

namespace norvale {
namespace {

TEST(LaunchdJobStatus, IsReadFromTheJobsOwnLines) {
    auto status = LaunchdJobStatus::parsePrint("gui/501/org.example = {\n"
                                               "\tpath = /Library/LaunchAgents/org.example.plist \n"
                                               "\tpath = /second\n"
                                               "\tendpoints = {\n"
                                               "\t\tpid = 7\n"
                                               "\t\tparent bundle identifier = org.nested\n"
                                               "\t}\n"
                                               "\tpid = 12\n"
                                               "}\n");
    EXPECT_EQ(status, (LaunchdJobStatus{"/Library/LaunchAgents/org.example.plist", std::nullopt, 12}));

    EXPECT_EQ(LaunchdJobStatus::parsePrint(
                  "\tpath = (submitted by smd)\n\tparent bundle identifier = org.example\n\tpid = 1x"),
              (LaunchdJobStatus{std::nullopt, "org.example", std::nullopt}));
}

TEST(LaunchdLabel, ProtectsTheSystemAndTheCommandLine) {
    for (auto label : {"org.example.agent_2", "com.apple", "org.éxample", "a-b"})
        EXPECT_TRUE(LaunchdLabel::isValid(label)) << label;
    for (auto label : {"", "-w", "com.apple.dock", "COM.Apple.dock", "a b", "a/b", "a@b", "a\n", "a\xff"})
        EXPECT_FALSE(LaunchdLabel::isValid(label)) << label;
}

TEST(LaunchdPlist, GivesTheLabelAndTheIdentifier) {
    TempFolder folder;
    auto plist = [](std::string key, std::string value) {
        return "<plist><dict><key>" + key + "</key>" + value + "</dict></plist>";
    };
    EXPECT_EQ(LaunchdPlist::label(folder.write("a", plist("Label", "<string>org.a</string>"))), "org.a");
    EXPECT_EQ(LaunchdPlist::label(folder.write("b", plist("Label", "<string></string>"))), std::nullopt);
    EXPECT_EQ(LaunchdPlist::label(folder.write("c", "damaged")), std::nullopt);
    EXPECT_EQ(LaunchdPlist::label(folder / "missing"), std::nullopt);
    folder.write("A.app/Contents/Info.plist", plist("CFBundleIdentifier", "<string>org.a</string>"));
    EXPECT_EQ(LaunchdPlist::bundleIdentifier(folder / "A.app"), "org.a");
}

template <class T>
void expectCoding(const T& value, const char* text) {
    EXPECT_EQ(mac::encodeCompact(value.toJson()), text);
    EXPECT_EQ(T::fromJson(*mac::decode(text)), value) << text;
}

TEST(LaunchdValues, TravelAsJSON) {
    expectCoding(LaunchdDomain::user(501), R"({"user":{"_0":501}})");
    expectCoding(LaunchdDomain::system(), R"({"system":{}})");
    expectCoding(LaunchdOwnership::plistFile("a"), R"({"plistFile":{"_0":"a"}})");
    expectCoding(LaunchdOwnership::parentBundle("b"), R"({"parentBundle":{"_0":"b"}})");
    expectCoding(LaunchdActionResult::done(), R"({"done":{}})");
    expectCoding(LaunchdActionResult::notOurs("c"), R"({"notOurs":{"_0":"c"}})");

    for (auto text : {"{}", R"({"other":{}})", R"({"user":{"_0":1},"system":{}})"})
        EXPECT_EQ(LaunchdDomain::fromJson(*mac::decode(text)).error(), "Invalid number of keys found, expected one.");
    EXPECT_TRUE(LaunchdDomain::fromJson(*mac::decode(R"({"system":{"a":1},"other":2})")));
    for (auto text :
         {R"({"user":{}})", R"({"user":{"_0":-1}})", R"({"user":{"_0":4294967296}})", R"({"system":1})", "[]"})
        EXPECT_FALSE(LaunchdDomain::fromJson(*mac::decode(text))) << text;
    for (auto text : {R"({"failed":{}})", R"({"done":1})", R"({"done":{},"failed":{"_0":"a"}})"})
        EXPECT_FALSE(LaunchdActionResult::fromJson(*mac::decode(text))) << text;
}

} // namespace
} // namespace norvale
