#include <UninstallerUI/UninstallerSession.h>
#include <UninstallerUI/UninstallerTables.h>

#include <Files/Path.h>
#include <LoginItemsKit/OpenAtLogin.h>
#include <SectionKit/HistoryFile.h>
#include <Support/RunFor.h>
#include <Support/TestApp.h>
#include <Support/TestHome.h>
#include <UninstallerKit/FakeHelper.h>

#include <filesystem>
#include <gmock/gmock.h>

namespace norvale {
namespace {

namespace fs = std::filesystem;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::SizeIs;
using enum UninstallStage::Kind;

std::string plist(const std::string& identifier) {
    return "<plist><dict><key>CFBundleIdentifier</key><string>" + identifier + "</string></dict></plist>";
}

struct UninstallerSessionTest : testing::Test {
    TestHome home;
    AccessStore access{Edition::direct};
    std::unique_ptr<UninstallerSession> session = std::make_unique<UninstallerSession>(access);

    void SetUp() override {
        session->findKnownApps = [this] { return mac::KnownApplications::findIn({home.path()}); };
    }

    /// The tasks of a session need it until they end.
    void TearDown() override {
        mac::MainQueue::runUntil([&] {
            const bool isScanning = session->phase() != UninstallerSession::Phase::idle && !session->leftoversReady();
            return !isScanning && !session->mustFinish();
        });
    }

    /// An app with a file of its own and one in Preferences.
    void addApp(const std::string& name, const std::string& identifier) {
        home.write("Applications/" + name + ".app/Contents/Info.plist", plist(identifier));
        home.write("Library/Preferences/" + identifier + ".plist", std::string(5000, ' '));
    }

