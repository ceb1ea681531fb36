/*
 * Checks on real folders that a removal touches just the item that was approved, whatever links or
 * other programs do to the path. An item is first checked by its path and later opened; the swap
 * tests act between these two steps, and the link tests ask for the verdict on a path alone. The
 * tree tests go on to the removal itself and use its question whether it was cancelled as a hook
 * to change folders while it is under way. Files called precious mark what must survive.
 */
#include <SafeDelete/CheckedItem.h>
#include <SafeDelete/FolderStack.h>
#include <SafeDelete/TreeRemoval.h>

#include <Files/Path.h>

#include "Print.h"
#include "Support/TempFolder.h"

#include <gtest/gtest.h>

using namespace norvale;

namespace fs = std::filesystem;

namespace {

// Expected where a folder or item of the right name turns up that is not the one seen before.
const DeletionResult changed = DeletionResult::failure(16, "folder changed while it was being removed");

} // namespace

/// What someone can do between the check and the removal.
TEST(CheckedItem, isOnlyOpenedWhenNothingWasSwapped) {
    TempFolder home, outside;
    // The same names exist outside, so a link that was followed would find an item there instead
    // of failing for want of one.
    outside.write("folder/item", "precious");
    SafeDeleter deleter(DeletionScope::Home{home.path()}, {}, std::nullopt);

    struct {
        const char* what;
        std::function<void()> swap;
        DeletionResult result;
    } const cases[] = {
        {"nothing", [] {}, DeletionResult::deleted},
        {"a link for the folder",
         [&] {
             // The old folder is moved and not removed: it still exists, so the new one can't be
             // given its file number and pass for it.
             fs::rename(home / "caches/folder", home / "moved");
             fs::create_directory_symlink(outside / "folder", home / "caches/folder");
         },
         SkipReason::symlinkedPath},
        {"a link for a folder above",
         [&] {
             // The link stands one level higher, and the rest of the path, folder/item, still
             // leads to a file outside.
             fs::rename(home / "caches", home / "moved");
             fs::create_directory_symlink(outside.path(), home / "caches");
         },
         SkipReason::symlinkedPath},
        {"another folder",
         [&] {
             // Name and contents are the same as before; only the identity of the folder differs.
             fs::rename(home / "caches/folder", home / "moved");
             home.write("caches/folder/item", "x");
         },
         changed},
        {"another item",
         [&] {
             // Here the folder stays the same and the item in it changes from a file to a folder.
             fs::rename(home / "caches/folder/item", home / "moved");
             home.write("caches/folder/item/x", "x");
         },
         changed},
        {"a link for the item",
         [&] {
             // The last part of the path is the link this time.
             fs::rename(home / "caches/folder/item", home / "moved");
             fs::create_symlink(outside / "folder/item", home / "caches/folder/item");
         },
         SkipReason::symlinkedPath},
    };
    for (const auto& [what, swap, result] : cases) {
        // After a swap this may be a link to the outside folder. remove_all removes the link
        // itself and does not follow it.
        fs::remove_all(home / "caches");
        fs::remove_all(home / "moved");
        home.write("caches/folder/item", "x");
        auto item = CheckedItem::check(deleter, {.url = home / "caches/folder/item", .root = home / "caches"},
                                       std::vector<std::string>{"/"});
        ASSERT_TRUE(item) << item.error().journalText();
        swap();
        auto opened = item->open();
        // An opened item is counted as deleted, so that success and refusal compare as one type.
        EXPECT_EQ(opened ? DeletionResult::deleted : opened.error(), result) << what;
    }
    EXPECT_TRUE(outside.has("folder/item"));
}

TEST(CheckedItem, isNotReachedThroughALinkIntoWhatIsNeverTouched) {
    TempFolder home;
    home.write("items/log/file", "x");
    fs::create_directory_symlink(home / "items/log", home / "items/link");
    // The path items/link/file does not lie below the protected items/log by name; it does so only
    // once the link is followed.
    SafeDeleter deleter(DeletionScope::Home{home.path()}, {home / "items/log"}, std::nullopt);
    auto item = CheckedItem::check(deleter, {.url = home / "items/link/file", .root = home / "items"},
                                   std::vector<std::string>{"/"});
    EXPECT_EQ(item.error(), SkipReason::symlinkedPath);
}

