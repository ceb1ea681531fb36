/*
 * Lets PrivacyCleaner remove traces from a made-up home and checks the results, the rows and files
 * left, and the log of deletions. remove() marks kinds of one source, hands over the apps that are
 * open and returns each outcome as text. While it works, the cleaner asks again for the open apps
 * through a callback, which lets a test open Chrome halfway. One test goes further and ends the
 * process at each step that SQLite takes on disk.
 */
#include <PrivacyKit/ChromiumCleaner.h>
#include <PrivacyKit/PrivacyCleaner.h>

#include "ChromeHome.h"
#include "FaultyDisk.h"

#include <Files/Path.h>
#include <Services/SharedFileList.h>
#include <filesystem>
#include <gmock/gmock.h>
#include <sys/wait.h>
#include <unistd.h>

using namespace norvale;
using namespace testing;
using enum PrivacyTraceKind;

namespace {

const RunningAppInfo openChrome{"com.google.Chrome", {"Google Chrome"}};

/// Lists that the system doesn't let go.
struct StubbornLists : RecentItemsHandling {
    // Still has an entry whenever it is asked, in keeping with a clear() that fails.
    TraceReading reading(PrivacyTraceKind) const override { return TraceReading::count(1); }
    bool clear(PrivacyTraceKind) const override { return false; }
};

struct PrivacyCleanerTest : Test {
    // Has to come before the cleaner, whose paths are taken from it.
    ChromeHome home;
    std::vector<RunningAppInfo> open;
    int looks = 0, opensAtLook = 0; ///< Chrome is opened when the cleaner looks for the n-th time
    PrivacyCleaner cleaner{{home.path(), true},
                           {DeletionScope::Home{home.path()}, {}, home / "deletions.log"},
                           [this] {
                               // 0 opens nothing, since the first look already counts as 1. With
                               // 2, the first look finds Chrome closed, and the second and all
                               // later ones find it open.
                               if (++looks == opensAtLook) open.push_back(openChrome);
                               return open;
                           },
                           home / "T/PrivacyBackup"};

    /// The results in the order of the scan.
    std::vector<std::string> remove(const std::set<PrivacyTraceKind>& kinds,
                                    const std::string& source = "com.google.Chrome/Default") {
        // A set has an order of its own, so tests with several different results rely on the order
        // of the scan.
        std::set<PrivacyTraceID> marked;
        for (auto kind : kinds)
            marked.insert({source, kind});
        std::vector<std::string> results;
        for (const auto& outcome : cleaner.remove(marked, open))
            results.push_back(outcome.result.logText());
        // The backup would hold what was just removed, so its folder has to be gone after
        // failures, too.
        EXPECT_FALSE(home.has("T/PrivacyBackup"));
        return results;
    }
    std::string journal() const { return home.read("deletions.log"); }
};

} // namespace

TEST_F(PrivacyCleanerTest, RemovesEachKindAndNothingBesides) {
    EXPECT_THAT(remove({downloads, formEntries, recentTabs}), Each("removed"));
    // Two counts side by side: "00" is no download and no form entry.
    EXPECT_EQ(home.count(home.history, "downloads") + home.count(home.webData, "autofill"), "00");
    // The folders themselves stay, and just the tabs in them go.
    EXPECT_TRUE(home.hasFile("Sessions") && home.hasFile("Sessions_Encrypted"));
    EXPECT_FALSE(home.hasFile("Sessions/Tabs_1") || home.hasFile("Sessions_Encrypted/Tabs_1"));
    EXPECT_FALSE(home.hasFile("DownloadMetadata") || home.hasFile("shared_proto_db"));
    // The downloads are in the same database as the visited pages, which have to stay.
    EXPECT_EQ(home.count(home.history, "urls"), "3");
    EXPECT_TRUE(home.hasFile("Favicons") && home.hasFile("Shortcuts"));

    EXPECT_THAT(remove({searches}), ElementsAre("removed"));
    // Shortcuts go with the searches, but Favicons stay until the history goes.
    EXPECT_FALSE(home.hasFile("Shortcuts"));
    EXPECT_TRUE(home.hasFile("Favicons") && home.hasFile("DIPS"));

    EXPECT_THAT(remove({history}), ElementsAre("removed"));
    EXPECT_EQ(home.count(home.history, "urls") + home.count(home.history, "keyword_search_terms"), "00");
    for (const char* file :
         {"Favicons", "Favicons-journal", "Visited Links", "DIPS", "../segmentation_platform/ukm_db"})
        EXPECT_FALSE(home.hasFile(file)) << file;

    // One row in each table. They share their databases with what was removed.
    EXPECT_EQ(home.count(home.webData, "credit_cards") + home.count(home.history, "meta"), "11");
    EXPECT_TRUE(home.hasFile("Bookmarks") && home.hasFile("Login Data"));
    EXPECT_THAT(journal(), HasSubstr("PRIVACY cleared rows=5 in com.google.Chrome History"));
    EXPECT_THAT(remove({history, cookies, siteData}), Each("failed(notAllowed)")) << "nothing is left of it";
}

