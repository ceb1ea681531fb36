/*
 * Checks what is kept of an uninstallation and how it is undone. The first part covers
 * UninstallRecord: its form in the JSON file, and which services, Dock tiles and login items
 * return with which entries. The second part lets UninstallRestorer move items from a test home's
 * Trash to their original places; trashed() lays out such an item and putBack() runs the restorer
 * to its end. The restorer first looks for anything that blocks an entry and moves nothing if it
 * finds something; later failures are reported entry by entry.
 */
#include "FakeHelper.h"

#include <UninstallerKit/UninstallHistoryStore.h>
#include <UninstallerKit/UninstallReport.h>
#include <UninstallerKit/UninstallRestorer.h>

#include <Data/Json.h>
#include <SafeDelete/BirthDate.h>

#include "Support/TestHome.h"

#include <gmock/gmock.h>
#include <thread>

namespace norvale {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

// Older than whatever the tests write, so anything found in an original place counts as newer than
// the uninstallation.
const mac::Date longAgo = mac::dateFromUnix(std::int64_t{1'700'000'000});

// Each call makes a new random id, so a test has to compare with the one record it keeps.
UninstallRecord record() {
    LaunchdService agent{"org.a.agent", LaunchdService::Scope::user, "/Users/ann/Library/LaunchAgents/a.plist",
                         LaunchdOwnership::plistFile("/Users/ann/Library/LaunchAgents/a.plist"), "/Applications/A.app"};
    // The byte \xff is never valid in UTF-8, so these paths can't be stored as plain text. The
    // birth of the second entry is above 2^53 and would lose digits if it ever passed through a
    // double. The first entry has none, and B has no identifier, to cover absent values.
    return {.id = mac::Uuid::random(),
            .date = longAgo,
            .apps = {{"A", "/Applications/A.app", "org.a"}, {"B", "/Applications/B\xff.app", {}}},
            .bytes = 12,
            .entries = {{agent.source, "/Users/ann/.Trash/a.plist", false, {"/Applications/A.app"}},
                        {"/Applications/A.app",
                         "/Users/ann/.Trash/A \xff.app",
                         true,
                         {"/Applications/A.app"},
                         1'700'000'000'123'456'789}},
            .services = std::vector{agent},
            .openAtLogin = std::vector<std::string>{"/Applications/A.app", "/Applications/B\xff.app"},
            .dockTiles = std::vector{DockTile{5, 2, "/Applications/A.app", "A"}},
            .hadFinderItems = true};
}

TEST(UninstallRecord, KeepsItsFormInTheFile) {
    TempFolder folder;
    UninstallHistoryStore store(folder / "uninstall-history.json");
    auto saved = record();
    store.add(saved);
    EXPECT_THAT(store.load(), ElementsAre(saved)) << "with names that are no text";

    auto json = saved.toJson();
    // Entries always show a file URL here, while an app's path stays plain unless it is no text,
    // as B's below.
    EXPECT_EQ(json["entries"][0]["original"], "file:///Users/ann/Library/LaunchAgents/a.plist");
    EXPECT_EQ(json["services"][0]["scope"], "user");
    EXPECT_EQ(json["apps"][0]["path"], "/Applications/A.app");
    EXPECT_EQ(json["apps"][1]["path"], "file:///Applications/B%FF.app");
    // An absent value and a false flag are left out rather than written.
    EXPECT_FALSE(json["entries"][0].contains("birth"));
    EXPECT_FALSE(json.contains("isLeftovers"));
    // Files may hold the URLs of folders, which end in a slash.
    json["entries"][1]["original"] = "file:///Applications/A.app/";
    // The slash added at the end is dropped on reading, so the record equals the first one.
    EXPECT_EQ(UninstallRecord::fromJson(json), saved);
}

TEST(UninstallRecord, SaysWhatElseComesBack) {
    auto all = record();
    // The job's file comes back while the app stays in the Trash. That is enough for the service
    // to be started again, but not for the Dock tile.
    const std::vector agentOnly{all.entries[0]};
    EXPECT_EQ(all.servicesToRestart(agentOnly), *all.services);
    EXPECT_THAT(all.servicesToRestart({}), IsEmpty());
    EXPECT_THAT(all.dockTilesToRestore(agentOnly), IsEmpty());
    EXPECT_EQ(all.dockTilesToRestore(all.entries), *all.dockTiles);
    EXPECT_THAT(all.openAtLoginToRestore(all.entries), IsEmpty()) << "neither app is there";
    // Answers no for every path. A has an entry of its own in the record and B has none, so B
    // alone is left for the Finder.
    auto exists = [](const std::string&) { return false; };
    EXPECT_THAT(all.finderApps(exists), ElementsAre(all.apps[1]));
    // Once every entry is taken out, there is no record left to keep.
    EXPECT_EQ(all.removingEntries(all.entries), std::nullopt);

    TempFolder folder;
    // Login items are only restored if they are on disk, so real folders take the place of the
    // made-up paths, in both the app and its entry.
    auto app = folder.makeFolder("A.app"), helper = folder.makeFolder("A.app/Contents/Agent.app");
    all.apps[0].path = all.entries[1].original = app;
    all.openAtLogin = {app, helper};
    // The helper has no entry but lies inside the app, and so returns with it. Each path comes
    // with its name, without ".app".
    EXPECT_THAT(all.openAtLoginToRestore(all.entries),
                ElementsAre(std::pair(app, std::string("A")), std::pair(helper, std::string("Agent"))));
    EXPECT_THAT(all.openAtLoginToRestore(agentOnly), IsEmpty()) << "the app itself stays in the Trash";
}

TEST(UninstallRecord, RemembersServicesThatStayStopped) {
    using Result = LaunchdActionResult;
    const auto saved = record();
    const auto& agent = saved.services->front();
    // Still has the source that is among the saved entries, so its ownership alone keeps it from
    // being recorded.
    auto inApp = agent;
    inApp.ownership = LaunchdOwnership::parentBundle("org.a");
    // No entry of the record has this source, and no app is named.
    auto elsewhere = agent;
    elsewhere.source = "/elsewhere.plist";
    elsewhere.appPath.reset();
    // The first result must be done. If there is a second one, only a failure leaves the service
    // on record; done and notOurs don't.
    struct {
        ServiceStopOutcome outcome;
        bool isRecorded;
    } cases[] = {
        {{agent, Result::done()}, true},
        {{agent, Result::done(), Result::failed("why")}, true},
        {{agent, Result::done(), Result::done()}, false},
        {{agent, Result::done(), Result::notOurs("who")}, false},
        {{agent, Result::unchanged()}, false},
        {{inApp, Result::done()}, false},
        {{elsewhere, Result::done()}, false},
    };
    // With nothing to record, the answer is no value at all instead of an empty list.
    for (const auto& [outcome, isRecorded] : cases)
        EXPECT_EQ(UninstallRecord::recordedServices({outcome}, saved.entries).has_value(), isRecorded);
}

class UninstallRestorerTest : public testing::Test {
protected:
    /// An entry of the person's home folder whose item lies in the Trash.
    RestoreEntry trashed(const std::string& original, bool isBundle = false) {
        // The item is a folder with one file saying "old", named after the last part of the path,
        // so two items of one name would meet in the Trash. Only the parent of the original place
        // is made; the place itself stays free. The owner is A.app unless a test changes it.
        auto name = original.substr(original.rfind('/') + 1);
        home.write(".Trash/" + name + "/file", "old");
        home.makeFolder(original.substr(0, original.rfind('/')));
        return {home / original, home / (".Trash/" + name), isBundle, {home / "Applications/A.app"}};
    }
    // A test that passes no date gets one before everything on disk; nullopt stands for a date
    // that isn't known.
    RestoreReport putBack(const std::vector<RestoreEntry>& entries, std::optional<mac::Date> date = longAgo) {
        return mac::runToEnd(restorer.putBack(entries, date));
    }

    TestHome home;
    TempFolder receipts;
    std::shared_ptr<FakeHelper> helper = std::make_shared<FakeHelper>();
    std::vector<std::string> notes;
    UninstallRestorer restorer{.home = home.path(),
                               .applicationRoots = ApplicationRoots::standard(home.path()),
                               .systemItemRoots = {receipts.path()},
                               .note = [this](std::string_view line) { notes.emplace_back(line); }};
};

TEST_F(UninstallRestorerTest, MovesNothingWhenOneItemCantReturn) {
    // These two could return, the second to the folder allowed as a system item root. They stay
    // where they are because of the five others.
    auto sound = trashed("Library/Caches/a"), receipt = trashed("Library/Caches/a.bom");
    receipt.original = receipts / "a.bom";
    auto app = trashed("Applications/A.app", true);
    // An app in the way blocks its bundle, although the date says that it is newer. Other items
    // make room instead, as the next test shows.
    home.write("Applications/A.app/new", "new");
    auto folderless = trashed("Library/Caches/gone/b");
    // trashed() has made this folder, so it has to go again.
    std::filesystem::remove_all(home / "Library/Caches/gone");
    auto emptied = trashed("Library/Caches/c");
    std::filesystem::remove_all(emptied.trashed);
    // Without a slash in the path, trashed() makes Library itself, so the place is taken as well.
    // It is reported as not allowed all the same.
    auto protectedPlace = trashed("Library");
    auto outside = trashed("Downloads/B.app", true);

    auto report = putBack({sound, receipt, app, folderless, emptied, protectedPlace, outside});
    // The blocks come in the order of the entries, one for each.
    EXPECT_THAT(report.blocked,
                ElementsAre(RestoreBlock{RestoreBlock::destinationExists, "A.app"},
                            RestoreBlock{RestoreBlock::folderMissing, "b"}, RestoreBlock{RestoreBlock::notInTrash, "c"},
                            RestoreBlock{RestoreBlock::notAllowed, "Library"},
                            RestoreBlock{RestoreBlock::notAllowed, "B.app"}));
    EXPECT_THAT(report.restored, IsEmpty());
    EXPECT_TRUE(home.has(".Trash/a"));
    EXPECT_EQ(report.blocked[0].message(), "Something named “A.app” is already in its original place.");
}

TEST_F(UninstallRestorerTest, MakesRoomWhereSomethingNewerLies) {
    auto file = trashed("Library/Caches/a");
    home.write("Library/Caches/a/file", "new");
    EXPECT_EQ(putBack({file}, std::nullopt).blocked.size(), 1u) << "nobody knows what is newer";

    // The same call with a date: the newer item moves to the Trash and the old one takes its
    // place.
    auto report = putBack({file});
    EXPECT_THAT(report.restored, ElementsAre(file));
    EXPECT_EQ(report.replaced, 1u);
    EXPECT_EQ(home.read("Library/Caches/a/file"), "old");
    EXPECT_EQ(notes.size(), 2u);
    // The newer item was moved while the old "a" still held that name in the Trash, so it is there
    // under a longer one that begins with "a ".
    std::size_t inTrash = 0;
    for (const auto& item : std::filesystem::directory_iterator(home / ".Trash"))
        inTrash += item.path().filename().native().starts_with("a ");
    EXPECT_EQ(inTrash, 1u) << "the newer one is kept";
}

TEST_F(UninstallRestorerTest, KeepsAnAppInTheTrashWithoutItsFiles) {
    if (::getuid() != 0) GTEST_SKIP() << "only root can give files away";
    auto file = trashed("Library/Caches/a"), app = trashed("Applications/A.app", true),
         other = trashed("Applications/B.app", true);
    // Belongs to itself alone, so the failure of the file doesn't hold it back. A.app does own the
    // file and has to wait for it.
    other.owners = {other.original};
    // Being another user's, the item goes to the helper first.
    ASSERT_EQ(chown(file.trashed.c_str(), 501, 20), 0) << "another user's";
    home.write("Library/Caches/a/file", "new");
    restorer.helper = helper;
    helper->putBackError = "no helper";
    const std::string away = home / "away";
    // Takes the item out of the Trash during the helper's call. The app then can't move it either,
    // and what is reported is the helper's error.
    helper->onPutBack = [&] { std::filesystem::rename(file.trashed, away); };
    auto report = putBack({file, app, other});
    ASSERT_EQ(report.failed.size(), 1u);
    EXPECT_EQ(report.failed[0].message, "no helper");
    EXPECT_EQ(report.bundlesKept, 1u);
    EXPECT_THAT(report.restored, ElementsAre(other));
    EXPECT_TRUE(home.has(".Trash/A.app"));
    EXPECT_EQ(home.read("Library/Caches/a/file"), "new") << "it has made room for nothing";
    EXPECT_EQ(report.replaced, 0u);

    // Whatever has become of the helper, the app moves what it may.
    for (const auto& some : {helper, std::shared_ptr<FakeHelper>()}) {
        std::filesystem::rename(away, file.trashed);
        helper->onPutBack = [] {};
        restorer.helper = some;
        EXPECT_THAT(putBack({file}).restored, ElementsAre(file));
        // Sets the item aside again, as each round begins by bringing it back to the Trash.
        std::filesystem::rename(file.original, away);
    }
}

TEST_F(UninstallRestorerTest, GoesBackThroughALinkedFolder) {
    auto file = trashed("Library/Caches/a"), app = trashed("Applications/A.app", true),
         precious = trashed("Library/Logs/b");
    // trashed() has made these folders and left them empty, which remove() requires. Each is then
    // replaced by a link, while the entries keep the paths through it.
    for (auto [folder, target] :
         {std::pair("Library/Caches", "Large/Caches"), {"Applications", "Large/Apps"}, {"Library/Logs", "Documents"}}) {
        std::filesystem::remove(home / folder);
        std::filesystem::create_directory_symlink(home.makeFolder(target), home / folder);
    }
    EXPECT_THAT(putBack({file, app}).restored, ElementsAre(file, app));
    EXPECT_EQ(home.read("Large/Caches/a/file"), "old");
    EXPECT_EQ(home.read("Large/Apps/A.app/file"), "old");
    // The link leads from Logs to Documents. It is the real place that counts, and nothing may be
    // put there.
    EXPECT_THAT(putBack({precious}).blocked, ElementsAre(RestoreBlock{RestoreBlock::notAllowed, "b"}));
}

TEST_F(UninstallRestorerTest, LeavesALaterItemOfTheSameNameInTheTrash) {
    auto file = trashed("Library/Caches/a");
    // The recorded birth is made one less than the real one, so whatever lies there next can't
    // match it.
    file.birth = birthDate(file.trashed).value() - 1; // what is made within a few milliseconds may have one date
    std::filesystem::remove_all(file.trashed);
    trashed("Library/Caches/a");
    EXPECT_THAT(putBack({file}).blocked, ElementsAre(RestoreBlock{RestoreBlock::notInTrash, "a"}));
    // The record judges as the restorer does: the name is there, but not the item.
    EXPECT_EQ(UninstallRecord{.entries = {file}}.availability(), UninstallRecord::Availability::gone);
}

TEST_F(UninstallRestorerTest, FindsAppsThatTheUserMoved) {
    auto plist = [](const std::string& identifier) {
        return "<plist><dict><key>CFBundleIdentifier</key><string>" + identifier + "</string></dict></plist>";
    };
    home.write(".Trash/Renamed.app/Contents/Info.plist", plist("org.a"));
    home.write(".Trash/A.app/Contents/Info.plist", plist("org.other"));
    home.write(".Trash/A notes/file", "");
    auto find = [&](const UninstalledApp& app) { return UninstallRestorer::findTrashedApp(app, home.path()); };
    // The identifier outweighs the name: A.app in the Trash is another app, and the right one has
    // been renamed. Without an identifier, as below, the name decides.
    EXPECT_EQ(find({"A", "/Applications/A.app", "org.a"}), home / ".Trash/Renamed.app");
    EXPECT_EQ(find({"A", "/Applications/A.app", {}}), home / ".Trash/A.app");
    EXPECT_EQ(find({"C", "/Applications/C.app", {}}), std::nullopt);
}

TEST_F(UninstallRestorerTest, KnowsWhatIsBackAlready) {
    UninstallRecord record{
        .entries = {trashed("Library/Caches/a"), trashed("Library/Caches/b"), trashed("Library/Caches/c")}};
    EXPECT_EQ(record.availability(), UninstallRecord::Availability::inTrash);
    // Three states in one record: the first item is back, the second is nowhere, and the third is
    // still in the Trash with something else in its place. Only the first counts as returned.
    std::filesystem::rename(record.entries[0].trashed, record.entries[0].original);
    std::filesystem::remove_all(record.entries[1].trashed);
    home.write("Library/Caches/c/new", "");
    EXPECT_EQ(record.availability(), UninstallRecord::Availability::partial);
    EXPECT_THAT(record.returnedEntries(), ElementsAre(record.entries[0]));
    // The parent "b" was removed above, so this path can't exist either.
    record.entries = {{"/x", home / ".Trash/b/below"}};
    EXPECT_EQ(record.availability(), UninstallRecord::Availability::gone);
    // A name of 300 characters is over the usual limit of 255, so the system answers with an error
    // other than "not found". Only a clear "not found" may make an item count as gone.
    record.entries = {{"/x", home / std::string(300, 'a')}};
    EXPECT_EQ(record.availability(), UninstallRecord::Availability::inTrash) << "an error that says nothing about it";
}

} // namespace
} // namespace norvale
