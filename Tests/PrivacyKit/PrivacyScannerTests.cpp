/*
 * Checks what a scan reports for a home: the sources in their order, and for each trace a count, a
 * size or the reason why there is none. The tests write the browsers' files themselves, intact or
 * damaged, and compare the readings as text. TraceReader is also called directly with files that
 * lie about their contents or would keep it busy for ages. The last test goes through the settings
 * from which ChromiumSync tells whether a kind of data is synced.
 */
#include <PrivacyKit/ChromiumSync.h>
#include <PrivacyKit/PrivacyScanner.h>
#include <PrivacyKit/TraceReader.h>

#include "ChromeHome.h"

#include <Data/Json.h>
#include <Data/PropertyList.h>
#include <filesystem>
#include <gmock/gmock.h>
#include <sys/stat.h>

using namespace norvale;
using namespace testing;
using namespace std::string_literals;

namespace {

/// "history=3 searches=1 …"
std::string readings(const PrivacySource& source) {
    // A reading without a number shows its reason instead, as in "history=unavailable(no access)".
    std::string text;
    for (const auto& trace : source.traces)
        text +=
            (text.empty() ? "" : " ") + std::string(mac::caseName(trace.kind)) + "=" + trace.reading.logDescription();
    return text;
}

std::vector<std::string> ids(const PrivacyScan& scan) {
    std::vector<std::string> result;
    for (const auto& source : scan.sources)
        result.push_back(source.id);
    return result;
}

} // namespace

TEST(PrivacyScanner, FindsSafariProfilesAndRecentItems) {
    ChromeHome home;
    home.addProfile("Profile 1");
    // Without its Preferences nobody can tell whether this profile syncs, which the last check
    // relies on.
    std::filesystem::remove(home / (home.chrome + "Profile 1/Preferences"));
    home.write(home.chrome + "Local State", R"({"profile": {"info_cache": {"Profile 1": {}, "Default": {"name": "Home"},
        "": {}, "..": {}, "../Chrome/Default": {}, "Default\u0000x": {}, "Gone": {}}}})");
    const auto scan = PrivacyScanner{home.path()}.scan(false);
    // Default comes first, although Local State lists it after Profile 1.
    ASSERT_THAT(ids(scan), ElementsAre("com.apple.Safari", "com.google.Chrome/Default", "com.google.Chrome/Profile 1",
                                       "recentItems"));
    EXPECT_THAT(readings(scan.sources[0]),
                AllOf(StartsWith("history=unavailable(no access) searches"), Not(HasSubstr("formEntries"))));
    const PrivacySource& chrome = scan.sources[1];
    // The tabs are given as a size, which depends on the files, so any number but zero will do.
    EXPECT_THAT(readings(chrome),
                MatchesRegex("history=3 searches=1 downloads=1 cookies=none formEntries=1 recentTabs=[1-9][0-9]*B "
                             "siteData=none"));
    EXPECT_EQ(chrome.profileName, "Home");
    EXPECT_TRUE(chrome.canRemove(chrome.traces[0]));
    // Not knowing counts as synced, the more careful answer.
    EXPECT_EQ(scan.sources[2].lock(scan.sources[2].traces[0]), TraceLock{TraceLock::Kind::synced}) << "can't tell";
}

TEST(PrivacyScanner, ShowsAStateThatItCannotRead) {
    TestHome home;
    const std::string state = "Library/Application Support/Google/Chrome/Local State";
    // Without a Local State, Chrome isn't listed at all.
    EXPECT_THAT(ids(PrivacyScanner{home.path()}.scan(false)), ElementsAre("com.apple.Safari", "recentItems"));
    home.write(state, R"({"profile": {"info_cache": {}}})");
    // A readable state without profiles adds no source either.
    EXPECT_EQ(PrivacyScanner{home.path()}.scan(false).sources.size(), 2u);
    // A state that can't be read has to show up as a third source, or Chrome's traces would go
    // unnoticed.
    const auto expectUnknown = [&](const char* what) {
        const auto sources = PrivacyScanner{home.path()}.scan(false).sources;
        ASSERT_EQ(sources.size(), 3u) << what;
        EXPECT_EQ(readings(sources[1]), "history=unavailable(unknown format)");
    };
    // No text, no JSON, JSON of the wrong kind, and a profile that is a number instead of an
    // object.
    for (const char* text : {"", "no JSON", "[]", R"({"profile": {"info_cache": {"Default": 1}}})"}) {
        home.write(state, text);
        expectUnknown(text);
    }
    // 4 TiB in name, without data behind it. Reading the file whole would ask for that much
    // memory.
    std::filesystem::resize_file(home / state, std::uintmax_t{1} << 42);
    expectUnknown("a false size");
}

