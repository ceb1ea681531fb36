/*
 * Tests three finders that decide what may be offered for removal: broken preference files,
 * temporary folders of archived Claude sessions, and older versions of a tool. The first two work
 * on files written into a temporary folder, the third on names alone. The cases lean towards
 * caution: where a file, a record or a name can't be judged clearly, the expected answer is mostly
 * to offer nothing.
 */
#include <gtest/gtest.h>

#include <CleanupEngine/BrokenPlists.h>
#include <CleanupEngine/ClaudeSessions.h>
#include <CleanupEngine/OlderVersions.h>
#include <CoreKit/LogRecorder.h>
#include <Data/Json.h>
#include <Data/PropertyList.h>
#include <Files/Attributes.h>
#include <Support/TempFolder.h>

#include <filesystem>

namespace norvale {
namespace {

using Kind = BrokenPlists::State::Kind;

TEST(BrokenPlists, tellsBrokenFilesFromHealthyOnes) {
    TempFolder folder;
    // A file must hold a dictionary to count as valid, so a well-formed list is broken too. Empty,
    // zero-filled and cut-off files are broken, but an extension in capitals means the file isn't
    // judged at all.
    const struct {
        const char* name;
        std::string bytes;
        Kind kind;
    } cases[] = {
        {"binary.plist", mac::PropertyList().binary(), Kind::valid},
        {"xml.plist", mac::PropertyList().xml(), Kind::valid},
        {"old.plist", "{ a = 1; }", Kind::valid},
        {"list.plist", mac::PropertyList(mac::PropertyList::Array{1}).xml(), Kind::broken},
        {"empty.plist", "", Kind::broken},
        {"zeros.plist", std::string(4096, '\0'), Kind::broken},
        {"cut off.plist", "<plist><dict><key>a</key>", Kind::broken},
        {"upper.PLIST", "", Kind::skipped},
    };
    for (const auto& [name, bytes, kind] : cases)
        EXPECT_EQ(BrokenPlists::check(folder.write(name, bytes)).kind, kind) << name;

    // Leads to a file that is broken, so skipping it shows that links aren't followed.
    std::filesystem::create_symlink("empty.plist", folder / "link.plist");
    EXPECT_EQ(BrokenPlists::check(folder / "link.plist").kind, Kind::skipped);
    EXPECT_EQ(BrokenPlists::check(folder / "gone.plist"), (BrokenPlists::State{Kind::unreadable, 2}));
}

// A file can change between the scan and the removal. Here c.plist is valid by now and b.plist is
// gone, so both move to others in the order given, and a.plist alone stays up for removal.
TEST(BrokenPlists, looksAgainBeforeRemoval) {
    TempFolder folder;
    const DeletionRequest stillBroken{.url = folder.write("a.plist", "")}, gone{.url = folder / "b.plist"},
        rewritten{.url = folder.write("c.plist", mac::PropertyList().xml())};
    const auto result = BrokenPlists::recheck({rewritten, stillBroken, gone});
    EXPECT_EQ(result.broken, std::vector{stillBroken});
    EXPECT_EQ(result.others, (std::vector{rewritten, gone}));
}

class ClaudeSessionsTests : public testing::Test {
protected:
    // Taken once, so that the ages of the records and the finder's clock agree to the fraction of
    // a minute.
    const mac::Date now = mac::now();

    // Writes one session record in a numbered file, so that records don't overwrite each other.
    // The time is stored in milliseconds since 1970; a negative age leaves it out.
    void record(const std::string& id, const mac::Json& fields, double minutesIdle) {
        mac::Json json = fields;
        json["cliSessionId"] = id;
        if (minutesIdle >= 0) json["lastActivityAt"] = (mac::unixSeconds(now) - minutesIdle * 60) * 1000;
        home.write(sessions + "/account/project/local_" + std::to_string(++count) + ".json", mac::encodePretty(json));
    }

    // Asks about the folders of the given sessions, plus one fixed name that goes with every call.
    // The result maps a folder's name to the title to show.
    std::map<std::string, std::string> archived(const std::vector<std::string>& ids) const {
        std::set<std::string> names{"000000000000"};
        for (const std::string& id : ids)
            names.insert(ClaudeSessions::folderKey(id));
        return ClaudeSessions::archivedFolders(home.path(), names, now);
    }

