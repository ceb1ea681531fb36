/*
 * Runs the two restorers and the deleter on paths that the sandbox keeps closed. The restorers
 * have to tell a closed folder from a missing one, while the deleter answers that the item was not
 * found. Two of the tests then open the folder to the program and repeat the work, which must
 * succeed without a new restorer or deleter.
 */
#include <SafeDelete/Log.h>
#include <SafeDelete/SafeDeleter.h>
#include <SafeDelete/TrashRestorer.h>
#include <SafeDelete/UserFileRules.h>
#include <SafeDelete/UserTempRoots.h>
#include <Services/SandboxAccess.h>
#include <Support/OutsideSandbox.h>
#include <UninstallerKit/UninstallRestorer.h>

#include "SafeDelete/Print.h"

#include <gmock/gmock.h>
#include <unistd.h>

/// What the engines meet in the sandbox, where only the folders are open that the user has chosen. These stay open
/// until the last test has ended, so each test has folders of its own.
namespace norvale {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

const std::string home = "/Users/demo";

TEST(OutOfReach, AClosedFolderIsNotGone) {
    // Another file makes sure that Trip exists, so that its being closed is the one obstacle.
    // Nothing creates Gone, which gives the second film the other message.
    made(home + "/Movies/Trip/other.mov");
    const TrashedItem film{home + "/Movies/Trip/a.mov", made(home + "/.Trash/a.mov"), 1};
    const TrashedItem lost{home + "/Movies/Gone/b.mov", made(home + "/.Trash/b.mov"), 1};
    const TrashRestorer restorer{home, UserFileRules::canRemove, Log::deletion, {}};
    EXPECT_THAT(restorer.blockers({film, lost}),
                ElementsAre("Norvale has no access to the original folder of “a.mov”. Choose that folder with “Choose "
                            "Folder…”, then put back again.",
                            "The original folder of “b.mov” no longer exists."));
    ASSERT_TRUE(mac::openToProgram(home + "/Movies/Trip"));
    EXPECT_THAT(restorer.putBack({film}).restored, ElementsAre(film));
}

TEST(OutOfReach, NorForTheFilesOfAnApp) {
    // Creates the caches folder, without which the block could just as well mean a missing folder.
    made(home + "/Library/Caches/other");
    const RestoreEntry cache{home + "/Library/Caches/a", made(home + "/.Trash/a"), false, {}};
    const UninstallRestorer restorer{.home = home, .applicationRoots = ApplicationRoots::standard(home)};
    EXPECT_THAT(restorer.blocks({cache}, {}), ElementsAre(RestoreBlock{RestoreBlock::folderClosed, "a"}));
}

TEST(OutOfReach, ClaudeSessionsCanBeRemovedFromTheirChosenFolder) {
    const auto root = UserTempRoots::roots(::getuid()).front(), session = root + "/500253700074";
    made(session + "/notes");
    const SafeDeleter deleter(DeletionScope::UserTemp{{root}}, {}, std::nullopt);
    // Sends the same request through the same deleter on both calls, so the opened root is the one
    // thing that differs between them.
    const auto remove = [&] {
        return deleter.deleteItems({{.url = session, .root = root, .mode = DeletionMode::remove}}).outcomes[0].result;
    };
    EXPECT_EQ(remove(), SkipReason::notFound);
    ASSERT_TRUE(mac::openToProgram(root));
    EXPECT_EQ(remove(), DeletionResult::deleted);
}

} // namespace
} // namespace norvale