TEST(PrivacyScanner, ReadsWhatSafariKeeps) {
    TestHome home;
    const std::string container = "Library/Containers/com.apple.Safari/Data/Library/";
    home.makeFolder("Library/Safari");
    home.makeFolder(container + "WebKit/WebsiteData");
    database::execute(home / "Library/Safari/History.db", "CREATE TABLE history_items(url); INSERT INTO history_items "
                                                          "VALUES (1), (2)");
    // A property list with a single key, in binary form.
    const auto list = [](const char* key, mac::PropertyList value) {
        return mac::PropertyList(mac::PropertyList::Dictionary{{key, std::move(value)}}).binary();
    };
    // Text where a list belongs is an unknown format, not zero downloads.
    home.write("Library/Safari/Downloads.plist", list("DownloadHistory", "no list"));
    home.write("Library/Safari/RecentlyClosedTabs.plist",
               list("ClosedTabOrWindowPersistentStates", mac::PropertyList::Array{1, 2, 3}));
    // The file is readable but has no entry for searches, which counts as 0.
    home.write(container + "Preferences/com.apple.Safari.plist", list("Other", 1));
    // The suffix s keeps the zero bytes, at the first of which a plain literal would end.
    home.write(container + "Cookies/Cookies.binarycookies", "cook\0\0\0\0"s);
    EXPECT_EQ(readings(PrivacyScanner{home.path(), true}.scan(false).sources[0]),
              "history=2 searches=0 downloads=unavailable(unknown format) cookies=0 recentTabs=3 siteData=0B");
}

TEST(TraceReader, CountsCookiesWhateverTheFileClaims) {
    // The 5 is the number of cookies, lowest byte first, unlike the numbers in the file's header.
    const auto page = "\0\0\1\0\5\0\0\0"s;
    // Two pages of 8 bytes with 5 cookies each make 10.
    EXPECT_EQ(TraceReader::cookieCount("cook\0\0\0\2\0\0\0\x08\0\0\0\x08"s + page + page), 10);
    // Among these are a wrong first word, more pages than the file can hold, a page that is
    // missing, a size beyond the end and a second page that starts wrongly. One bad page spoils
    // the whole count, so the 5 of the first isn't returned.
    for (const auto& bytes : {""s, "cook"s, "cake\0\0\0\0"s, "cook\xff\xff\xff\xff"s, "cook\0\0\0\1\0\0\0\x08"s,
                              "cook\0\0\0\2\xff\xff\xff\xff\0\0\0\x08"s + page + page,
                              "cook\0\0\0\2\0\0\0\x08\0\0\0\x08"s + page + "\0\0\2\0\5\0\0\0"s})
        EXPECT_EQ(TraceReader::cookieCount(bytes), std::nullopt) << bytes;
}

TEST(TraceReader, AnswersForEveryFile) {
    TempFolder folder;
    // A space, # and ? need escaping in a URI, where the last two would end the path.
    const std::string database = folder / "History #1?.db", unknown = "unavailable(unknown format)";
    const auto count = [&](const std::string& path) { return TraceReader::countRows("urls", path).logDescription(); };
    // A file that isn't there is "none", unlike one that can't be read.
    EXPECT_EQ(count(database), "none");
    database::execute(database, "CREATE TABLE urls(url); INSERT INTO urls VALUES (1)");
    EXPECT_EQ(count(database), "1");
    // A missing table isn't an empty one, so it gives no 0.
    EXPECT_EQ(TraceReader::countRows("visits", database).logDescription(), unknown);
    ::mkfifo((folder / "pipe").c_str(), 0600);
    // Opening a pipe to read waits until somebody writes, so a reader that just opened it would
    // hang here.
    for (const auto& path : {folder / "pipe", folder.path(), folder.write("text", "text")}) {
        EXPECT_EQ(count(path), unknown);
        EXPECT_EQ(TraceReader::plistCount("key", path).logDescription(), unknown);
        EXPECT_EQ(TraceReader::countCookies(path).logDescription(), unknown);
    }

    // What a browser has in its log counts, too.
    auto browser = DatabaseConnection::open(database, SQLITE_OPEN_READWRITE);
    // The connection stays open, so the second row is still in the log when it is counted.
    ASSERT_TRUE(browser->execute("PRAGMA journal_mode=WAL; INSERT INTO urls VALUES (2)"));
    EXPECT_THAT(TraceReader::readOnlyURI(database), EndsWith("/History%20%231%3F.db?mode=ro"));
    EXPECT_EQ(count(database), "2");
}

