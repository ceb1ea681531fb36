/*
 * Tests which folders AccessStore may use, how grants are kept, and what it logs. A scripted panel
 * stands in for the user, and a test home for the real one. Several tests build a second store
 * after the first, to show that a grant or its removal was saved and not just remembered. Log
 * lines are compared in full where their number or order matters.
 */
#include <AccessKit/AccessStore.h>

#include <CoreKit/LogRecorder.h>
#include <Services/OpenPanel.h>
#include <Services/Settings.h>
#include <Services/Workspace.h>
#include <Support/TestHome.h>

#include <gmock/gmock.h>

namespace norvale {
namespace {

using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

/// Chooses the given folders one after the other, until one is accepted or none is left.
struct ScriptedPanel : mac::OpenPanel {
    std::vector<std::string> choices;
    std::vector<std::string> refusals;
    int count = 0;

    // Registers itself as the shared panel for as long as the fixture lives, so a store reaches it
    // without being handed one.
    ScriptedPanel() { setShared(this); }
    ~ScriptedPanel() { setShared(nullptr); }

    std::vector<std::string> choose(const mac::OpenPanelRequest& request) override {
        ++count;
        // Checked here, so every panel that a test opens must ask for exactly one folder.
        EXPECT_TRUE(request.choosesFolders && !request.choosesFiles && !request.choosesSeveral);
        EXPECT_EQ(request.prompt, "Grant Access");
        for (const auto& choice : choices) {
            // A refusal is an error with a description; no value means that the folder is
            // accepted.
            auto refusal = request.refusal(choice);
            if (!refusal) return {choice};
            refusals.push_back(refusal->description);
        }
        // An empty answer is what a cancelled panel gives, also when every choice was refused.
        return {};
    }
};

struct AccessStoreTest : testing::Test {
    TestHome home;
    LogRecorder log;
    ScriptedPanel panel;

