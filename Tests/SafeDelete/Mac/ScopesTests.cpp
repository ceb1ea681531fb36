/*
 * Removes real items from the places the scopes stand for, so it needs a machine where /Users/demo
 * and /Volumes/Backup can be written to. One test is for an ordinary user and another for root,
 * and each skips itself for the other. Both send their cases through one helper, which makes the
 * item, tries a dry run and then removes it. The tests for another volume follow a file further:
 * into that volume's Trash, back out, and out of the record of what was trashed.
 */
#include <SafeDelete/LeavingItem.h>
#include <SafeDelete/Log.h>
#include <SafeDelete/SafeDeleter.h>
#include <SafeDelete/SystemItemRoots.h>
#include <SafeDelete/TrashRestorer.h>
#include <SafeDelete/UserFileRules.h>
#include <SafeDelete/UserTempRoots.h>
#include <SafeDelete/UserTrash.h>

#include <Files/Path.h>

#include "SafeDelete/Print.h"
#include "Support/OwnMounts.h"

#include <filesystem>
#include <fstream>
#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <unistd.h>

using namespace norvale;

namespace fs = std::filesystem;

namespace {

const std::string home = "/Users/demo";

// The link itself is asked about and not its target, so a link that leads nowhere still exists.
bool exists(const std::string& path) { return fs::exists(fs::symlink_status(path)); }

struct Case {
    std::string name;
    DeletionScope scope;
    std::string root;
    std::string item;
    DeletionMode mode;
};

/// First a dry run, then the real one, both with all that the deleter brings along.
void expectRemoved(const Case& one, const SafeDeleter& deleter) {
    // The item is made as a folder with a file in it, so that a dry run which removed only the
    // contents would show too.
    auto file = one.item + "/file";
    fs::create_directories(one.item);
    std::ofstream(file) << "x";
    DeletionRequest request{.url = one.item, .root = one.root, .mode = one.mode};

    EXPECT_EQ(deleter.deleteItems({request}, {.dryRun = true}).outcomes[0].result, DeletionResult::wouldDelete);
    EXPECT_TRUE(exists(file));

    auto outcome = deleter.deleteItems({request}).outcomes[0];
    bool isTrash = one.mode == DeletionMode::trash;
    EXPECT_EQ(outcome.result, isTrash ? DeletionResult::trashed : DeletionResult::deleted);
    EXPECT_FALSE(exists(file));
    // A deleter may be set to keep folders: then the emptied folder remains, but the file is gone
    // in either case.
    EXPECT_EQ(exists(one.item), deleter.keepsFolders);
    EXPECT_EQ(outcome.trashedTo.has_value(), isTrash);
    if (outcome.trashedTo) {
        // Also holds when root does the removal, since the items then go to the Trash of the demo
        // user.
        EXPECT_EQ(mac::parent(*outcome.trashedTo), home + "/.Trash");
        EXPECT_TRUE(exists(*outcome.trashedTo + "/file"));
    }
}

} // namespace

TEST(Scopes, ofThePersonAtTheMac) {
    if (::getuid() == 0) GTEST_SKIP();
    auto tmp = UserTempRoots::roots(::getuid()).front();
    const Case cases[] = {
        {"home", DeletionScope::Home{home}, home + "/Library/Caches", home + "/Library/Caches/com.example.test",
         DeletionMode::remove},
        {"home", DeletionScope::Home{home}, home + "/Library/Caches", home + "/Library/Caches/com.example.test",
         DeletionMode::trash},
        {"applications", DeletionScope::Applications{ApplicationRoots::standard(home)}, home + "/Applications",
         home + "/Applications/Test.app", DeletionMode::trash},
        {"spaceLensItems", DeletionScope::SpaceLensItems{home}, home, home + "/Documents/Test", DeletionMode::trash},
        {"userTemp", DeletionScope::UserTemp{{tmp}}, tmp, tmp + "/test", DeletionMode::remove},
    };
    for (const auto& one : cases) {
        SCOPED_TRACE(one.name);
        expectRemoved(one, SafeDeleter(one.scope, {}, std::nullopt));
    }

    auto film = home + "/Movies/test.mov";
    // A single file, while the helper makes folders, so this scope is tried by hand.
    std::ofstream(film) << "x";
    SafeDeleter deleter(DeletionScope::UserFiles{{home}, home}, {}, std::nullopt);
    auto report = deleter.deleteItems({{.url = film, .root = home, .mode = DeletionMode::trash}});
    EXPECT_EQ(report.outcomes[0].result, DeletionResult::trashed);
    EXPECT_FALSE(exists(film));
}