TEST_F(PrivacyCleanerTest, TouchesNothingOfAnOpenBrowser) {
    open = {openChrome};
    // The bytes are compared, as a count of rows wouldn't show every write.
    const auto before = home.read(home.chrome + "Default/History");
    EXPECT_THAT(remove({history, searches, formEntries, recentTabs}), Each("failed(appOpen)"));
    EXPECT_EQ(home.read(home.chrome + "Default/History"), before);
    EXPECT_TRUE(home.hasFile("Sessions/Tabs_1"));
}

/// Whatever an app is called, it doesn't own the profile "Default".
TEST_F(PrivacyCleanerTest, OnlyTheBrowserItselfHoldsItsFilesBack) {
    // The name contains "Default", like the profile's, but the identifier is not Chrome's.
    open = {{"com.example.folders", {"Default Folders"}}};
    EXPECT_THAT(remove({history, formEntries, recentTabs}), Each("removed"));
    EXPECT_FALSE(home.hasFile("Favicons"));
}

TEST_F(PrivacyCleanerTest, WhatCannotBeExaminedIsNotCalledRemoved) {
    const auto tabs = home / (home.chrome + "Default/Sessions_Encrypted");
    std::filesystem::remove_all(tabs);
    // Following the link fails with an error other than "not found", so nobody can tell whether
    // tabs are left.
    std::filesystem::create_symlink(tabs, tabs); // leads to itself
    AppsSeenOpen openApps({}, cleaner.runningApps);
    const ChromiumCleaner chrome{mac::parent(tabs), "com.google.Chrome", cleaner.deleter, openApps, {}};
    EXPECT_EQ(chrome.remove(recentTabs).logText(), "partly(left=1)");
}

TEST_F(PrivacyCleanerTest, NamesTheProfileWhereThereAreSeveral) {
    const auto nameOf = [&](const std::string& profile) {
        return cleaner.remove({{"com.google.Chrome/" + profile, searches}}, {}).at(0).sourceName;
    };
    // With a single profile the browser's name is enough.
    EXPECT_EQ(nameOf("Default"), "Google Chrome");
    home.addProfile("Profile 1");
    // The name in parentheses is the one in Local State, not that of the folder.
    home.write(home.chrome + "Local State",
               R"({"profile": {"info_cache": {"Default": {"name": "Home"}, "Profile 1": {"name": "Work"}}}})");
    EXPECT_EQ(nameOf("Profile 1"), "Google Chrome (Work)");
}

TEST_F(PrivacyCleanerTest, LeavesABrowserAloneThatIsOpenedMeanwhile) {
    opensAtLook = 2; // before the files that go with the history
    EXPECT_THAT(remove({history, recentTabs}), ElementsAre("failed(appOpen)", "failed(appOpen)"));
    EXPECT_EQ(home.count(home.history, "urls"), "0");
    EXPECT_TRUE(home.hasFile("Favicons") && home.hasFile("Sessions/Tabs_1"));
}

