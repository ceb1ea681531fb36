/*
 * Tests the way into the Trash and back, above all while someone exchanges files or folders in
 * between. What the helper takes it notes in taken-items.json, and these notes decide later
 * whether an item may return to its place. Some tests go through the app and the running helper;
 * others call GuardedPutBack, TakenItems or TrashOperations in this process, which lets them act
 * at an exact moment. Most undo their changes, because the Trash and the notes are shared.
 */
#include "HelperFixture.h"

#include <CoreKit/RecordFile.h>
#include <Files/AtomicWrite.h>
#include <Files/ErrorCodes.h>
#include <Files/Path.h>
#include <HelperDaemon/GuardedPutBack.h>
#include <HelperDaemon/HelperPaths.h>
#include <HelperDaemon/Quarantine.h>
#include <HelperDaemon/TakenItems.h>
#include <HelperDaemon/TrashOperations.h>

#include <csignal>
#include <cstdio>
#include <fcntl.h>
#include <thread>
#include <unistd.h>

namespace norvale {
namespace {

/// Whoever may write into the folder of apps can exchange a folder there for another one, whenever he likes.
TEST(GuardedPutBack, JudgesTheFolderThatItOpened) {
    const fs::path mine = "/Applications/Mine", away = "/Applications/Away", other = "/Applications/Other";
    // The name is that of a real folder in /Library. Once Mine is exchanged for the link, the same
    // path leads to the folder of the system's own tools.
    const std::string name = "PrivilegedHelperTools", item = trashFolder + "/evil";
    fs::create_directories(HelperPaths::logDirectory());
    struct Case {
        const char* what;
        std::function<void()> make;
    };
    const Case cases[] = {
        {"a link to the system's folder", [&] { fs::create_directory_symlink("/Library", other); }},
        {"a folder of root's", [&] { fs::create_directories(other / name); }},
    };
    for (const Case& exchanged : cases) {
        bool wasExchanged = true;
        // Each round exchanges the folders at a later question. If restore asks three, rounds 1 to
        // 3 exchange them and round 4 gets through undisturbed, which ends the loop. So every
        // moment between two steps is tried, however many there are.
        for (int moment = 1; wasExchanged; ++moment) {
            write(mine / name / "own", "", person);
            ASSERT_EQ(chown((mine / name).c_str(), person, 20), 0);
            write(item, "root would start this", person);
            exchanged.make();
            wasExchanged = false;
            // The answer is yes to every question, so nothing but the helper's own hold on the
            // opened folder can keep the item out of the wrong place. The count starts anew in
            // each round.
            auto isAllowed = [&, questions = 0](const std::string&) mutable {
                if (++questions != moment) return true;
                fs::rename(mine, away);
                fs::rename(other, mine);
                return wasExchanged = true;
            };
            GuardedPutBack::restore({mine / name / "evil", item}, *UserTrash::of(person), person, isAllowed);
            // After an exchange the item may still be in the Trash or have gone into the folder
            // that was opened, which is now called Away. It may not be anywhere else.
            if (wasExchanged)
                EXPECT_TRUE(fs::exists(item) || fs::exists(away / name / "evil")) << exchanged.what << " " << moment;
            else
                EXPECT_TRUE(fs::exists(mine / name / "evil")) << "into a folder of his own it may go";
            // One of these may be the link to /Library. remove_all then removes the link and
            // doesn't follow it.
            for (const fs::path& path : {mine, away, other, fs::path(item)})
                fs::remove_all(path);
        }
    }
}

/// What earlier versions noted was the disk's number, which may change with a restart of the Mac, and not the folder.
TEST_F(Helper, KnowsWhatAnEarlierVersionTook) {
    const std::string tool = "/Library/Application Support/Example", list = "/Library/Logs/Norvale/taken-items.json";
    write(tool + "/tool");
    ask<DeletionReport>("trash",
                        HelperTrashRequest{.requests = {{.url = tool, .root = "/Library/Application Support"}}});
    auto items = mac::decode(mac::readFile(list).value()).value();
    const std::string id = items.at(0)["id"];
    // The note is turned into one of the older form: an id of 88 becomes 4711:88, and the entry
    // for the folder is dropped.
    items.at(0)["id"] = "4711:" + id;
    items.at(0).erase("folder");
    write(list, mac::encodePretty(items));
    HelperPutBackRequest request{{{tool, trashFolder + "/Example"}}};
    // One empty optional means that the single item went back without an error.
    EXPECT_EQ(ask<HelperPutBackReply>("put-back", request).errors, std::vector<std::optional<std::string>>(1));
    EXPECT_TRUE(fs::exists(tool + "/tool"));
    fs::remove_all(tool);
}

/// Administrators may exchange root's folders among apps. At the place of one, another may have other rights.
TEST_F(Helper, PutsBackIntoTheSameFolderAndNoneAtItsPath) {
    const fs::path suite = "/Applications/Suite", other = "/Applications/Other", app = suite / "Example.app";
    write(app / "file");
    write(other / "file");
    ask<DeletionReport>("trash", HelperTrashRequest{.requests = {{.url = app, .root = "/Applications"}}});
    // The path of the app stays the same, but another folder now lies there. The request is sent
    // twice unchanged, so only the folder can make the difference.
    fs::rename(suite, "/Applications/Away");
    fs::rename(other, suite);
    const HelperPutBackRequest request{{{app, trashFolder + "/Example.app"}}};
    EXPECT_EQ(ask<HelperPutBackReply>("put-back", request).errors[0], "notAllowed");
    // The refusal must have left the item in the Trash, otherwise it couldn't go back now.
    fs::rename(suite, other);
    fs::rename("/Applications/Away", suite);
    EXPECT_EQ(ask<HelperPutBackReply>("put-back", request).errors[0], std::nullopt);
    EXPECT_TRUE(fs::exists(app / "file"));
    fs::remove_all(suite);
    fs::remove_all(other);
}

/// Elsewhere only root can exchange one.
TEST_F(Helper, PutsBackIntoASystemFolderThatWasMadeAnew) {
    const fs::path folder = "/Library/Screen Savers", saver = folder / "Example.saver", old = "/Library/Old";
    write(saver);
    ask<DeletionReport>("trash", HelperTrashRequest{.requests = {{.url = saver, .root = folder}}});
    // The folder at the path is a new one here too, yet outside the folder of apps this is no
    // reason to refuse.
    fs::rename(folder, old);
    fs::create_directory(folder);
    const HelperPutBackRequest request{{{saver, trashFolder + "/Example.saver"}}};
    EXPECT_EQ(ask<HelperPutBackReply>("put-back", request).errors[0], std::nullopt);
    fs::remove_all(old);
    fs::remove(saver);
}

/// An installer makes a folder root's that the person had made before.
TEST_F(Helper, PutsBackWhatThePersonMayHaveMadeOnlyWhereHeMayWrite) {
    const fs::path suite = "/Applications/Suite", app = suite / "Example.app";
    const HelperPutBackRequest request{{{app, trashFolder + "/Example.app"}}};
    // The second round takes the right to write from the owner as well. He still owns the folder
    // and could give it back to himself, so the result must be the same.
    for (const auto permissions : {fs::perms(0755), fs::perms(0555)}) {
        write(app / "file", "root would start this", person);
        ASSERT_EQ(chown(suite.c_str(), person, 20), 0);
        fs::permissions(suite, permissions);
        ask<DeletionReport>("trash", HelperTrashRequest{.requests = {{.url = app, .root = "/Applications"}}});
        // Between taking and putting back, the folder passes to root. The person couldn't have put
        // the app there himself any more, so the helper may not do it for him.
        ASSERT_EQ(chown(suite.c_str(), 0, 0), 0);
        EXPECT_EQ(ask<HelperPutBackReply>("put-back", request).errors[0], "notAllowed");
        // With the former owner the same request succeeds, which also shows that the refusal lost
        // nothing.
        ASSERT_EQ(chown(suite.c_str(), person, 20), 0);
        EXPECT_EQ(ask<HelperPutBackReply>("put-back", request).errors[0], std::nullopt);
        fs::remove_all(suite);
    }
}

/// Root finds its way through every link and into every folder.
TEST_F(Helper, TakesNoAppThatThePersonCannotReachOrThatCouldNotGoBack) {
    const std::string app = "/Applications/Example.app", part = app + "/Contents/Part.app", link = "/Applications/Link",
                      closed = "/Applications/Private", secret = closed + "/Secret.app";
    write(part + "/file");
    write(secret + "/file");
    // The link leads into the Contents of an app. By its path, Part.app seems to lie in a folder
    // of /Applications, while in truth it is a part of Example.app.
    fs::create_directory_symlink(mac::parent(part), link);
    // Only root may enter this folder, so the person couldn't reach the app inside it.
    fs::permissions(closed, fs::perms::owner_all);
    const HelperTrashRequest request{
        .requests = {{.url = link + "/Part.app", .root = "/Applications"}, {.url = secret, .root = "/Applications"}}};
    for (const auto& outcome : ask<DeletionReport>("trash", request).outcomes)
        EXPECT_EQ(outcome.result, DeletionResult::failure(mac::ErrorCode::notPermitted)) << outcome.request.url;
    EXPECT_TRUE(fs::exists(part + "/file") && fs::exists(secret + "/file"));
    for (const std::string& path : {app, link, closed})
        fs::remove_all(path);
}

/// On such disks, a new file may have the number of one that is gone, or any number and date that its maker likes.
TEST(TakenItems, NotesOnlyWhatCanBeToldFromOtherFiles) {
    const auto undated = mac::OpenedFolder::open("/proc").value(), otherDisk = mac::OpenedFolder::open("/dev").value();
    // The two errors tell the reasons apart: files in /proc offer nothing lasting to know them by,
    // and /dev is another disk.
    EXPECT_EQ(TakenItems::add({undated, "version", "/proc/version"}), std::unexpected(mac::ErrorCode::notSupported));
    EXPECT_EQ(TakenItems::add({otherDisk, "shm", "/dev/shm"}), std::unexpected(mac::ErrorCode::crossDevice));
}

/// What comes in its place has no note, and couldn't go back.
TEST(TrashOperations, LeavesAFileThatIsSavedAnewWhileItIsNoted) {
    const std::string folder = "/Library/Preferences", file = folder + "/org.example.plist";
    write(file, "old");
    // The helper's code runs in this very process, so its open files show up in /proc/self/fd. A
    // file may be closed while the list is read; the error code keeps that from throwing.
    auto isHeldOpen = [&] {
        std::error_code closed;
        return std::ranges::any_of(fs::directory_iterator("/proc/self/fd"),
                                   [&](const auto& opened) { return fs::read_symlink(opened, closed) == file; });
    };
    DeletionReport report;
    {
        // The lock on the notes is taken before the thread starts. So moveIn opens the file and
        // then has to wait, which holds open the short moment that the test needs.
        auto list = RecordFile::lock();
        std::jthread helper(
            [&] { report = TrashOperations::moveIn({.requests = {{.url = file, .root = folder}}}, person); });
        EXPECT_TRUE(isSoon(isHeldOpen));
        write(file + ".new", "new");
        // The rename puts a new file at the path, while moveIn still holds the old one open.
        fs::rename(file + ".new", file);
        // The thread is declared after the lock and so is joined first at the end of the block.
        // Without this line it would wait for a lock that is still held, and the test would never
        // end.
        list.unlock();
    }
    EXPECT_EQ(report.outcomes.at(0).result, SkipReason::changedSinceScan);
    EXPECT_EQ(mac::readFile(file), "new");
    fs::remove(file);
}

/// Once an item is in the Trash, the person's programs may exchange it, and are as quick as the helper.
TEST(TrashOperations, TakesNothingBackFromTheTrash) {
    const std::string folder = "/Library/Screen Savers", item = folder + "/item", inTrash = trashFolder + "/item";
    std::vector<std::jthread> programs;
    // Each thread makes its own path as it is created, since the loop's string is gone in the next
    // round.
    for (const std::string program : {"/one", "/two", "/three"})
        programs.emplace_back([&, mine = trashFolder + program](const std::stop_token& end) {
            write(mine, "root would start this", person);
            // The exchange fails as long as nothing lies at the item's place in the Trash. So the
            // threads keep trying and strike as soon as the helper has moved it there.
            while (!end.stop_requested())
                renameat2(AT_FDCWD, mine.c_str(), AT_FDCWD, inTrash.c_str(), RENAME_EXCHANGE);
        });
    int left = 0;
    // The race isn't won in every round, so it is run up to 300 times and ends at the first item
    // found back in its folder.
    for (int i = 0; i < 300 && left == 0; ++i) {
        write(item);
        TrashOperations::moveIn({.requests = {{.url = item, .root = folder}}}, person);
        left += fs::exists(item);
        fs::remove(inTrash);
    }
    EXPECT_EQ(left, 0);
    fs::remove(item);
    // Clearing the list stops the threads and waits for them. Only then can the Trash be emptied
    // without files moving about in it.
    programs.clear();
    for (const auto& file : fs::directory_iterator(trashFolder))
        fs::remove_all(file);
}

/// An app could still return without the helper's note: the person may write into its folder.
TEST_F(Helper, LeavesWhatItCannotNoteAndCouldNotPutBack) {
    const std::string list = "/Library/Logs/Norvale/taken-items.json", app = "/Applications/Example.app",
                      tool = "/Library/Application Support/Example", agent = "/Library/LaunchAgents/example.plist";
    for (const std::string& file : {app + "/file", tool + "/tool", agent})
        write(file);
    fs::remove(list);
    // A folder at the path of the list keeps the notes from being written.
    write(list + "/a folder in its place"); // for want of a full disk
    const HelperTrashRequest request{.requests = {{.url = app, .root = "/Applications"},
                                                  {.url = tool, .root = "/Library/Application Support"},
                                                  {.url = agent, .root = "/Library/LaunchAgents"}}};
    const auto refused = DeletionResult::failure(mac::ErrorCode::notPermitted);
    std::vector<DeletionResult> results;
    for (const auto& outcome : ask<DeletionReport>("trash", request).outcomes)
        results.push_back(outcome.result);
    // The app may go without a note, but the tool and the agent must stay, as they couldn't come
    // back.
    EXPECT_EQ(results, (std::vector<DeletionResult>{DeletionResult::trashed, refused, refused}));
    EXPECT_TRUE(fs::exists(tool + "/tool") && fs::exists(agent));

    HelperPutBackRequest back{{{app, trashFolder + "/Example.app"}}};
    EXPECT_EQ(ask<HelperPutBackReply>("put-back", back).errors, std::vector<std::optional<std::string>>(1));
    // The folder in place of the list goes too, so that later tests can have notes again.
    for (const std::string& path : {list, app, tool, agent})
        fs::remove_all(path);
}

/// A helper that dies between the Trash and an item's place has it in its hands.
TEST_F(Helper, GivesBackWhatAnotherHeldWhenItDied) {
    const std::string item = trashFolder + "/Example.app";
    write(item + "/file");
    fs::create_directories(HelperPaths::logDirectory());
    {
        // The item is moved into the quarantine and left there when the block ends, as it would be
        // if the helper had died at this point.
        auto quarantine = Quarantine::make(person).value();
        auto trash = mac::OpenedFolder::open(trashFolder).value();
        ASSERT_TRUE(mac::moveExclusively(trash, "Example.app", quarantine.folder(), "Example.app"));
    }
    // This program's own folder of logs isn't the helper's.
    for (const auto& left : fs::directory_iterator(HelperPaths::logDirectory()))
        if (left.is_directory()) fs::rename(left, "/Library/Logs/Norvale" / left.path().filename());
    ASSERT_FALSE(fs::exists(item));

    // What was left behind is given back by a helper that starts. So the running one must be gone
    // before the ping calls for a new one.
    signalHelper(SIGTERM);
    ASSERT_TRUE(isSoon([] { return helperProcess() == 0; }));
    ask({"ping"});
    EXPECT_TRUE(fs::exists(item + "/file"));
    for (const auto& left : fs::directory_iterator("/Library/Logs/Norvale"))
        EXPECT_FALSE(left.is_directory()) << left.path();
    fs::remove_all(item);
}

} // namespace
} // namespace norvale
