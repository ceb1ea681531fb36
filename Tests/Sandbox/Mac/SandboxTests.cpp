/*
 * Runs within a sandbox for the made-up user "demo" and checks what the program may list, open,
 * move and save there. Helpers reach behind the sandbox: made() creates files that the program may
 * not see, uncovered() gives a path by which the test can look at them, and openToProgram() grants
 * a folder as a user's choice would. Most tests try an action, expect the exact error code, grant
 * access and try again. The files left by one test and its grants remain for the next.
 */
#include <Files/AtomicWrite.h>
#include <Files/Attributes.h>
#include <Files/ChosenFiles.h>
#include <Files/ErrorCodes.h>
#include <Files/Listing.h>
#include <Files/Mounts.h>
#include <Files/OpenedFolder.h>
#include <Files/Path.h>
#include <Files/Trash.h>
#include <Services/FolderBookmark.h>
#include <Services/KnownApplications.h>
#include <Services/QuitRequest.h>
#include <Services/SandboxAccess.h>
#include <Services/SharedFileList.h>
#include <Services/SystemFigures.h>
#include <Services/Users.h>
#include <Services/Workspace.h>
#include <Support/OutsideSandbox.h>
#include <Support/TestApp.h>

#include <cstdio>
#include <filesystem>
#include <functional>
#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <thread>
#include <unistd.h>