    // What follows the last slash: "/tmp/abc" gives "abc".
    std::string homeName() const { return home.path().substr(home.path().rfind('/') + 1); }
};

// Grants and refusals are no-ops in this edition: any volume counts as open, and the panel never
// appears.
TEST_F(AccessStoreTest, TheDirectEditionNeedsNoGrants) {
    AccessStore store(Edition::direct);
    store.restore();
    store.grantHomeAccess();
    store.forgetHomeAccess();
    EXPECT_EQ(store.homeAccess(), HomeAccessState::notRequired);
    EXPECT_TRUE(store.hasVolumeAccess("/Volumes/Backup"));
    EXPECT_TRUE(store.grantVolumeAccess("/Volumes/Backup"));
    EXPECT_EQ(panel.count, 0);
    // Exactly two lines, both from restore(); granting and forgetting must add none.
    EXPECT_THAT(log.lines(), ElementsAre("[INFO] [access] Access restored: home=notRequired applications=notRequired "
                                         "claudeTemp=notRequired homePath=" +
                                             home.path(),
                                         HasSubstr("Full Disk Access: unknown (Library/Safari: ")));
}

TEST_F(AccessStoreTest, AGrantLastsUntilItIsForgotten) {
    {
        // The block ends this store's life, so the next one can know the grant only from what was
        // saved.
        AccessStore store(Edition::appStore);
        store.restore();
        EXPECT_EQ(store.homeAccess(), HomeAccessState::missing);
        EXPECT_THAT(log.lines().back(), HasSubstr("Full Disk Access: unknown"));

        // The first choice is refused and the second accepted, in each of the two calls below.
        panel.choices = {home.makeFolder("Other"), home.path()};
        store.grantHomeAccess();
        store.grantHomeAccess();
        EXPECT_EQ(store.homeAccess(), HomeAccessState::granted);
        EXPECT_EQ(panel.refusals.front(), "Please select the “" + homeName() + "” folder.");
        EXPECT_THAT(log.lines(), Contains("[INFO] [access] Home access granted: " + home.path()));
        EXPECT_EQ(mac::FolderAccess::count(home.path()), 1) << "the second grant replaced the first";
        // Closes the folder but keeps the grant: the count falls to 0 while the state stays
        // granted.
        store.stopAccessing();
        EXPECT_EQ(mac::FolderAccess::count(home.path()), 0);
        EXPECT_EQ(store.homeAccess(), HomeAccessState::granted);
    }
    AccessStore store(Edition::appStore);
    store.restore();
    EXPECT_EQ(store.homeAccess(), HomeAccessState::granted);
    // Home and applications are granted separately, so the one doesn't bring the other.
    EXPECT_EQ(store.applicationsAccess(), HomeAccessState::missing);

    store.forgetHomeAccess();
    EXPECT_EQ(store.homeAccess(), HomeAccessState::missing);
    // Forgetting must reach the saved bookmark as well, or this store would find home granted
    // again.
    AccessStore later(Edition::appStore);
    later.restore();
    EXPECT_EQ(later.homeAccess(), HomeAccessState::missing);
}

TEST_F(AccessStoreTest, ACancelledPanelChangesNothing) {
    AccessStore store(Edition::appStore);
    // The panel has no choices here, so it answers as if cancelled.
    store.grantHomeAccess();
    EXPECT_EQ(store.homeAccess(), HomeAccessState::missing);
    EXPECT_THAT(log.lines(), ElementsAre("[INFO] [access] Home access: panel cancelled"));
}

TEST_F(AccessStoreTest, ABookmarkOfAnotherFolderIsRemoved) {
    auto other = home.makeFolder("Other");
    // Plants a valid bookmark for the wrong folder under the key that the store reads.
    mac::Settings::standard().setData("Access.homeBookmark", *mac::makeBookmark(other));
    AccessStore store(Edition::appStore);
    store.restore();
    EXPECT_EQ(store.homeAccess(), HomeAccessState::missing);
    EXPECT_EQ(mac::Settings::standard().data("Access.homeBookmark"), std::nullopt);
    // The store has to resolve the bookmark to see where it points; no access may stay open after
    // that.
    EXPECT_EQ(mac::FolderAccess::count(other), 0);
    EXPECT_EQ(log.lines().front(), "[ERROR] [access] Saved Home bookmark points elsewhere (" + other + "); removed");
}

TEST_F(AccessStoreTest, VolumesAreGrantedOneByOne) {
    auto disk = home.makeFolder("Disk");
    panel.choices = {disk};
    {
        AccessStore store(Edition::appStore);
        EXPECT_FALSE(store.hasVolumeAccess(disk));
        EXPECT_TRUE(store.grantVolumeAccess(disk));
        // A slash at the end makes no difference for volumes.
        EXPECT_TRUE(store.hasVolumeAccess(disk + "/"));
    }
    AccessStore store(Edition::appStore);
    // True without restore(): the saved grant of the first store is enough.
    EXPECT_TRUE(store.hasVolumeAccess(disk));
    EXPECT_THAT(log.lines().back(), HasSubstr(" access restored: " + disk));
    store.forgetVolumeAccess(disk);
    EXPECT_FALSE(store.hasVolumeAccess(disk));
}

TEST_F(AccessStoreTest, FullDiskAccessIsLoggedWhenItChanges) {
    AccessStore store(Edition::direct);
    store.refreshFullDiskAccess();
    // The state is still unknown, as before the call, so there is nothing to log.
    EXPECT_THAT(log.lines(), IsEmpty());
    EXPECT_EQ(store.protectedPathsToSkip().size(), 5u);

    // With this folder in place the check finds something readable, and the state turns to
    // granted.
    home.makeFolder("Library/Safari");
    store.refreshFullDiskAccess();
    // The repeated call finds no change; the single log line below proves it.
    store.refreshFullDiskAccess();
    EXPECT_EQ(store.fullDiskAccess(), FullDiskAccessState::granted);
    EXPECT_THAT(log.lines(), ElementsAre("[INFO] [access] Full Disk Access: granted (Library/Safari readable)"));
    EXPECT_THAT(store.protectedPathsToSkip(), IsEmpty());
    // The hint about Full Disk Access is missing here, as it has been granted by now.
    EXPECT_EQ(store.protectedFoldersNotice({home / "Desktop"}),
              "Desktop was not scanned because macOS protects it."); // by the last search
}

/// "Choose Folder…" may have opened it without a grant.
TEST_F(AccessStoreTest, FullDiskAccessIsNoticedOnceHomeCanBeListed) {
    home.makeFolder("Library/Safari");
    // Moving home away makes it impossible to list, and moving it back opens it. No grant is given
    // in between.
    const auto elsewhere = home.path() + "-closed";
    std::filesystem::rename(home.path(), elsewhere);
    AccessStore store(Edition::appStore);
    // With `true` the unknown state is logged too, whereas the plain call in the test above stayed
    // silent about it.
    store.refreshFullDiskAccess(true);
    std::filesystem::rename(elsewhere, home.path());
    store.refreshFullDiskAccess();
    EXPECT_THAT(log.lines(), ElementsAre("[INFO] [access] Full Disk Access: unknown (home access missing; sandbox "
                                         "blocks the check)",
                                         "[INFO] [access] Full Disk Access: granted (Library/Safari readable)"));
}

TEST_F(AccessStoreTest, NamesTheFoldersThatWereLeftOut) {
    AccessStore store(Edition::direct);
    // Takes the names by value, so each can be turned into a path inside the test home.
    auto notice = [&](std::vector<std::string> names) {
        for (auto& name : names)
            name = home / name;
        return store.protectedFoldersNotice(names);
    };
    const std::string hint = " With Full Disk Access Norvale can search them.";
    EXPECT_EQ(notice({"Documents"}), "Documents was not scanned because macOS protects it." + hint);
    // Three names test the plural and the list with its commas. The result follows neither the
    // order given nor the alphabet of the shown names, in which Apple TV would be first.
    EXPECT_EQ(notice({"Movies/TV", "Downloads", "Desktop"}),
              "Desktop, Downloads, and Apple TV library were not scanned because macOS protects them." + hint);
    // Pictures isn't among the protected folders, and "Documents/" with its slash doesn't match
    // "Documents". With no name left there is no notice.
    EXPECT_EQ(notice({"Pictures", "Documents/"}), std::nullopt);
}

TEST_F(AccessStoreTest, OpensTheSettings) {
    struct : mac::Workspace {
        std::string opened;
        bool reveal(const std::vector<std::string>&) override { return false; }
        bool openFile(const std::string&) override { return false; }
        // Keeps the address for the comparison below, and reports success unless it is empty.
        bool openURL(const std::string& url) override { return !(opened = url).empty(); }
    } workspace;
    mac::Workspace::setShared(&workspace);
    AccessStore(Edition::direct).openFullDiskAccessSettings();
    // Withdrawn before `workspace` goes out of scope, or the shared pointer would dangle for later
    // tests.
    mac::Workspace::setShared(nullptr);
    EXPECT_EQ(workspace.opened, "x-apple.systempreferences:com.apple.preference.security?Privacy_AllFiles");
}

} // namespace
} // namespace norvale