TEST(Scopes, ofTheSystem) {
    if (::getuid() != 0) GTEST_SKIP();
    constexpr uid_t demo = 501;
    fs::create_directories(home + "/.Trash");
    // The folder was just made by root or may have been; it has to belong to the user whose Trash
    // is looked up next.
    ASSERT_EQ(::chown((home + "/.Trash").c_str(), demo, 20), 0);
    auto trash = UserTrash::of(demo);
    ASSERT_TRUE(trash);
    // Root's deleter gets this function to put items into the user's Trash. It refers to the local
    // trash, which outlives the deleters made below.
    auto moveIn = [&](const mac::OpenedItem& item) { return trash->moveIn(item); };

    const Case cases[] = {
        {"system", DeletionScope::System{}, "/Library/Caches", "/Library/Caches/com.example.test",
         DeletionMode::remove},
        {"systemItems", DeletionScope::SystemItems{SystemItemRoots::roots()}, "/Library/Preferences",
         "/Library/Preferences/com.example.test", DeletionMode::trash},
        {"receipts", DeletionScope::SystemItems{SystemItemRoots::roots()}, SystemItemRoots::receiptsPath,
         SystemItemRoots::receiptsPath + "/com.example.test.bom", DeletionMode::trash},
        {"applications", DeletionScope::Applications{{{"/Applications", 2}}}, "/Applications", "/Applications/Test.app",
         DeletionMode::trash},
        {"userTrash", DeletionScope::UserTrash{trash->directory, demo}, trash->directory, trash->directory + "/test",
         DeletionMode::remove},
    };
    for (const auto& one : cases) {
        SCOPED_TRACE(one.name);
        expectRemoved(one, SafeDeleter(one.scope, {}, std::nullopt, moveIn));
    }
}

/// Each volume has Trash folders of its own, made when they are missing, and what lies there can come back.
TEST(Scopes, anotherVolume) {
    // The Trash of a volume has a folder for each user number: for 501 the film ends up at
    // /Volumes/Backup/.Trashes/501/test.mov.
    std::string film = "/Volumes/Backup/test.mov",
                trashed = "/Volumes/Backup/.Trashes/" + std::to_string(::getuid()) + "/test.mov";
    std::ofstream(film) << "x";
    // Taken while the film is still in its place, as later it could not be described there. The
    // way through JSON makes sure that a saved description still finds the file.
    const auto leaving = LeavingItem::fromJson(LeavingItem::at(film).value().toJson()).value();
    SafeDeleter deleter(DeletionScope::UserFiles{{"/Volumes/Backup"}, home}, {}, std::nullopt);
    // No mode is given, and the film goes to the Trash and is not deleted for good.
    auto outcome = deleter.deleteItems({{.url = film, .root = "/Volumes/Backup"}}).outcomes[0];
    EXPECT_EQ(outcome.result, DeletionResult::trashed);
    EXPECT_EQ(outcome.trashedTo, trashed);
    EXPECT_TRUE(exists(trashed));
    EXPECT_TRUE(UserTrash::holding(trashed, home, ::getuid()));

    auto later = leaving; // a file that got the number of one that is gone
    // Everything but the birth date matches, and that is enough for the file not to be found.
    ++later.birth;
    EXPECT_TRUE(LeavingItem::findInTrash({later}).empty());

    TrashRestorer restorer{home, UserFileRules::canRemove, Log::deletion, [](std::string_view) {}};
    TrashRecord record{.files = LeavingItem::findInTrash({leaving})};
    EXPECT_EQ(restorer.putBack(record.files).restored.size(), 1u);
    EXPECT_TRUE(exists(film));
    // The only file is back in its place, so no record is left.
    EXPECT_EQ(record.removingReturned(), std::nullopt);

    // The file at the old place now differs from the recorded one by its birth, so it doesn't
    // count as returned and the record stays whole.
    --record.files[0].birth.value(); // as if another disk of the same name had another file there
    EXPECT_EQ(record.removingReturned(), record);
}

/// Where a disk keeps no birth dates, what came back by itself is known by its size.
TEST(Scopes, aVolumeWithoutDates) {
    if (::getuid() == 0) GTEST_SKIP(); // it couldn't give files to others any more, as later tests do
    if (!enterOwnMounts()) GTEST_SKIP() << "this system allows no mounts of one's own";
    const std::string disk = "/Volumes/Backup";
    ASSERT_EQ(::mount("none", disk.c_str(), "ramfs", 0, nullptr), 0);
    // Sizes in whole pages stay the same when rounded up to pages, so the recorded sizes can be
    // compared exactly.
    constexpr std::size_t page = 65'536; // files take whole ones there, which some processors have as large as this
    const auto write = [&](const std::string& name, std::size_t size) {
        fs::create_directories(disk + "/" + mac::parent(name));
        std::ofstream(disk + "/" + name) << std::string(size, 'x');
    };
    const auto file = [&](const std::string& name, std::int64_t bytes) {
        return TrashedItem{disk + "/" + name, disk + "/Trash/" + name, bytes};
    };
    write("film", 2 * page);
    write("folder/inside/a", page);
    write("folder/b", page);
    write("other", 2 * page);
    write("Trash/rest", page);
    // The film takes two pages as recorded, and the folder's two files of one page add up to its
    // two, so both count as returned. The other file has two pages where one was recorded, and the
    // rest is still in the Trash, so these two stay.
    TrashRecord record{
        .files = {file("film", 2 * page), file("folder", 2 * page), file("other", page), file("rest", page)}};
    // The test means something only if this file system gives no birth date, so that is made sure
    // of first.
    ASSERT_EQ(LeavingItem::at(disk + "/film"), std::nullopt) << "it has a date";
    EXPECT_THAT(record.removingReturned()->files, testing::ElementsAre(record.files[2], record.files[3]));

    fs::remove(disk + "/Trash/rest"); // as if this were another disk of the same name, with copies of the same files
    // The rest is now neither in its old place nor in the Trash. With that file missing, matching
    // sizes no longer prove a return, and the film and the folder stay in the record as well.
    EXPECT_EQ(record.removingReturned(), record);
}