    void scan() {
        session->scan();
        waitForScan();
    }
    void waitForScan() {
        mac::MainQueue::runUntil([&] { return session->leftoversReady(); });
    }
    void waitFor(UninstallStage::Kind stage) {
        mac::MainQueue::runUntil([&] { return session->uninstallStage() == stage; });
    }
    const InstalledApp& app(const std::string& name) {
        for (const InstalledApp& app : session->apps())
            if (app.name == name) return app;
        throw std::runtime_error("no app " + name);
    }
    void uninstall(const std::vector<std::string>& names) {
        for (const auto& name : names)
            session->setAppMarked(app(name), true);
        session->beginUninstall();
        waitFor(confirming);
        session->confirmUninstall();
        waitFor(finished);
    }
};

TEST_F(UninstallerSessionTest, FindsAppsTheirFilesAndLeftovers) {
    addApp("Notes", "com.example.notes");
    addApp("App 10", "com.example.ten");
    addApp("App 9", "com.example.nine");
    home.write("Library/Caches/com.example.notes/a/b", std::string(9000, 'x'));
    home.write("Library/Caches/org.gone.tool/a", "x");
    session->searchText = " nOTES ";
    scan();

    EXPECT_EQ(session->phase(), UninstallerSession::Phase::loaded);
    EXPECT_THAT(session->appRows(), SizeIs(1));
    EXPECT_EQ(session->appRows()[0].size, 4096 + 8192 + 12288);
    EXPECT_EQ(session->appCount(SourceFilter::all), 3);
    EXPECT_EQ(session->totalAppBytes(), 4096 + 8192 + 12288 + 2 * (4096 + 8192));
    EXPECT_THAT(session->leftoverRows(), IsEmpty()); // the search holds for them, too
    session->searchText = std::string();
    session->sortOrder = mac::SortOrder{{AppRow::bySize, false}, {AppRow::byName, true}};
    std::vector<std::string> names;
    for (const AppRow& row : session->appRows())
        names.push_back(row.name());
    EXPECT_THAT(names, ElementsAre("Notes", "App 9", "App 10"));
    ASSERT_THAT(session->leftoverRows(), SizeIs(1));
    EXPECT_EQ(session->leftoverRows()[0].id(), "org.gone.tool");
    EXPECT_EQ(session->leftoverRows()[0].size, 4096);
}

TEST_F(UninstallerSessionTest, AStoppedScanChangesNothingMore) {
    addApp("Notes", "com.example.notes");
    session->scan();
    session->stopScan();
    runFor(std::chrono::milliseconds(100));
    EXPECT_EQ(session->phase(), UninstallerSession::Phase::idle);
    EXPECT_THAT(session->apps(), IsEmpty());
}

TEST_F(UninstallerSessionTest, MovesAppsToTheTrashAndPutsThemBack) {
    addApp("Notes", "com.example.notes");
    addApp("Mail", "com.example.mail");
    home.write("Library/Caches/com.example.mail/a", "x");
    scan();
    session->setAppMarked(app("Mail"), true);
    for (const RelatedItem& item : session->relatedItems(app("Mail")))
        session->setItemChosen(item, item.category != RelatedCategory::caches);
    EXPECT_EQ(session->selectedUninstallBytes(), 4096 + 8192);

    uninstall({"Mail", "Notes"});
    EXPECT_FALSE(home.has("Applications/Mail.app"));
    EXPECT_FALSE(home.has("Applications/Notes.app"));
    EXPECT_FALSE(home.has("Library/Preferences/com.example.mail.plist"));
    EXPECT_TRUE(home.has("Library/Caches/com.example.mail/a"));
    ASSERT_TRUE(session->lastRecord());
    EXPECT_THAT(session->lastRecord()->entries, SizeIs(4));

    session->putBack(*session->lastRecord());
    EXPECT_TRUE(session->mustFinish());
    mac::MainQueue::runUntil([&] { return !session->isRestoring(); });
    EXPECT_TRUE(home.has("Applications/Mail.app/Contents/Info.plist"));
    EXPECT_TRUE(home.has("Library/Preferences/com.example.notes.plist"));
    EXPECT_THAT(session->history(), IsEmpty());
    EXPECT_EQ(session->historyNotice(), "Put back Mail, Notes: 4 items.");
    session->dismissUninstallResult();
    waitForScan();
    EXPECT_THAT(session->apps(), SizeIs(2));
}

/// Nor do damaged files stop anything.
TEST_F(UninstallerSessionTest, TakesNamesThatAreNoText) {
    home.write("Applications/Br\xFFken.app/Contents/Info.plist", plist("com.example.broken"));
    home.write("Applications/Br\xFFken.app/Contents/MacOS/tool", "\nCodeSignature1\n");
    home.write("Library/Caches/com.example.broken.\xFF/a", "x");
    home.write("Library/LaunchAgents/com.example.broken.agent.plist", "<plist><dict>");
    scan();
    uninstall({"Br\xFFken"});
    EXPECT_FALSE(home.has("Applications/Br\xFFken.app"));
    EXPECT_FALSE(home.has("Library/Caches/com.example.broken.\xFF"));
    EXPECT_FALSE(home.has("Library/LaunchAgents/com.example.broken.agent.plist"));
    session = std::make_unique<UninstallerSession>(access); // what the file says
    session->putBack(session->history().at(0));
    mac::MainQueue::runUntil([&] { return !session->isRestoring(); });
    EXPECT_TRUE(home.has("Applications/Br\xFFken.app/Contents/Info.plist"));
    EXPECT_TRUE(home.has("Library/Caches/com.example.broken.\xFF/a"));
}

TEST_F(UninstallerSessionTest, TheNextStartAddsWhatAKillCutOff) {
    addApp("Mail", "com.example.mail");
    addApp("Notes", "com.example.notes");
    scan();
    const UninstallHistoryStore file(historyFile("uninstall-history.json"));
    const std::string killed = file.fileURL() + ".removal-killed";
    const auto observer = mac::Observation::subscribe([&] {
        if (session->uninstallStage().done == 0 || fs::exists(killed)) return;
        fs::copy_file(*fs::directory_iterator(mac::parent(killed)), killed); // as it is when one app has gone
    });
    uninstall({"Mail", "Notes"});
    EXPECT_THAT(file.load(), SizeIs(1));
    file.save({});

    session = std::make_unique<UninstallerSession>(access);
    SetUp();
    mac::MainQueue::runUntil([&] { return session->history().size() == 1; });
    EXPECT_EQ(session->history()[0].apps[0].name, "Mail");
    EXPECT_FALSE(session->history()[0].hasMoreThanEntries()) << "it wasn't in the Dock";
    session->putBack(session->history()[0]);
    mac::MainQueue::runUntil([&] { return !session->isRestoring(); });
    EXPECT_TRUE(home.has("Applications/Mail.app"));
    EXPECT_TRUE(home.has("Library/Preferences/com.example.mail.plist"));
}

TEST_F(UninstallerSessionTest, AsksAgainWhenTheAppsHaveChanged) {
    addApp("Mail", "com.example.mail");
    scan();
    addApp("Notes", "com.example.notes");
    session->setAppMarked(app("Mail"), true);
    session->beginUninstall();
    mac::MainQueue::runUntil([&] { return session->apps().size() == 2; });
    EXPECT_TRUE(session->uninstallStage() == none);
    EXPECT_EQ(session->attentionNotice->value().title, "The app list changed");
    waitForScan();
}

/// Without the lists of files that it is about to make, the apps would go without theirs.
TEST_F(UninstallerSessionTest, DoesNotBeginBesideAScan) {
    addApp("Mail", "com.example.mail");
    scan();
    session->setAppMarked(app("Mail"), true);
    session->beginUninstall();
    session->scan();
    waitForScan();
    EXPECT_FALSE(session->isCheckingFreshness());
    EXPECT_TRUE(session->uninstallStage() == none);
}

TEST_F(UninstallerSessionTest, WaitsForOpenAppsUntilTheUserDecides) {
    home.makeFolder("Applications");
    home.write("Library/Preferences/com.example.mail.plist", "");
    TestApp mail(home, "Applications/Mail.app", {.refusesToQuit = true});
    scan();
    session->setAppMarked(app("Mail"), true);
    session->beginUninstall();
    waitFor(confirming);
    EXPECT_THAT(session->pendingRunningNames(), ElementsAre("Mail"));
    session->confirmUninstall();
    waitFor(quitting);
    EXPECT_THAT(session->uninstallStage().openApps, ElementsAre("Mail"));
    EXPECT_TRUE(session->mustFinish());
    session->stopEarly(); // the app was asked to quit
    mac::MainQueue::runUntil([&] { return !session->mustFinish(); });
    EXPECT_TRUE(session->uninstallStage() == none);

    session->beginUninstall();
    waitFor(confirming);
    session->confirmUninstall();
    waitFor(quitting);
    session->continueWithoutQuitting();
    waitFor(finished);
    EXPECT_TRUE(home.has("Applications/Mail.app"));
    EXPECT_TRUE(home.has("Library/Preferences/com.example.mail.plist")) << "an open app keeps its files";
    session->dismissUninstallResult();
    EXPECT_TRUE(session->isAppMarked(app("Mail")));

    session->beginUninstall();
    waitFor(confirming);
    session->confirmUninstall();
    waitFor(quitting);
    mail.end();
    waitFor(finished);
    EXPECT_FALSE(home.has("Applications/Mail.app"));
}

TEST_F(UninstallerSessionTest, ADryRunChangesNothing) {
    addApp("Mail", "com.example.mail");
    scan();
    session->setAppMarked(app("Mail"), true);
    session->beginUninstall();
    waitFor(confirming);
    session->confirmUninstall(true);
    waitFor(finished);
    EXPECT_TRUE(session->uninstallReport()->dryRun);
    EXPECT_TRUE(home.has("Applications/Mail.app"));
    EXPECT_FALSE(session->lastRecord());
}

/// Both apps, or neither: what they share stays as long as one does.
TEST_F(UninstallerSessionTest, SharedFilesAreChoosableWhenAllTheirAppsGo) {
    addApp("Mail", "com.example.mail");
    addApp("Mail copy", "com.example.mail");
    scan();
    const RelatedItem file = session->relatedItems(app("Mail")).at(0);
    session->setAppMarked(app("Mail"), true);
    EXPECT_FALSE(session->isItemChoosable(file));
    EXPECT_EQ(session->stayingItemCount(), 1);
    EXPECT_EQ(session->itemChoiceHelp(file), "Also used by Mail copy. Select those apps too to remove it.");
    session->setAppMarked(app("Mail copy"), true);
    EXPECT_TRUE(session->isItemChoosable(file));
    EXPECT_FALSE(session->isItemChosen(file));
    EXPECT_EQ(session->selectedUninstallBytes(), 2 * 4096);
    session->setItemChosen(file, true);
    EXPECT_EQ(session->selectedUninstallBytes(), 2 * 4096 + 8192);

    session->beginUninstall();
    waitFor(confirming);
    session->confirmUninstall();
    waitFor(finished);
    EXPECT_THAT(session->lastRecord()->entries, SizeIs(3));
    EXPECT_FALSE(home.has("Library/Preferences/com.example.mail.plist"));
}

TEST_F(UninstallerSessionTest, RemovesLeftoversOfAppsThatAreStillGone) {
    home.write("Library/Preferences/org.gone.tool.plist", "x");
    home.write("Library/Preferences/org.back.tool.beta.plist", "x");
    scan();
    for (const LeftoverGroup& group : session->leftovers())
        session->setLeftoverMarked(group, true);
    session->mode = UninstallerMode::leftovers;
    home.write("Documents/Deep/Back.app/Contents/Info.plist", plist("org.back.tool.beta"));
    session->beginLeftoverRemoval();
    session->beginLeftoverRemoval();
    mac::MainQueue::runUntil([&] { return session->leftoverStage() == LeftoverStage::confirming; });
    EXPECT_EQ(session->leftoverNotice(), "org.back.tool now belongs to an installed app and was deselected.");
    session->confirmLeftoverRemoval();
    mac::MainQueue::runUntil([&] { return session->leftoverStage() == LeftoverStage::finished; });
    EXPECT_FALSE(home.has("Library/Preferences/org.gone.tool.plist"));
    EXPECT_TRUE(home.has("Library/Preferences/org.back.tool.beta.plist"));
    ASSERT_TRUE(session->lastLeftoverRecord());
    EXPECT_THAT(UninstallerTables::history(session->history(), mac::now()).rows,
                ElementsAre(ElementsAre(testing::_, "Leftovers: org.gone.tool", "4 kB", "File",
                                        home / "Library/Preferences/org.gone.tool.plist", testing::_)));

    session->putBack(*session->lastLeftoverRecord());
    mac::MainQueue::runUntil([&] { return !session->isRestoring(); });
    EXPECT_TRUE(home.has("Library/Preferences/org.gone.tool.plist"));
    session->dismissLeftoverResult();
    waitForScan();
    EXPECT_THAT(session->leftovers(), SizeIs(1));
}

TEST_F(UninstallerSessionTest, ChecksLeftoversThatAreMarkedMeanwhile) {
    home.write("Library/Preferences/org.gone.tool.plist", "x");
    home.write("Library/Preferences/org.back.tool.plist", "x");
    scan();
    session->mode = UninstallerMode::leftovers;
    session->setLeftoverMarked(*session->findings().leftover("org.gone.tool"), true);
    home.write("Applications/Back.app/Contents/Info.plist", plist("org.back.tool"));
    session->beginLeftoverRemoval();
    session->setLeftoverMarked(*session->findings().leftover("org.back.tool"), true);
    mac::MainQueue::runUntil([&] { return session->leftoverStage() == LeftoverStage::confirming; });
    EXPECT_THAT(session->markedLeftoverGroups(), ElementsAre(testing::Field(&LeftoverGroup::id, "org.gone.tool")));
    session->dismissLeftoverConfirmation();
}

TEST_F(UninstallerSessionTest, ForgetsWhatHasLeftTheTrash) {
    addApp("Mail", "com.example.mail");
    addApp("Notes", "com.example.notes");
    scan();
    uninstall({"Mail"});
    session->dismissUninstallResult();
    waitForScan();
    uninstall({"Notes"});
    const auto records = session->history();
    ASSERT_THAT(records, SizeIs(2));

    // A put back that was cut off has returned the first item of the one; the Trash was emptied of the other's.
    fs::rename(records[0].entries[0].trashed, records[0].entries[0].original);
    fs::remove_all(records[1].entries[0].trashed);
    AccessStore withoutAccess(Edition::appStore);
    UninstallerSession blind(withoutAccess); // can't see the Trash
    blind.pruneHistory();
    EXPECT_THAT(blind.history(), SizeIs(2));

    session->pruneHistory();
    ASSERT_THAT(session->history(), SizeIs(1));
    EXPECT_THAT(session->history()[0].entries, ElementsAre(records[0].entries[1]));
    EXPECT_EQ(UninstallerSession(access).history(), session->history());
}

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
    const auto records = session->history();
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
        if (fs::exists(app)) fs::rename(app, held);
        bool wasAsked = false;
        helper.operations->onStart = [&] { return wasAsked = true, answer.start(); };
        session->pruneHistory();
        mac::MainQueue::runUntil([&] { return wasAsked; });
        EXPECT_THAT(session->history(), SizeIs(answer.kept)) << answer.what;
    }
}