TEST(TraceReader, EndsWithTablesThatDoNot) {
    TempFolder folder;
    const std::string file = folder / "History", unknown = "unavailable(unknown format)";
    // 5000 bytes don't fit in a page of 512, so this one row runs over many pages. The view
    // repeats its row without end, so counting it has to be given up at some point.
    database::execute(file, "PRAGMA page_size=512; CREATE TABLE urls(a); INSERT INTO urls VALUES (zeroblob(5000)); "
                            "CREATE VIEW endless AS WITH n(i) AS (SELECT 1 UNION ALL SELECT 1 FROM n) SELECT i FROM n");
    EXPECT_EQ(TraceReader::countRows("urls", file).logDescription(), "1");
    EXPECT_EQ(TraceReader::countRows("endless", file).logDescription(), unknown);

    // In place of the table's first page come seven, each with 80 entries that all lead to the next one.
    auto pages = folder.read("History");
    // The table's only page, the second of the file, is saved before the loop writes over it.
    const auto lastPage = pages.substr(512, 512);
    // Pages 2 to 8 each lead to the next. With 80 ways at each of seven levels, that makes about
    // 21 million million paths through a tiny file.
    for (char number = 2; number < 9; ++number) {
        const std::string next{0, 0, 0, char(number + 1)};
        auto page = "\5\0\0\0\x50\1\xFB\0"s + next;
        // All 80 entries point to the same place, 0x1FB or 507.
        for (int entry = 0; entry < 80; ++entry)
            page += "\1\xFB";
        // 507 bytes, 4 for the next page's number and 1 more make the 512 of a page.
        page.resize(0x1FB);
        pages.replace(512u * (number - 1u), 512, page + next + "\1");
    }
    // The true page becomes number 9, so every path ends at real data and no page leads back to an
    // earlier one.
    folder.write("History", pages.replace(512 * 8, 512, lastPage));
    EXPECT_EQ(TraceReader::countRows("urls", file).logDescription(), unknown);
}

TEST(ChromiumSync, FollowsTheAccount) {
    // The info has to be valid JSON, as it is used unchecked. Preferences may be damaged and are
    // then replaced by an empty value.
    const auto state = [](const char* kind, const char* info, const char* preferences) {
        return std::string(mac::caseName(
            ChromiumSync::state(kind, *mac::decode(info), mac::decode(preferences).value_or(mac::Json()))));
    };
    const char* consented = R"({"is_consented_primary_account": true, "user_name": "a"})";
    // With "keep_everything_synced" off, the single switches decide: typed_urls is off and
    // autofill on.
    const char* chosen = R"({"sync": {"keep_everything_synced": false, "typed_urls": false, "autofill": true}})";
    // Here the types are listed for each account, and one that isn't listed, like autofill, is
    // off.
    const char* perAccount = R"({"sync": {"selected_types_per_account": {"x": {"sync.typed_urls": true}}}})";
    // An account without consent and without a list of types gives "unknown". With consent and no
    // switches at all, the answer is "on".
    const struct {
        const char *kind, *info, *preferences, *expected;
    } cases[] = {
        {"typed_urls", "{}", "damaged", "unknown"},
        {"typed_urls", "{}", "{}", "off"},
        {"typed_urls", R"({"user_name": "a"})", "{}", "unknown"},
        {"typed_urls", "{}", R"({"account_info": [{}]})", "unknown"},
        {"autofill", consented, R"({"sync": {}})", "on"},
        {"typed_urls", consented, chosen, "off"},
        {"autofill", consented, chosen, "on"},
        {"typed_urls", R"({"user_name": "a"})", perAccount, "on"},
        {"autofill", R"({"user_name": "a"})", perAccount, "off"},
    };
    for (const auto& [kind, info, preferences, expected] : cases)
        EXPECT_EQ(state(kind, info, preferences), expected) << kind << info << preferences;
}