/// These run in one sandbox, one after the other, and what was opened stays open. So each test has a folder of its own,
/// and what opens much comes last.
namespace mac {
namespace {

using testing::Contains;
using testing::ElementsAre;
using testing::UnorderedElementsAre;

const std::string home = "/Users/demo";

// Reads past the sandbox, so it also works for files closed to the program. A failed read gives a
// text that no test writes, which shows in the comparison.
std::string contentOf(const std::string& path) { return readFile(uncovered(path)).value_or("(nothing)"); }

// Throws if the folder can't be opened, so what is tested afterwards is the use of an open folder
// and not the opening.
OpenedFolder opened(const std::string& path) { return std::move(OpenedFolder::open(path).value()); }

int errorOf(const std::expected<void, int>& result) { return result ? 0 : result.error(); }

/// 0, or why the kernel lists no folder there.
int listingError(const std::string& path) {
    auto names = namesInFolder(path);
    return names ? 0 : names.error();
}

// Waits up to 1000 * 20 ms, about 20 seconds. The condition is asked once more at the end, so it
// must bear being called again.
bool eventually(const std::function<bool()>& isTrue) {
    for (int i = 0; i < 1000 && !isTrue(); ++i)
        std::this_thread::sleep_for(std::chrono::milliseconds(20));
    return isTrue();
}

TEST(Sandbox, SeesNothingOfTheUsers) {
    const std::string hidden[] = {
        home,           home + "/Documents", home + "/Library/Preferences", "/Users/Shared", "/Volumes/Backup",
        "/private/tmp", "/private/var/db"};
    for (const auto& folder : hidden)
        EXPECT_EQ(listingError(folder), ErrorCode::accessDenied) << folder;
    // The program's own library and the trash of both disks need no grant, not even for writing.
    const std::string open[] = {libraryFolder(), home + "/.Trash", "/Volumes/Backup/.Trashes/501"};
    for (const auto& folder : open) {
        EXPECT_EQ(listingError(folder), 0) << folder;
        EXPECT_EQ(::access(folder.c_str(), W_OK), 0) << folder;
    }
    EXPECT_EQ(listingError("/Applications"), 0);
    // Applications can be listed but not changed, a third state beside closed and open.
    EXPECT_NE(::access("/Applications", W_OK), 0);
}

// A closed item must give another error than one that doesn't exist, or the program would take
// files it may not see for deleted ones.
TEST(Sandbox, TellsWhatIsRefusedFromWhatIsMissing) {
    auto error = [](const std::string& path) {
        auto status = fileStatus(path);
        return status ? 0 : status.error();
    };
    made(home + "/Documents/letter");
    made(home + "/Later/letter"); // the covers know no folder of this name
    EXPECT_EQ(error(home), ErrorCode::accessDenied);
    EXPECT_EQ(error(home + "/Documents"), ErrorCode::accessDenied);
    EXPECT_EQ(error(home + "/Documents/letter"), ErrorCode::accessDenied);
    EXPECT_EQ(error(home + "/Later/letter"), ErrorCode::accessDenied);
    EXPECT_EQ(error(home + "/Documents/missing"), ErrorCode::noSuchFile);
    EXPECT_EQ(error("/private/tmp/missing/at all"), ErrorCode::noSuchFile);
    EXPECT_EQ(error(home + "/.Trash"), 0);
}

TEST(Sandbox, KnowsTheDisks) {
    auto volumes = mountedVolumes();
    ASSERT_EQ(volumes.size(), 2u);
    EXPECT_EQ(volumes[1].path, "/Volumes/Backup");
    const auto startup = volumeOf("/")->uuid, backup = volumeOf("/Volumes/Backup")->uuid;
    EXPECT_TRUE(startup && backup && startup != backup);
    // The trash folders are open by themselves but are no disks, so they must be assigned to the
    // disk they lie on.
    EXPECT_EQ(volumeOf(home + "/.Trash")->path, "/");
    EXPECT_EQ(volumeOf("/Volumes/Backup/.Trashes/501")->path, "/Volumes/Backup");
    EXPECT_TRUE(isMountPoint("/Volumes/Backup"));
    EXPECT_EQ(volumeCapacity("/Volumes/Backup")->total, 1'000'000'000) << "not the machine's disk";
    // The list of mount points has the system's own entries too, which mountedVolumes() leaves
    // out. What the sandbox itself mounts appears in neither.
    EXPECT_THAT(mountPoints().value(), UnorderedElementsAre("/", "/dev", "/proc", "/Volumes/Backup"));
}

TEST(Sandbox, OpensAChosenFolderAlone) {
    auto party = home + "/Pictures/Party";
    made(party + "/cake.jpg", std::string(5'000'000, 'x'));
    made(home + "/Pictures/Private/letter.jpg");
    // The target is relative to the link, so it means the Private folder next to it. Granting the
    // link would open a folder that nobody chose.
    std::filesystem::create_directory_symlink("Private", uncovered(home + "/Pictures/Link"));
    EXPECT_TRUE(openToProgram(party));
    EXPECT_THAT(*namesInFolder(party), ElementsAre("cake.jpg"));
    EXPECT_EQ(listingError(home + "/Pictures"), ErrorCode::accessDenied);
    EXPECT_EQ(listingError(home + "/Pictures/Private"), ErrorCode::accessDenied);
    EXPECT_FALSE(openToProgram(home + "/Pictures/Link"));

    EXPECT_FALSE(fileStatus(party)->isMountPoint) << "scans would take it for a disk";
    auto before = volumeCapacity("/")->available;
    EXPECT_TRUE(opened(party).removeFile("cake.jpg"));
    // Removing a file in a granted folder must show in the startup disk's free space. It may grow
    // by more than the 5,000,000 bytes, as other things on the disk change too.
    EXPECT_GE(volumeCapacity("/")->available, before + 5'000'000);
}

TEST(Sandbox, RefusesWhatIsNoPathAndGoesOn) {
    const auto next = parent(made(home + "/Pictures/Next/photo"));
    for (const auto* path : {"", "Pictures"})
        EXPECT_FALSE(openToProgram(path)) << path;
    // The refused paths before this must not have stopped the service that grants folders.
    EXPECT_TRUE(openToProgram(next)) << "the service has ended";
}

TEST(Sandbox, MovesBetweenAChosenFolderAndTheTrash) {
    // Each disk has its own trash, because a file can't be renamed from one disk to another.
    const std::pair<std::string, std::string> places[] = {
        {home + "/Movies/Trip", home + "/.Trash"},
        {"/Volumes/Backup/Films/Trip", "/Volumes/Backup/.Trashes/501"},
    };
    for (const auto& [trip, trashFolder] : places) {
        SCOPED_TRACE(trip);
        auto film = made(trip + "/film.mov", "film");
        ASSERT_TRUE(openToProgram(trip));
        auto folder = opened(trip), trash = opened(trashFolder);
        EXPECT_EQ(moveToTrash({folder, "film.mov", film}, home), trashFolder + "/film.mov");
        EXPECT_EQ(contentOf(trashFolder + "/film.mov"), "film");
        EXPECT_FALSE(fileExists(film));

        // A new file now has the old name, so the first move back must fail and leave both files
        // as they are. Under another name the same move works.
        made(film, "newer film");
        EXPECT_EQ(errorOf(moveExclusively(trash, "film.mov", folder, "film.mov")), ErrorCode::fileExists);
        EXPECT_EQ(contentOf(film), "newer film");
        EXPECT_EQ(contentOf(trashFolder + "/film.mov"), "film");
        EXPECT_EQ(errorOf(moveExclusively(trash, "film.mov", folder, "old film.mov")), 0);
        EXPECT_EQ(contentOf(trip + "/old film.mov"), "film");
    }
}

TEST(Sandbox, MovesNothingWhereTheProgramMayNot) {
    auto work = home + "/Work/Open";
    made(work + "/file", "mine");
    made(home + "/Work/Closed/other");
    made("/Applications/Notes.app/program", "app");
    ASSERT_TRUE(openToProgram(work));
    // The two folders that weren't chosen can be opened below as well. The refusal thus has to
    // come from the move itself.
    auto folder = opened(work), trash = opened(home + "/.Trash"), apps = opened("/Applications");
    EXPECT_EQ(errorOf(moveExclusively(folder, "file", opened(home + "/Work/Closed"), "file")), ErrorCode::accessDenied);
    EXPECT_EQ(errorOf(moveExclusively(opened(home + "/Work"), "Closed", trash, "Closed")), ErrorCode::accessDenied);
    // A place that is visible but can't be changed gives "not permitted", while one that is closed
    // gives "access denied".
    EXPECT_EQ(errorOf(moveExclusively(folder, "file", apps, "file")), ErrorCode::notPermitted);
    EXPECT_EQ(errorOf(moveExclusively(apps, "Notes.app", trash, "Notes.app")), ErrorCode::notPermitted);
    // Both folders are open to the program here, so the different disks are the one obstacle left.
    EXPECT_EQ(errorOf(moveExclusively(folder, "file", opened("/Volumes/Backup/.Trashes/501"), "file")),
              ErrorCode::crossDevice);

    // Another folder has taken the place of the open one.
    std::filesystem::rename(uncovered(work), uncovered(home + "/Work/Moved"));
    made(work + "/file", "another");
    // The open folder was renamed away and a new one has its path. Going by the path would move
    // the wrong file, so the move is refused and both files stay.
    EXPECT_EQ(errorOf(moveExclusively(folder, "file", trash, "file")), ErrorCode::accessDenied);
    EXPECT_EQ(contentOf(work + "/file"), "another");
    EXPECT_EQ(contentOf(home + "/Work/Moved/file"), "mine");
}

TEST(Sandbox, RemembersAChosenFolder) {
    auto folder = parent(made(home + "/Projects/Old name/plan"));
    ASSERT_TRUE(openToProgram(folder));
    auto bookmark = makeBookmark(folder);
    std::filesystem::rename(uncovered(folder), uncovered(home + "/Projects/New name"));
    auto resolved = resolveBookmark(*bookmark);
    ASSERT_TRUE(resolved);
    EXPECT_EQ(resolved->path, home + "/Projects/New name");
    // The bookmark finds the folder under its new name but opens nothing yet. That takes the
    // FolderAccess below.
    EXPECT_NE(listingError(resolved->path), 0);
    // This object is gone at the end of the line, and the listing after it still works because the
    // grant remains.
    EXPECT_TRUE(FolderAccess(resolved->path));
    EXPECT_THAT(*namesInFolder(resolved->path), ElementsAre("plan"));
}

TEST(Sandbox, SavesOnlyWhatTheUserChose) {
    auto table = home + "/Documents/Tables/table.csv";
    made(home + "/Documents/Tables/other.csv", "other");
    EXPECT_EQ(errorOf(replaceFile(table, "1,2")), ErrorCode::accessDenied);
    // Stands for the choice in a save panel. It opens this one file and not its folder, as the
    // refused neighbour below shows.
    noteChosenFile(table);
    EXPECT_EQ(errorOf(replaceFile(table, "1,2")), 0);
    EXPECT_EQ(contentOf(table), "1,2");
    EXPECT_EQ(errorOf(replaceFile(home + "/Documents/Tables/other.csv", "1,2")), ErrorCode::accessDenied);
    // The two tables and nothing else: replacing the file has left no temporary file behind.
    EXPECT_EQ(namesInFolder(uncovered(parent(table)))->size(), 2u);
}

TEST(Sandbox, QuitsNoOtherApp) {
    TempFolder folder;
    TestApp mail(folder, "Mail.app", {});
    auto running = runningApplication(mail.pid);
    ASSERT_TRUE(running);
    EXPECT_FALSE(requestQuit(*running));
    EXPECT_TRUE(isRunning(*running));
}

TEST(Sandbox, KnowsAndOpensAppsThatAreNotInIt) {
    auto app = home + "/Applications/Notes.app", result = home + "/Documents/Notes.txt";
    made(app + "/Contents/Info.plist", "<plist><dict><key>CFBundleIdentifier</key><string>com.example.notes</string>"
                                       "<key>CFBundleExecutable</key><string>Notes</string></dict></plist>");
    // The script writes its sandbox identifier and its home folder to the result file. An app
    // started outside the sandbox has no identifier, so just the home folder is expected. The path
    // stands in the script without quotes and must contain no spaces.
    auto program =
        uncovered(made(app + "/Contents/MacOS/Notes", "#!/bin/sh\necho \"$APP_SANDBOX_CONTAINER_ID$HOME\" >" + result));
    // Without the right to execute it, the script couldn't be started.
    std::filesystem::permissions(program, std::filesystem::perms::owner_all);
    EXPECT_THAT(KnownApplications::find().paths("com.example.notes"), ElementsAre(app));
    EXPECT_TRUE(Workspace::shared().openApplication(app));
    // Opening returns before the script has written its line, so the result is waited for. The
    // line break comes from echo.
    EXPECT_TRUE(eventually([&] { return contentOf(result) == home + "\n"; }));
    EXPECT_FALSE(Workspace::shared().openApplication(home + "/Applications/Missing.app"));
}

TEST(Sandbox, AnswersWhatNeedsNoGrant) {
    auto letter = made(home + "/Documents/recent letter");
    auto recent = SharedFileList::create(SharedFileList::Kind::recentDocuments);
    ASSERT_TRUE(recent && recent->append(letter));
    EXPECT_EQ(recent->snapshot()->back().path, letter);
    // 2 << 30 bytes are 2 GiB, the size the sandbox gives.
    EXPECT_EQ(memoryFigures()->total, std::int64_t(2) << 30) << "not the machine's memory";
}

/// The real folder, not a mount: the system renames nothing from one mount to another.
TEST(Sandbox, TakesTheCoverOffAGrantedFolder) {
    made("/Users/Shared/song");
    EXPECT_TRUE(openToProgram("/Users/Shared"));
    EXPECT_EQ(std::rename("/Users/Shared/song", "/private/var/tmp/song"), 0);
    // Granting one folder next to the home folder leaves the home folder closed.
    EXPECT_EQ(listingError(home), ErrorCode::accessDenied);
}

// Has to be the last test: once the startup disk is open, no test could find its folders closed.
TEST(Sandbox, OpensTheStartupDiskWithoutTheOthers) {
    made("/Volumes/Backup/old");
    EXPECT_TRUE(openToProgram("/"));
    const std::string open[] = {home, home + "/Documents", "/private/tmp", "/private/var/db"};
    for (const auto& folder : open)
        EXPECT_EQ(listingError(folder), 0) << folder;
    // This app comes from the test that moves nothing, where it had to stay in place, so this test
    // can't run alone. What was not permitted there works after the grant.
    EXPECT_EQ(std::rename("/Applications/Notes.app", (home + "/.Trash/Notes.app").c_str()), 0);
    // The backup disk lies below "/" by its path but needs a grant of its own.
    EXPECT_EQ(listingError("/Volumes/Backup"), ErrorCode::accessDenied);
    EXPECT_TRUE(openToProgram("/Volumes/Backup"));
    // Earlier tests have left other items on this disk, so the list is not compared as a whole.
    EXPECT_THAT(*namesInFolder("/Volumes/Backup"), Contains("old"));
}

} // namespace
} // namespace mac
