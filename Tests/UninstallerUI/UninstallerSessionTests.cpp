/*
 * Runs scans, removals and put backs through an UninstallerSession without a screen, on real files
 * in a test home, and checks stages, texts and what lies where on disk. A removal goes from its
 * beginning, which checks the apps again, through a question and its answer to a result; closing
 * the result starts a new scan. What was removed is kept in a history file, so a second session
 * can go on with what the first one saved. The work is done in tasks, so tests wait for a stage or
 * a flag before the next step.
 */
#include <UninstallerUI/UninstallerSession.h>
#include <UninstallerUI/UninstallerTables.h>
#include <UninstallerUI/UninstallerTexts.h>

#include <CoreKit/LogRecorder.h>
#include <Files/Path.h>
#include <LoginItemsKit/OpenAtLogin.h>
#include <SectionKit/HistoryFile.h>
#include <Services/Settings.h>
#include <Support/NextFileDate.h>
#include <Support/RunFor.h>
#include <Support/TestApp.h>
#include <Support/TestHome.h>
#include <UninstallerKit/FakeHelper.h>

#include <filesystem>
#include <gmock/gmock.h>
#include <latch>
#include <thread>

namespace norvale {
namespace {

namespace fs = std::filesystem;
using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;
using testing::SizeIs;
using enum UninstallStage::Kind;

std::string plist(const std::string& identifier) {
    return "<plist><dict><key>CFBundleIdentifier</key><string>" + identifier + "</string></dict></plist>";
}

// The session is a pointer so that a test can replace it, as a new start of the program would. The
// new one is built before the old one is destroyed, and reads the history from its file.
struct UninstallerSessionTest : testing::Test {
    TestHome home;
    AccessStore access{Edition::direct};
    std::unique_ptr<UninstallerSession> session = std::make_unique<UninstallerSession>(access);

    // Tests call this again after they have replaced the search or the session, since a new
    // session comes without the search in the test home.
    void SetUp() override {
        session->scan.findKnownApps = [this] { return mac::KnownApplications::findIn({home.path()}); };
    }

    /// The tasks of a session need it until they end.
    void TearDown() override {
        // A test may end without a scan, or after one that was stopped, and then leftoversReady
        // need not come. That is why a scan counts as running only when its step isn't idle.
        // Comparisons, removals and put backs are awaited as well.
        mac::MainQueue::runUntil([&] {
            const bool isScanning = session->scan.step() != AppScan::Step::idle && !session->scan.leftoversReady();
            return !isScanning && !session->scan.isComparing() && !session->mustFinish();
        });
    }

    /// An app with a file of its own and one in Preferences.
    void addApp(const std::string& name, const std::string& identifier) {
        // The name may contain a folder, as in "New/Write". An app that exists already gets a new
        // Info.plist, which is how a test replaces one.
        home.write("Applications/" + name + ".app/Contents/Info.plist", plist(identifier));
        // 5000 bytes take up two blocks of 4096, so this file counts as 8192. The bundle with its
        // short Info.plist counts as 4096, which makes 12288 for an app without other files.
        home.write("Library/Preferences/" + identifier + ".plist", std::string(5000, ' '));
    }