TEST(CheckedItem, isNotReachedThroughALinkIntoTheUsersOwnFolders) {
    TempFolder home;
    home.write("Documents/Claude/Cache/notes", "precious");
    home.write("Work/Cache/notes", "precious");
    home.write("Caches/Fast/cache", "x");
    home.makeFolder("Library/Application Support");
    fs::create_directory_symlink(home / "Documents/Claude", home / "Library/Application Support/Claude");
    fs::create_directory_symlink(home / "Work", home / "Desktop");
    fs::create_directory_symlink(home / "Caches", home / "Library/Caches");

    // No reason means that the item may go. A root may be a link, as Library/Caches is here, if it
    // leads to a harmless place such as Caches. Claude leads into Documents and is refused. Work
    // is no link itself, but the desktop leads there, so it counts as the desktop.
    const std::tuple<const char*, const char*, std::optional<SkipReason>> cases[] = {
        {"Library/Application Support/Claude", "Cache", SkipReason::symlinkedPath},
        {"Work", "Cache", SkipReason::symlinkedPath}, // where the desktop leads
        {"Library/Caches", "Fast", std::nullopt},
    };
    SafeDeleter deleter(DeletionScope::Home{home.path()}, {}, std::nullopt);
    for (const auto& [root, name, reason] : cases) {
        DeletionRequest request{.url = mac::joined(home / root, name), .root = home / root};
        EXPECT_EQ(deleter.validate(request, std::vector<std::string>{"/"}), reason) << root;
    }
}

/// After a search, the folder of a film becomes a link to another one of the user's folders.
TEST(CheckedItem, ofTheUserLiesWhereItWasSeen) {
    TempFolder home;
    home.write("Documents/Trip/a.mov", "precious");
    home.makeFolder("Films");
    fs::create_directory_symlink(home / "Documents/Trip", home / "Films/Trip");
    const DeletionScope scopes[] = {DeletionScope::UserFiles{{home.path()}, home.path()},
                                    DeletionScope::SpaceLensItems{home.path()}};
    for (const auto& scope : scopes) {
        SafeDeleter deleter(scope, {}, std::nullopt);
        // Both paths name the same film. It is refused through the link and accepted where it
        // really lies, and neither a root at the home folder nor one at the folder itself changes
        // that.
        for (const auto& [folder, reason] :
             {std::pair("Films/Trip", std::optional(SkipReason(SkipReason::symlinkedPath))),
              std::pair("Documents/Trip", std::optional<SkipReason>())})
            for (const auto& root : {home.path(), home / folder}) {
                DeletionRequest request{.url = mac::joined(home / folder, "a.mov"), .root = root};
                EXPECT_EQ(deleter.validate(request, std::vector<std::string>{"/"}), reason) << root;
            }
    }
}

TEST(CheckedItem, isNotReachedThroughALinkInsideALinkedLibrary) {
    TempFolder home;
    home.write("Moved/Mail/letters", "precious");
    fs::create_directory_symlink(home / "Moved", home / "Library");
    fs::create_directory_symlink(home / "Moved/Mail", home / "Moved/Caches");
    SafeDeleter deleter(DeletionScope::Home{home.path()}, {}, std::nullopt);
    // Two links follow each other: Library leads to Moved, and Caches in there leads to
    // Moved/Mail. The letters would be reached under the name of a cache.
    DeletionRequest request{.url = home / "Library/Caches/letters", .root = home / "Library/Caches"};
    EXPECT_EQ(deleter.validate(request, std::vector<std::string>{"/"}), SkipReason::symlinkedPath);
}

/// Another program removes folders while they are being removed: they are gone, which is what was wanted.
TEST(TreeRemoval, countsWhatOthersRemoveAsGone) {
    // Each round removes something at a later question. In the first it is the whole item, in the
    // others just the inner folder, so the removal meets the gap at different depths.
    for (int removedAt = 1; removedAt <= 5; ++removedAt) {
        TempFolder folder;
        folder.write("item/inner/file", "x");
        folder.write("item/other/file", "x");
        int asked = 0;
        std::function<bool()> isCancelled = [&] {
            if (++asked == removedAt) fs::remove_all(folder / (removedAt == 1 ? "item" : "item/inner"));
            // The answer stays no: the removal must get to its end without being cancelled.
            return false;
        };
        auto opened = mac::OpenedFolder::open(folder.path());
        ASSERT_TRUE(opened);
        EXPECT_EQ(TreeRemoval(*opened, isCancelled).remove("item"), DeletionResult::deleted) << removedAt;
        EXPECT_FALSE(folder.has("item"));
    }
}

/// A folder is moved away while the removal is deep inside it: the way back up must not lead on elsewhere.
TEST(TreeRemoval, stopsWhereAFolderWasMovedAway) {
    TempFolder folder;
    std::string deep = "item";
    // With item itself this makes 51 folders, one inside the other.
    for (int depth = 0; depth < 50; ++depth)
        deep += "/f";
    folder.write(deep + "/file", "x");
    folder.write("elsewhere/precious", "x");

    int asked = 0;
    std::function<bool()> isCancelled = [&] {
        // By now the first folders aren't held open any more.
        if (++asked == 52) fs::rename(folder / "item/f/f/f", folder / "elsewhere/f");
        return false;
    };
    auto opened = mac::OpenedFolder::open(folder.path());
    ASSERT_TRUE(opened);
    EXPECT_EQ(TreeRemoval(*opened, isCancelled).remove("item"), changed);
    EXPECT_TRUE(folder.has("elsewhere/precious"));
    // What lies above the gap stays too, as the removal stops instead of looking for its way back.
    EXPECT_TRUE(folder.has("item/f/f"));
}