/// An empty history can't be chosen any more, so what goes with it must have gone first.
TEST_F(PrivacyCleanerTest, LeavesNoFilesOfAnEmptyHistoryWhenTheProgramEndsHalfway) {
    namespace fs = std::filesystem;
    const auto everything = fs::copy_options::recursive | fs::copy_options::overwrite_existing;
    // Kept aside, because each step below changes the profile.
    fs::copy(home / home.chrome, home / "before", everything);
    int emptied = 0;
    // A child that the disk ends exits with 0, and one that gets through with 1, which ends the
    // loop after its checks.
    for (int step = 1, status = 0; status == 0; ++step) {
        fs::copy(home / "before", home / home.chrome, everything);
        const pid_t child = ::fork();
        if (child == 0) {
            FaultyDisk::begin({.endsAt = step});
            cleaner.remove({{"com.google.Chrome/Default", history}}, {});
            ::_exit(1);
        }
        ::waitpid(child, &status, 0);
        // The scan goes first, so that it meets the database just as the process left it.
        const auto shown = cleaner.scanner.scan(false).sources.at(1).traces.at(0).reading.logDescription();
        const auto left = home.count(home.history, "urls");
        // What a user is shown has to be what is really there, also after a deletion that was cut
        // short.
        EXPECT_EQ(shown, left) << step;
        if (left != "0") continue;
        EXPECT_FALSE(home.hasFile("Favicons")) << step;
        ++emptied;
    }
    // The complete run at the end counts once, so at least one that was cut short must have
    // emptied the history, too.
    EXPECT_GT(emptied, 1);
}

TEST_F(PrivacyCleanerTest, RefusesWhatANewerChromeMayKeepThere) {
    // An unknown table might hold visited pages as well, so the history is refused as a whole.
    // Searches and downloads have tables of their own and still go.
    database::execute(home.history, "CREATE TABLE page_summaries(url)");
    EXPECT_THAT(remove({history, searches, downloads}), ElementsAre("failed(unknownFormat)", "removed", "removed"));
    EXPECT_EQ(home.count(home.history, "urls"), "3");
    // Files that go with the history stay as long as its rows do.
    EXPECT_TRUE(home.hasFile("Favicons"));
    EXPECT_THAT(journal(), HasSubstr("PRIVACY FAILED (unknownFormat) in com.google.Chrome History"));
}

TEST_F(PrivacyCleanerTest, ChangesNoDatabaseWithoutAPrivateFolderForItsBackup) {
    cleaner.backupFolder = "";
    EXPECT_THAT(remove({history, formEntries}), Each("failed(notWritable)"));
    // Three visited pages and one form entry, not thirty-one.
    EXPECT_EQ(home.count(home.history, "urls") + home.count(home.webData, "autofill"), "31");
}

TEST_F(PrivacyCleanerTest, ClearsRecentItems) {
    using List = mac::SharedFileList;
    List::create(List::Kind::recentDocuments)->append(home.write("Plan.pdf", ""));
    const std::string lists =
        "Library/Application Support/com.apple.sharedfilelist/com.apple.LSSharedFileList.ApplicationRecentDocuments/";
    // Two lists of apps, and a file that is none.
    for (const char* name : {"com.example.mail.sfl3", "com.example.notes.sfl2", "readme.txt"})
        home.write(lists + name, "");
    cleaner.lists = std::make_shared<StubbornLists>();
    EXPECT_THAT(remove({recentDocuments}, "recentItems"), ElementsAre("failed(notWritable)"));
    cleaner.lists = std::make_shared<SharedRecentItems>();
    // Written with a capital, unlike the file com.example.mail.sfl3, and yet the app has to be
    // recognised as open.
    open = {{"com.example.Mail", {"Mail"}}};
    // The list of the open app is the one left. The text file isn't a list and doesn't count.
    EXPECT_THAT(remove({recentDocuments, recentServers, appRecentDocuments}, "recentItems"),
                ElementsAre("removed", "failed(notAllowed)", "partly(left=1)"));
    EXPECT_EQ(List::create(List::Kind::recentDocuments)->snapshot()->size(), 0u);
    // Clearing a list takes the entry and leaves the document.
    EXPECT_TRUE(home.has(lists + "com.example.mail.sfl3") && home.has(lists + "readme.txt") && home.has("Plan.pdf"));
    EXPECT_FALSE(home.has(lists + "com.example.notes.sfl2"));
}