    void scan() {
        session->scan.start();
        waitForScan();
    }
    void waitForScan() {
        mac::MainQueue::runUntil([&] { return session->scan.leftoversReady(); });
    }
    void waitFor(UninstallStage::Kind stage) {
        mac::MainQueue::runUntil([&] { return session->uninstall.stage() == stage; });
    }
    void waitFor(LeftoverStage stage) {
        mac::MainQueue::runUntil([&] { return session->leftoverRemoval.stage() == stage; });
    }
    const AppFindings& findings() { return session->scan.findings(); }
    // The reference leads into the findings of the last scan, so look the app up again after
    // another one. A missing name throws, which fails the test with that name instead of going on
    // with nothing.
    const InstalledApp& app(const std::string& name) {
        for (const InstalledApp& app : findings().apps)
            if (app.name == name) return app;
        throw std::runtime_error("no app " + name);
    }
    /// What the last uninstall can put back.
    const UninstallRecord* lastRecord() { return session->history.record(session->uninstall.result()->recordID); }
    // Goes all the way from marking to the result. The names are added to what is marked already.
    // The question must be awaited before the answer, because beginUninstall checks the apps
    // first. The last wait gives files that a test writes next a later date than those of the
    // uninstall.
    void uninstall(const std::vector<std::string>& names) {
        for (const auto& name : names)
            session->appChoices.setMarked(app(name), true);
        session->beginUninstall();
        waitFor(confirming);
        session->uninstall.confirm();
        waitFor(finished);
        waitForNextFileDate();
    }
};

TEST_F(UninstallerSessionTest, FindsAppsTheirFilesAndLeftovers) {
    addApp("Notes", "com.example.notes");
    addApp("App 10", "com.example.ten");
    addApp("App 9", "com.example.nine");
    home.write("Library/Caches/com.example.notes/a/b", std::string(9000, 'x'));
    home.write("Library/Caches/org.gone.tool/a", "x");
    // Set before the scan, with spaces around it and the wrong case: it must still find Notes, and
    // it must hold for results that come later.
    session->lists.searchText = " nOTES ";
    scan();

    EXPECT_EQ(session->scan.step(), AppScan::Step::finished);
    EXPECT_THAT(*session->lists.apps, SizeIs(1));
    // The bundle takes 4096, the preferences 8192, and the 9000 bytes of the cache three blocks,
    // 12288: 24576 together.
    EXPECT_EQ(session->lists.apps->at(0).size, 4096 + 8192 + 12288);
    EXPECT_EQ(session->lists.appCount(SourceFilter::all), 3);
    // Count and total leave the search aside. Notes has 24576 and the two other apps 12288 each,
    // which makes 49152.
    EXPECT_EQ(*session->lists.totalAppBytes, 4096 + 8192 + 12288 + 2 * (4096 + 8192));
    EXPECT_THAT(*session->lists.leftovers, IsEmpty()); // the search holds for them, too
    session->lists.searchText = std::string();
    // The largest comes first. App 9 and App 10 are equal in size, so the name decides, and it
    // compares numbers by value: 9 before 10.
    session->lists.appOrder = mac::SortOrder{{AppRow::bySize, false}, {AppRow::byName, true}};
    std::vector<std::string> names;
    for (const AppRow& row : *session->lists.apps)
        names.push_back(row.name());
    EXPECT_THAT(names, ElementsAre("Notes", "App 9", "App 10"));
    ASSERT_THAT(*session->lists.leftovers, SizeIs(1));
    EXPECT_EQ(session->lists.leftovers->at(0).id(), "org.gone.tool");
    EXPECT_EQ(session->lists.leftovers->at(0).size, 4096);
}

TEST_F(UninstallerSessionTest, AStoppedScanChangesNothingMore) {
    addApp("Notes", "com.example.notes");
    session->scan.start();
    // Stopped before the main queue has run, so what the scan finds could arrive only afterwards.
    // The wait that follows gives it time to do so.
    session->scan.stop();
    runFor(std::chrono::milliseconds(100));
    EXPECT_EQ(session->scan.step(), AppScan::Step::idle);
    EXPECT_THAT(findings().apps, IsEmpty());
}

TEST_F(UninstallerSessionTest, MovesAppsToTheTrashAndPutsThemBack) {
    addApp("Notes", "com.example.notes");
    addApp("Mail", "com.example.mail");
    home.write("Library/Caches/com.example.mail/a", "x");
    scan();
    session->appChoices.setMarked(app("Mail"), true);
    // Everything but the cache is chosen, so the sum is the bundle's 4096 and the 8192 of the
    // preferences.
    for (const RelatedItem& item : findings().relatedItems(app("Mail")))
        session->appChoices.setChosen(item, item.category != RelatedCategory::caches);
    EXPECT_EQ(session->appChoices.bytes(), 4096 + 8192);

    // Mail is marked already. Marking it again must not undo the choice to keep its cache.
    uninstall({"Mail", "Notes"});
    EXPECT_FALSE(home.has("Applications/Mail.app"));
    EXPECT_FALSE(home.has("Applications/Notes.app"));
    EXPECT_FALSE(home.has("Library/Preferences/com.example.mail.plist"));
    EXPECT_TRUE(home.has("Library/Caches/com.example.mail/a"));
    ASSERT_TRUE(lastRecord());
    // Two bundles and two preferences files. The cache that stayed has no entry.
    EXPECT_THAT(lastRecord()->entries, SizeIs(4));

    // Put back needs the list of apps only to find out whose a file in its way is. Here all places
    // are free, so a search would be a failure.
    session->scan.findKnownApps = [] {
        ADD_FAILURE() << "nothing is in the way";
        return mac::KnownApplications();
    };
    session->history.putBack(*lastRecord());
    // A put back counts as work that must end, just as a removal does.
    EXPECT_TRUE(session->mustFinish());
    mac::MainQueue::runUntil([&] { return !session->history.isRestoring(); });
    // The usual search has to return before the result is closed, since closing starts a scan.
    SetUp();
    EXPECT_TRUE(home.has("Applications/Mail.app/Contents/Info.plist"));
    EXPECT_TRUE(home.has("Library/Preferences/com.example.notes.plist"));
    EXPECT_THAT(session->history.records(), IsEmpty());
    EXPECT_EQ(session->history.notice(), "Put back Mail, Notes: 4 items.");
    session->closeUninstallResult();
    waitForScan();
    EXPECT_THAT(findings().apps, SizeIs(2));
    // The notice belongs to the last put back, and another uninstall must clear it.
    uninstall({"Mail"});
    EXPECT_EQ(session->history.notice(), std::nullopt);
}

TEST_F(UninstallerSessionTest, LeavesNewFilesOfAnInstalledAppWhenItPutsBack) {
    addApp("Mail 4", "com.example.mail");
    addApp("Notes", "com.example.notes");
    scan();
    uninstall({"Mail 4", "Notes"});
    // Has the identifier of the app that was removed, so the preferences file now at the old place
    // may be its own.
    addApp("Mail 5", "com.example.mail");
    // A put back that is blocked leaves its record in the history, so the same one can be tried
    // again and again.
    const auto putBack = [&] {
        session->history.putBack(session->history.records().at(0));
        mac::MainQueue::runUntil([&] { return !session->history.isRestoring(); });
        return session->history.lastRestoreReport()->blocked;
    };
    const RestoreBlock taken{RestoreBlock::destinationExists, "com.example.mail.plist"};
    EXPECT_THAT(putBack(), ElementsAre(taken));
    // One item in the way holds up the whole record: the app could have moved, but is still in the
    // Trash.
    EXPECT_TRUE(home.has(".Trash/Mail 4.app"));

    // What only macOS can have written makes room.
    fs::remove(home / "Library/Preferences/com.example.mail.plist");
    // No installed app has this identifier any more, so the file is no obstacle. What blocks the
    // next try is only the app, which the next line takes out of the Trash.
    home.write("Library/Preferences/com.example.notes.plist", "new");
    fs::rename(home / ".Trash/Notes.app", home / "Notes.app");
    EXPECT_THAT(putBack(), ElementsAre(RestoreBlock{RestoreBlock::notInTrash, "Notes.app"}));
    fs::rename(home / "Notes.app", home / ".Trash/Notes.app");
    EXPECT_THAT(putBack(), IsEmpty());
    // The four items are two apps and two preferences files. The one re-created is that of Notes,
    // since the new file of Mail was deleted above.
    EXPECT_EQ(session->history.notice(),
              "Put back Mail 4, Notes: 4 items. macOS had re-created 1 of them after the uninstall; "
              "that new copy was moved to the Trash.");
    session->closeUninstallResult();
}

/// The identifiers don't say it, but the list of apps does.
TEST_F(UninstallerSessionTest, KnowsWhoseTheNewFilesAreWhenItPutsBack) {
    const std::string support = "Library/Application Support/";
    addApp("Write", "com.example.write");
    home.write(support + "Write/a", "old");
    addApp("Maker", "com.example.tools");
    home.write(support + "Maker/a", "old");
    addApp("Draw", "com.example.draw");
    home.write(support + "Draw/a", "old");
    addApp("Paint", "com.example.paint");
    home.write(support + "Paint/a", "old");
    addApp("Sketch", "com.example.sketch");
    home.write(support + "Sketch/a", "old");
    addApp("Browser", "com.example.browser");
    addApp("Browser Beta", "com.example.browser.beta");
    scan();
    uninstall({"Write", "Maker", "Draw", "Paint", "Sketch", "Browser Beta"});
    // These newcomers don't have the old identifiers, but their names lead to the old folders.
    // Write lies in a subfolder, Draw in Downloads, and Paint has a version in its name. Sketch is
    // known by its bundle name, as its file is called a copy and it has no identifier. Maker has
    // no successor: there it is the folder inside that bears the name of Browser, which is still
    // installed.
    addApp("New/Write", "com.example.write5");
    home.write("Downloads/Draw.app/Contents/Info.plist", plist("com.example.draw5"));
    addApp("Paint 5.1", "com.example.paint5");
    home.write("Applications/Sketch 5 copy.app/Contents/Info.plist",
               "<plist><dict><key>CFBundleName</key><string>Sketch 5</string></dict></plist>");
    const auto putBack = [&] {
        session->history.putBack(session->history.records().at(0));
        mac::MainQueue::runUntil([&] { return !session->history.isRestoring(); });
        return *session->history.lastRestoreReport();
    };
    for (const auto& [folder, file] :
         {std::pair("Write", "/a"), {"Maker", "/Browser/a"}, {"Draw", "/a"}, {"Paint", "/a"}, {"Sketch", "/a"}}) {
        // One folder is in the way at a time and is removed at the end of the round, so the block
        // found must be about this one. It names the folder that was to return, not the file
        // inside.
        home.write(support + folder + file, "new");
        EXPECT_THAT(putBack().blocked, ElementsAre(RestoreBlock{RestoreBlock::destinationExists, folder}));
        fs::remove_all(home / (support + folder));
    }

    // The identifier of Browser is the beginning of this name, but that of the beta fits it whole.
    // The beta is what comes back, so its old file may replace the new one.
    const std::string own = "Library/Preferences/com.example.browser.beta.plist";
    home.write(own, "new");
    // Has to exist before the put back, or it would miss the lines.
    LogRecorder log;
    EXPECT_EQ(putBack().replaced, 1) << "the browser that stayed would have it if the beta didn't come back";
    EXPECT_THAT(log.lines(), Not(Contains(HasSubstr("blocked"))));
    // The old file has 5000 bytes, the new one just 3, so the size tells which of them is there.
    EXPECT_EQ(home.read(own).size(), 5000);
    session->closeUninstallResult();
}

TEST_F(UninstallerSessionTest, LeavesNewFilesWhenNobodyKnowsWhoseTheyAre) {
    const std::string file = "Library/Preferences/com.example.mail.plist", cache = "Library/Caches/com.example.mail";
    addApp("Mail", "com.example.mail");
    home.write(cache, "old");
    scan();
    uninstall({"Mail"});
    home.write(file, "new");
    // Shared with the search that waits for it, because that search goes on after its round has
    // given up on it. The copy in the lambda keeps the latch alive until then.
    const auto disk = std::make_shared<std::latch>(1);
    const struct {
        const char* what;
        AppWhereabouts::Find findKnownApps;
        std::chrono::nanoseconds patience;
    } cases[] = {
        {"a disk doesn't answer", [disk] { return disk->wait(), mac::KnownApplications(); }, {}},
        {"one comes meanwhile",
         [&] {
             // The answer is that there are no apps, which alone would let the first file make
             // room. But by then there is a second file that wasn't there before the search, so
             // the put back must look again before it moves anything.
             waitForNextFileDate();
             home.write(cache, "new");
             return mac::KnownApplications();
         },
         std::chrono::minutes(1)},
    };
    for (const auto& [what, findKnownApps, patience] : cases) {
        session->scan.findKnownApps = findKnownApps;
        session->scan.patience = patience;
        session->history.putBack(*lastRecord());
        mac::MainQueue::runUntil([&] { return !session->history.isRestoring(); });
        EXPECT_THAT(session->history.lastRestoreReport()->blocked, Not(IsEmpty())) << what;
        EXPECT_EQ(home.read(file), "new") << what;
    }
    // Lets the search that still hangs end, before the usual one returns and closing the result
    // starts a scan.
    disk->count_down();
    SetUp();
    session->closeUninstallResult();
}

/// Nor do damaged files stop anything.
TEST_F(UninstallerSessionTest, TakesNamesThatAreNoText) {
    // A byte FF never occurs in UTF-8, so this name can't be read as text. The escape ends at the
    // k, as that is no hexadecimal digit; a letter from a to f there would become part of it.
    home.write("Applications/Br\xFFken.app/Contents/Info.plist", plist("com.example.broken"));
    home.write("Applications/Br\xFFken.app/Contents/MacOS/tool", "\nCodeSignature1\n");
    home.write("Library/Caches/com.example.broken.\xFF/a", "x");
    // Breaks off before its end. It can't be parsed, but its name still ties it to the app.
    home.write("Library/LaunchAgents/com.example.broken.agent.plist", "<plist><dict>");
    scan();
    uninstall({"Br\xFFken"});
    EXPECT_FALSE(home.has("Applications/Br\xFFken.app"));
    EXPECT_FALSE(home.has("Library/Caches/com.example.broken.\xFF"));
    EXPECT_FALSE(home.has("Library/LaunchAgents/com.example.broken.agent.plist"));
    // The record now comes from the history file, so the odd bytes of the names must survive being
    // written and read, or the put back wouldn't find the files.
    session = std::make_unique<UninstallerSession>(access); // what the file says
    session->history.putBack(session->history.records().at(0));
    mac::MainQueue::runUntil([&] { return !session->history.isRestoring(); });
    EXPECT_TRUE(home.has("Applications/Br\xFFken.app/Contents/Info.plist"));
    EXPECT_TRUE(home.has("Library/Caches/com.example.broken.\xFF/a"));
}

TEST_F(UninstallerSessionTest, TheNextStartAddsWhatAKillCutOff) {
    addApp("Mail", "com.example.mail");
    addApp("Notes", "com.example.notes");
    scan();
    const UninstallHistoryStore file(historyFile("uninstall-history.json"));
    const std::string killed = file.fileURL() + ".removal-killed";
    // Runs whenever the stage changes. It waits until one app is done, and the copy it then makes
    // keeps it from making another.
    const auto observer = mac::Observation::subscribe([&] {
        if (session->uninstall.stage().done == 0 || fs::exists(killed)) return;
        // Takes the first file in the folder, so nothing but the notes of the running removal may
        // lie there at this time.
        fs::copy_file(*fs::directory_iterator(mac::parent(killed)), killed); // as it is when one app has gone
    });
    uninstall({"Mail", "Notes"});
    EXPECT_THAT(file.load(), SizeIs(1));
    // The uninstall ended well and saved its own record. Without this line the next session would
    // find that one, and the test would prove nothing about the copy.
    file.save({});

    session = std::make_unique<UninstallerSession>(access);
    SetUp();
    // The new session adds the record in a task, not while it is built.
    mac::MainQueue::runUntil([&] { return session->history.records().size() == 1; });
    // Notes was removed, too, but only after the copy was made, so the record knows of Mail alone.
    EXPECT_EQ(session->history.records()[0].apps[0].name, "Mail");
    EXPECT_FALSE(session->history.records()[0].hasMoreThanEntries()) << "it wasn't in the Dock";
    session->history.putBack(session->history.records()[0]);
    mac::MainQueue::runUntil([&] { return !session->history.isRestoring(); });
    EXPECT_TRUE(home.has("Applications/Mail.app"));
    EXPECT_TRUE(home.has("Library/Preferences/com.example.mail.plist"));
}

TEST_F(UninstallerSessionTest, AsksAgainWhenTheAppsHaveChanged) {
    addApp("Mail", "com.example.mail");
    scan();
    // Comes after the scan, so the session doesn't know of it yet. beginUninstall must notice,
    // scan again by itself and ask nothing.
    addApp("Notes", "com.example.notes");
    session->appChoices.setMarked(app("Mail"), true);
    session->beginUninstall();
    mac::MainQueue::runUntil([&] { return findings().apps.size() == 2; });
    EXPECT_TRUE(session->uninstall.stage() == none);
    EXPECT_EQ(session->attentionNotice->value().title, "The app list changed");
    waitForScan();

    // The number of apps stays the same, but Notes now has the identifier of Mail, and with it a
    // share in its files. Comparing counts or names wouldn't be enough.
    addApp("Notes", "com.example.mail"); // replaced in the Finder
    // Cleared each time, since the wait that follows would otherwise end at once with the old
    // notice.
    session->attentionNotice = std::nullopt;
    session->beginUninstall();
    mac::MainQueue::runUntil([&] { return session->attentionNotice->has_value(); });
    EXPECT_TRUE(session->uninstall.stage() == none);
    waitForScan();

    session->attentionNotice = std::nullopt;
    session->beginUninstall();
    waitFor(confirming);
    addApp("Mail copy", "com.example.mail"); // while the question is open
    // The answer leads to another check, because the question may have been open for long. It ends
    // without a result, and Mail stays where it is.
    session->uninstall.confirm();
    mac::MainQueue::runUntil([&] { return session->attentionNotice->has_value(); });
    waitFor(none);
    EXPECT_TRUE(session->listChangedNotice());
    EXPECT_TRUE(home.has("Applications/Mail.app"));
    waitForScan();
}

/// Without the lists of files that it is about to make, the apps would go without theirs.
TEST_F(UninstallerSessionTest, DoesNotBeginBesideAScan) {
    addApp("Mail", "com.example.mail");
    scan();
    session->appChoices.setMarked(app("Mail"), true);
    // Holds the search back, so the scan can't end before the test lets it. The lambda refers to
    // this variable, so the scan must be over before the test returns.
    std::latch mayEnd{1};
    session->scan.findKnownApps = [&] {
        mayEnd.wait();
        return mac::KnownApplications::findIn({home.path()});
    };
    session->beginUninstall();
    // The scan starts while the apps are still being compared for the question. When the
    // comparison is over, the search is still held, and no question may have come up.
    session->scan.start();
    mac::MainQueue::runUntil([&] { return !session->scan.isComparing(); }); // then it would ask
    EXPECT_TRUE(session->uninstall.stage() == none);
    mayEnd.count_down();
    waitForScan();
}

TEST_F(UninstallerSessionTest, WaitsForOpenAppsUntilTheUserDecides) {
    home.makeFolder("Applications");
    home.write("Library/Preferences/com.example.mail.plist", "");
    TestApp mail(home, "Applications/Mail.app", {.identifier = "com.example.mail", .refusesToQuit = true});
    scan();
    session->appChoices.setMarked(app("Mail"), true);
    session->beginUninstall();
    waitFor(confirming);
    EXPECT_THAT(session->uninstall.question().openApps, ElementsAre("Mail"));
    session->uninstall.confirm();
    waitFor(quitting);
    EXPECT_THAT(session->uninstall.stage().openApps, ElementsAre("Mail"));
    EXPECT_TRUE(session->mustFinish());
    // Nothing has been moved while the removal waits for the app, so it can still end without a
    // result.
    session->stopEarly(); // the app was asked to quit
    mac::MainQueue::runUntil([&] { return !session->mustFinish(); });
    EXPECT_TRUE(session->uninstall.stage() == none);

    session->beginUninstall();
    waitFor(confirming);
    session->uninstall.confirm();
    waitFor(quitting);
    // Goes on without Mail, which is still open. This does give a result, but the app and its
    // files stay.
    session->uninstall.continueWithoutQuitting();
    waitFor(finished);
    EXPECT_TRUE(home.has("Applications/Mail.app"));
    EXPECT_TRUE(home.has("Library/Preferences/com.example.mail.plist")) << "an open app keeps its files";
    session->closeUninstallResult();
    // The app wasn't removed, so it keeps its mark. The next rounds rely on that, as they begin
    // without marking it again.
    EXPECT_TRUE(session->appChoices.isMarked(app("Mail")));

    session->beginUninstall();
    waitFor(confirming);
    session->uninstall.confirm();
    waitFor(quitting);
    // Waiting can take long, so the apps are checked once more before anything moves. With a new
    // one among them the removal ends without a result.
    addApp("Notes", "com.example.notes"); // which may share files with Mail
    session->uninstall.continueWithoutQuitting();
    mac::MainQueue::runUntil([&] { return !session->uninstall.isRunning(); });
    EXPECT_TRUE(session->uninstall.stage() == none);
    waitForScan();

    session->beginUninstall();
    waitFor(confirming);
    session->uninstall.confirm();
    waitFor(quitting);
    // Once the app has ended, the removal goes on by itself, without another answer.
    mail.end();
    waitFor(finished);
    EXPECT_FALSE(home.has("Applications/Mail.app"));
}

TEST_F(UninstallerSessionTest, ADryRunChangesNothing) {
    addApp("Mail", "com.example.mail");
    scan();
    session->appChoices.setMarked(app("Mail"), true);
    session->beginUninstall();
    waitFor(confirming);
    // The argument asks for a dry run. It reaches the same stage and has a report, but its result
    // leads to no record, as there is nothing to put back.
    session->uninstall.confirm(true);
    waitFor(finished);
    EXPECT_TRUE(session->uninstall.result()->report.dryRun);
    EXPECT_TRUE(home.has("Applications/Mail.app"));
    EXPECT_FALSE(lastRecord());
}

/// Both apps, or neither: what they share stays as long as one does.
TEST_F(UninstallerSessionTest, SharedFilesAreChoosableWhenAllTheirAppsGo) {
    addApp("Mail", "com.example.mail");
    addApp("Mail copy", "com.example.mail");
    scan();
    AppChoices& choices = session->appChoices;
    // A copy, so it stays the same item while the choices around it change.
    const RelatedItem file = findings().relatedItems(app("Mail")).at(0);
    choices.setMarked(app("Mail"), true);
    EXPECT_FALSE(choices.canChoose(file));
    EXPECT_EQ(choices.stayingItemCount(), 1);
    EXPECT_EQ(UninstallerTexts::choiceHelp(file, choices),
              "Also used by Mail copy. Select those apps too to remove it.");
    // The last app that shares the file is marked now. That makes it choosable but doesn't choose
    // it: the sum is still that of the two bundles, 8192, and becomes 16384 once the file is
    // chosen.
    choices.setMarked(app("Mail copy"), true);
    EXPECT_TRUE(choices.canChoose(file));
    EXPECT_FALSE(choices.isChosen(file));
    EXPECT_EQ(choices.bytes(), 2 * 4096);
    choices.setChosen(file, true);
    EXPECT_EQ(choices.bytes(), 2 * 4096 + 8192);

    session->beginUninstall();
    waitFor(confirming);
    session->uninstall.confirm();
    waitFor(finished);
    // Two bundles and the shared file, which is listed once although both apps have it.
    EXPECT_THAT(lastRecord()->entries, SizeIs(3));
    EXPECT_FALSE(home.has("Library/Preferences/com.example.mail.plist"));
}

TEST_F(UninstallerSessionTest, RemovesLeftoversOfAppsThatAreStillGone) {
    home.write("Library/Preferences/org.gone.tool.plist", "x");
    // Its group is called org.back.tool, without the last part, as the notice below shows. The app
    // that returns has the full identifier and must still be recognised as its owner.
    home.write("Library/Preferences/org.back.tool.beta.plist", "x");
    scan();
    for (const LeftoverGroup& group : findings().leftovers)
        session->leftoverChoices.setMarked(group, true);
    session->mode = UninstallerMode::leftovers;
    // Lies deep in Documents, after the scan, so the check before the question has to look beyond
    // Applications.
    home.write("Documents/Deep/Back.app/Contents/Info.plist", plist("org.back.tool.beta"));
    session->beginLeftoverRemoval();
    // A second press while the check is running must do no harm: one question comes, and one
    // removal.
    session->beginLeftoverRemoval();
    waitFor(LeftoverStage::confirming);
    EXPECT_EQ(session->leftoverChoices.notice(), "org.back.tool now belongs to an installed app and was deselected.");
    session->leftoverRemoval.confirm();
    waitFor(LeftoverStage::finished);
    EXPECT_FALSE(home.has("Library/Preferences/org.gone.tool.plist"));
    EXPECT_TRUE(home.has("Library/Preferences/org.back.tool.beta.plist"));
    ASSERT_TRUE(session->history.record(session->leftoverRemoval.result()->recordID));
    // A single byte is listed as 4 kB, because the size is the space it takes on disk, one block.
    EXPECT_THAT(UninstallerTables::history(session->history.records(), mac::now()).rows,
                ElementsAre(ElementsAre(testing::_, "Leftovers: org.gone.tool", "4 kB", "File",
                                        home / "Library/Preferences/org.gone.tool.plist", testing::_)));

    const auto putBack = [&] {
        // Looked up anew each time by its number, as the first put back is blocked and the second
        // one needs the record again.
        session->history.putBack(*session->history.record(session->leftoverRemoval.result()->recordID));
        mac::MainQueue::runUntil([&] { return !session->history.isRestoring(); });
    };
    home.write("Library/Preferences/org.gone.tool.plist", "new");
    putBack();
    EXPECT_EQ(home.read("Library/Preferences/org.gone.tool.plist"), "new") << "nobody knows who wrote it";
    fs::remove(home / "Library/Preferences/org.gone.tool.plist");
    putBack();
    EXPECT_TRUE(home.has("Library/Preferences/org.gone.tool.plist"));
    session->closeLeftoverResult();
    waitForScan();
    // The file that was put back is a leftover again. The other one no longer counts, since its
    // app is installed.
    EXPECT_THAT(findings().leftovers, SizeIs(1));
}

TEST_F(UninstallerSessionTest, ForgetsLeftoversThatOthersHaveRemoved) {
    home.write("Library/Preferences/org.gone.tool.plist", "x");
    scan();
    session->leftoverChoices.setMarked(findings().leftovers.at(0), true);
    session->mode = UninstallerMode::leftovers;
    // Deleted behind the session's back while it is still marked. The removal must go through all
    // its stages even so, and the next scan must drop the group.
    fs::remove(home / "Library/Preferences/org.gone.tool.plist");
    session->beginLeftoverRemoval();
    waitFor(LeftoverStage::confirming);
    session->leftoverRemoval.confirm();
    waitFor(LeftoverStage::finished);
    session->closeLeftoverResult();
    waitForScan();
    EXPECT_THAT(findings().leftovers, IsEmpty());
}

TEST_F(UninstallerSessionTest, ScansAgainOnceItHasTheHomeFolder) {
    AccessStore store(Edition::appStore);
    UninstallerSession sandboxed(store);
    // Finds no apps, so these scans are about access alone.
    sandboxed.scan.findKnownApps = [] { return mac::KnownApplications(); };
    const auto isScanned = [&] { return sandboxed.scan.leftoversReady(); };
    sandboxed.scan.start();
    mac::MainQueue::runUntil(isScanned);
    sandboxed.scanAgainWithHome();
    // A new scan makes this false at once, as the later check shows. Still true means that none
    // was started: nothing new is accessible.
    EXPECT_TRUE(isScanned()) << "it would find as little";
    // The access store reads its bookmark from the settings, so it has to be there before restore
    // is called.
    mac::Settings::standard().setData("Access.homeBookmark", *mac::makeBookmark(home.path()));
    store.restore(); // as if another section had asked
    sandboxed.scanAgainWithHome();
    EXPECT_FALSE(isScanned());
    mac::MainQueue::runUntil(isScanned);
    // The last scan had the home folder already, so asking again must not start another.
    sandboxed.scanAgainWithHome();
    EXPECT_TRUE(isScanned());
}

TEST_F(UninstallerSessionTest, ChecksLeftoversThatAreMarkedMeanwhile) {
    home.write("Library/Preferences/org.gone.tool.plist", "x");
    home.write("Library/Preferences/org.back.tool.plist", "x");
    scan();
    session->mode = UninstallerMode::leftovers;
    session->leftoverChoices.setMarked(*findings().leftover("org.gone.tool"), true);
    home.write("Applications/Back.app/Contents/Info.plist", plist("org.back.tool"));
    session->beginLeftoverRemoval();
    // Marked after the check has begun, while its app is back on disk. The check must cover the
    // marks as they are when it ends, or the question would include this group.
    session->leftoverChoices.setMarked(*findings().leftover("org.back.tool"), true);
    waitFor(LeftoverStage::confirming);
    EXPECT_THAT(session->leftoverChoices.groups(), ElementsAre(testing::Field(&LeftoverGroup::id, "org.gone.tool")));
    // Declined, as this test is about the question and removes nothing.
    session->leftoverRemoval.cancel();
}

TEST_F(UninstallerSessionTest, AnAppThatComesBackDuringTheQuestionKeepsItsFiles) {
    for (const std::string name : {"gone", "back", "later", "unasked"})
        home.write("Library/Preferences/org." + name + ".tool.plist", "x");
    scan();
    session->mode = UninstallerMode::leftovers;
    // The app returns after the question has come and before it is answered, so the check made for
    // the question can't know of it. Confirming has to look once more.
    const auto remove = [&](const std::vector<std::string>& names, const std::string& comingBack) {
        for (const auto& name : names)
            session->leftoverChoices.setMarked(*findings().leftover("org." + name + ".tool"), true);
        session->beginLeftoverRemoval();
        waitFor(LeftoverStage::confirming);
        home.write("Applications/" + comingBack + ".app/Contents/Info.plist", plist("org." + comingBack + ".tool"));
        session->leftoverRemoval.confirm();
    };
    // The only group asked about is lost, so there is no result to show, just a notice.
    remove({"back"}, "back");
    waitFor(LeftoverStage::none); // nothing is left to remove
    EXPECT_EQ(session->attentionNotice->value().title, "Nothing was removed");

    remove({"gone", "later"}, "later");
    // The answer covers what the question listed. A mark set while the removal runs must not add
    // to it.
    session->leftoverChoices.setMarked(*findings().leftover("org.unasked.tool"), true); // after the answer
    waitFor(LeftoverStage::finished);
    // Of the two in the question, gone is removed although later has to stay: one app that returns
    // doesn't stop the rest.
    EXPECT_FALSE(home.has("Library/Preferences/org.gone.tool.plist"));
    EXPECT_TRUE(home.has("Library/Preferences/org.back.tool.plist"));
    EXPECT_TRUE(home.has("Library/Preferences/org.later.tool.plist"));
    EXPECT_TRUE(home.has("Library/Preferences/org.unasked.tool.plist"));
}

TEST_F(UninstallerSessionTest, ForgetsWhatHasLeftTheTrash) {
    addApp("Mail", "com.example.mail");
    addApp("Notes", "com.example.notes");
    scan();
    uninstall({"Mail"});
    session->closeUninstallResult();
    waitForScan();
    uninstall({"Notes"});
    // A copy, which still tells where everything was after the history has changed.
    const auto records = session->history.records();
    ASSERT_THAT(records, SizeIs(2));

    // A put back that was cut off has returned the first item of the one; the Trash was emptied of the other's.
    fs::rename(records[0].entries[0].trashed, records[0].entries[0].original);
    fs::remove_all(records[1].entries[0].trashed);
    AccessStore withoutAccess(Edition::appStore);
    UninstallerSession blind(withoutAccess); // can't see the Trash
    // Without access to the Trash, a file that can't be found is no proof that it is gone, so both
    // records must be kept.
    blind.history.prune();
    EXPECT_THAT(blind.history.records(), SizeIs(2));

    session->history.prune();
    ASSERT_THAT(session->history.records(), SizeIs(1));
    EXPECT_THAT(session->history.records()[0].entries, ElementsAre(records[0].entries[1]));
    // Another session reads the history from its file, which shows that the change was saved and
    // not just made in memory.
    EXPECT_EQ(UninstallerSession(access).history.records(), session->history.records());
}

// Hands out the same operations that the test holds, so a test can set how the helper behaves
// after the session has been given it.
struct FakeHelperProvider : UninstallHelperProvider {
    std::shared_ptr<FakeHelper> operations = std::make_shared<FakeHelper>();