    const std::string sessions = "Library/Application Support/Claude/claude-code-sessions";
    TempFolder home;
    int count = 0;
};

TEST_F(ClaudeSessionsTests, offerOnlyWhatNobodyUses) {
    using ClaudeSessions::folderKey;
    EXPECT_EQ(folderKey("abc"), "500253700074");

    // The records at 60.01 and 59 minutes sit on either side of the idle time that is needed. This
    // one also names a second session, whose folder is offered under the same title.
    record("old", {{"isArchived", true}, {"title", "Old work"}, {"lastAssistantCliSessionId", "assistant"}}, 60.01);
    record("untitled", {{"isArchived", true}}, 5000);
    record("recent", {{"isArchived", true}}, 59);
    record("open", {{"isArchived", false}}, 5000);
    record("undated", {{"isArchived", true}}, -1);
    record("shared", {{"isArchived", true}}, 5000);
    // Isn't archived and refers to the archived session "shared", which therefore counts as in
    // use.
    record("other", {{"lastAssistantCliSessionId", "shared"}}, 5000);
    record("not asked for", {{"isArchived", true}}, 5000);

    // An untitled session is shown by its folder's name. The record "not asked for" would qualify,
    // but its folder isn't among the names passed in.
    const std::map<std::string, std::string> expected{{folderKey("old"), "Old work"},
                                                      {folderKey("assistant"), "Old work"},
                                                      {folderKey("untitled"), folderKey("untitled")}};
    EXPECT_EQ(archived({"old", "assistant", "untitled", "recent", "open", "undated", "shared", "other"}), expected);
}

TEST_F(ClaudeSessionsTests, offerNothingWhenARecordIsUnreadable) {
    LogRecorder log;
    EXPECT_TRUE(archived({"old"}).empty());
    record("old", {{"isArchived", true}}, 5000);
    EXPECT_EQ(archived({"old"}).size(), 1u);
    // The time is text instead of a number. One such record empties the whole result, since it
    // might belong to a session that still uses one of the folders.
    home.write(sessions + "/account/project/local_x.json", R"({"lastActivityAt": "yesterday"})");
    EXPECT_TRUE(archived({"old"}).empty());

    const auto lines = log.lines();
    ASSERT_EQ(lines.size(), 3u);
    EXPECT_EQ(lines[0],
              "[INFO] [cleanup] Claude sessions: no session records at " + home / sessions + "; nothing listed");
    // The two folders are the one asked about and the fixed name that archived() adds.
    EXPECT_EQ(lines[1], "[INFO] [cleanup] Claude sessions: records=1 folders=2 inUse=0 archived=1");
    EXPECT_EQ(lines[2], "[ERROR] [cleanup] Claude sessions: unreadable record local_x.json; nothing listed");
}

// Versions are compared part by part as numbers, and just between names with the same text around
// them. 1.2 and 1.2.0 are equal, so neither is older, but both are older than 1.2.0.1.
// "app-1.0.zip" and "app-2.0" differ in their endings and aren't compared, and "v1..2" doesn't
// count as a version, which leaves v1 older than v2.
TEST(OlderVersions, compareOnlyNamesOfOneFamily) {
    const struct {
        std::vector<std::string> names;
        std::set<std::string> older;
    } cases[] = {
        {{"18.17.1", "20.11.0", "16.20.2"}, {"18.17.1", "16.20.2"}},
        {{"tool-1.9", "tool-1.10", "other-1.0"}, {"tool-1.9"}},
        {{"sdk-1.2", "sdk-1.2.0"}, {}},
        {{"sdk-1.2", "sdk-1.2.0", "sdk-1.2.0.1"}, {"sdk-1.2", "sdk-1.2.0"}},
        {{"app-1.0.zip", "app-2.0"}, {}},
        {{"v1..2", "v1", "v2"}, {"v1"}},
        {{"a1", "a99999999999999999999"}, {"a99999999999999999999"}},
        {{"a1\u0301", "a2"}, {}},
        {{"notes", "plans"}, {}},
    };
    for (const auto& [names, older] : cases)
        EXPECT_EQ(OlderVersions::olderVersionNames(names), older) << names[0];
}

} // namespace
} // namespace norvale