TEST_F(UninstallerSessionTest, FinishesAPutBackThatWasCutShort) {
    addApp("Mail", "com.example.mail");
    const auto atLogin = OpenAtLogin::appEntries();
    const std::string mail = home / "Applications/Mail.app";
    ASSERT_TRUE(atLogin->addEntry(mail));
    scan();
    uninstall({"Mail"});
    ASSERT_THAT(atLogin->entryIDs(mail), testing::Optional(IsEmpty()));

    const UninstallHistoryStore file(historyFile("uninstall-history.json"));
    auto unfinished = file.load();
    const auto putBack = [&] {
        session->putBack(session->history().at(0));
        mac::MainQueue::runUntil([&] { return !session->isRestoring(); });
        EXPECT_THAT(atLogin->entryIDs(mail), testing::Optional(SizeIs(1)));
        EXPECT_THAT(file.load(), IsEmpty());
    };
    putBack();

    // As if killed once the files were back.
    unfinished.at(0).isPutBackUnfinished = true;
    file.save(unfinished);
    atLogin->removeEntries(*atLogin->entryIDs(mail));
    session = std::make_unique<UninstallerSession>(access);
    SetUp();
    session->pruneHistory();
    ASSERT_THAT(session->history(), SizeIs(1));
    EXPECT_TRUE(session->history()[0].canBePutBack());
    putBack();
}

TEST_F(UninstallerSessionTest, ExportsWhatItShows) {
    addApp("Mail", "com.example.mail");
    addApp("Notes", "com.example.notes");
    scan();
    session->setAppMarked(app("Mail"), true);
    session->searchText = std::string("mail");
    const auto now = mac::now();
    EXPECT_THAT(UninstallerTables::apps(*session, {app("Notes").path()}, now).rows, IsEmpty());
    EXPECT_THAT(UninstallerTables::apps(*session, {}, now).rows,
                ElementsAre(ElementsAre("Mail", "", "Other", "", "12 kB", "12288", home / "Applications/Mail.app",
                                        "com.example.mail")));
    const auto files = UninstallerTables::relatedFiles(*session, app("Mail"), now);
    EXPECT_THAT(files.rows, ElementsAre(ElementsAre("Application", "Mail", home / "Applications/Mail.app", "4 kB",
                                                    "4096", "Yes", "Yes", "", ""),
                                        ElementsAre("Preferences", "com.example.mail.plist",
                                                    home / "Library/Preferences/com.example.mail.plist", "8 kB", "8192",
                                                    "Yes", "Yes", "", "bundle ID com.example.mail")));
}

} // namespace
} // namespace norvale