    bool isHelperReady() const override { return true; }
    bool isHelperNotStarted() const override { return false; }
    void installHelper() override {}
    std::shared_ptr<UninstallHelperOperations> makeOperations() override { return operations; }
};

/// A helper that died during a put back held the app. The next one returns it as it starts.
TEST_F(UninstallerSessionTest, AsksTheHelperBeforeItForgetsAnything) {
    addApp("Mail", "com.example.mail");
    scan();
    uninstall({"Mail"});
    const auto records = session->history.records();
    // The app is the last entry of its record. The second path is where it lies while the helper
    // has it, outside the Trash.
    const std::string app = records.at(0).entries.back().trashed, held = home / "held";
    FakeHelperProvider helper;
    session = std::make_unique<UninstallerSession>(access, &helper);
    struct Case {
        const char* what;
        std::function<bool()> start;
        std::size_t kept;
    };
    const Case cases[] = {
        {"it doesn't answer", [] { return false; }, 1},
        {"it returns the app", [&] { return fs::rename(held, app), true; }, 1},
        {"it doesn't have it", [] { return true; }, 0},
    };
    for (const Case& answer : cases) {
        // Takes the app out of the Trash before each answer. The first round moves it and leaves
        // it held, the second finds it held and has the helper return it, and the third moves it
        // away again. With that, an app that is missing after the helper has answered is really
        // gone.
        if (fs::exists(app)) fs::rename(app, held);
        bool wasAsked = false;
        helper.operations->onStart = [&] { return wasAsked = true, answer.start(); };
        session->history.prune();
        // The lambda refers to variables of this round, so the helper must have been asked before
        // the round ends.
        mac::MainQueue::runUntil([&] { return wasAsked; });
        EXPECT_THAT(session->history.records(), SizeIs(answer.kept)) << answer.what;
    }
}

TEST_F(UninstallerSessionTest, FinishesAPutBackThatWasCutShort) {
    addApp("Mail", "com.example.mail");
    const auto atLogin = OpenAtLogin::appEntries();
    const std::string mail = home / "Applications/Mail.app";
    ASSERT_TRUE(atLogin->addEntry(mail));
    scan();
    uninstall({"Mail"});
    // Empty, but not without a value: the entries could be read, and the one of Mail is gone.
    ASSERT_THAT(atLogin->entriesOf(mail), testing::Optional(IsEmpty()));

    const UninstallHistoryStore file(historyFile("uninstall-history.json"));
    // Read before the first put back, which empties the history. It is needed later to build the
    // state of one that was cut short.
    auto unfinished = file.load();
    const auto putBack = [&] {
        session->history.putBack(session->history.records().at(0));
        mac::MainQueue::runUntil([&] { return !session->history.isRestoring(); });
        EXPECT_THAT(atLogin->entriesOf(mail), testing::Optional(SizeIs(1)));
        EXPECT_THAT(file.load(), IsEmpty());
    };
    putBack();

    // As if killed once the files were back.
    unfinished.at(0).isPutBackUnfinished = true;
    file.save(unfinished);
    // The app is back in its place but doesn't open at login, so the login entry is the part still
    // to be done.
    atLogin->removeEntries(*atLogin->entriesOf(mail));
    session = std::make_unique<UninstallerSession>(access);
    SetUp();
    // Nothing of this record is in the Trash any more, which would normally be a reason to forget
    // it. The mark as unfinished must keep it, or the login entry would be lost.
    session->history.prune();
    ASSERT_THAT(session->history.records(), SizeIs(1));
    EXPECT_TRUE(session->history.records()[0].canBePutBack());
    putBack();
}

TEST_F(UninstallerSessionTest, ExportsWhatItShows) {
    addApp("Mail", "com.example.mail");
    addApp("Notes", "com.example.notes");
    scan();
    session->appChoices.setMarked(app("Mail"), true);
    session->lists.searchText = std::string("mail");
    const auto now = mac::now();
    // Notes is asked for but hidden by the search, so it isn't exported. No paths at all, as in
    // the next call, stand for everything that is shown.
    EXPECT_THAT(UninstallerTables::apps(*session, {app("Notes").path()}, now).rows, IsEmpty());
    EXPECT_THAT(UninstallerTables::apps(*session, {}, now).rows,
                ElementsAre(ElementsAre("Mail", "", "Other", "", "12 kB", "12288", home / "Applications/Mail.app",
                                        "com.example.mail")));
    // The app itself comes first, then its files. Together they have the 12288 bytes of the row
    // above: 4096 for the bundle and 8192 for the preferences.
    const auto files = UninstallerTables::relatedFiles(*session, app("Mail"), now);
    EXPECT_THAT(files.rows, ElementsAre(ElementsAre("Application", "Mail", home / "Applications/Mail.app", "4 kB",
                                                    "4096", "Yes", "Yes", "", ""),
                                        ElementsAre("Preferences", "com.example.mail.plist",
                                                    home / "Library/Preferences/com.example.mail.plist", "8 kB", "8192",
                                                    "Yes", "Yes", "", "bundle ID com.example.mail")));
}

} // namespace
} // namespace norvale
