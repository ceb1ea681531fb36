#include "HelperFixture.h"

#include <Files/AtomicWrite.h>
#include <Files/ErrorCodes.h>
#include <HelperDaemon/GuardedPutBack.h>
#include <HelperDaemon/HelperPaths.h>
#include <HelperDaemon/Quarantine.h>

#include <csignal>
#include <unistd.h>

namespace norvale {
namespace {

/// Whoever may write into the folder of apps can exchange a folder there for another one, whenever he likes.
TEST(GuardedPutBack, JudgesTheFolderThatItOpened) {
    const fs::path mine = "/Applications/Mine", away = "/Applications/Away", other = "/Applications/Other";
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
        for (int moment = 1; wasExchanged; ++moment) {
            write(mine / name / "own", "", person);
            ASSERT_EQ(chown((mine / name).c_str(), person, 20), 0);
            write(item, "root would start this", person);
            exchanged.make();
            wasExchanged = false;
            auto isAllowed = [&, questions = 0](const std::string&) mutable {
                if (++questions != moment) return true;
                fs::rename(mine, away);
                fs::rename(other, mine);
                return wasExchanged = true;
            };
            GuardedPutBack::restore({mine / name / "evil", item}, *UserTrash::of(person), person, isAllowed);
            if (wasExchanged)
                EXPECT_TRUE(fs::exists(item) || fs::exists(away / name / "evil")) << exchanged.what << " " << moment;
            else
                EXPECT_TRUE(fs::exists(mine / name / "evil")) << "into a folder of his own it may go";
            for (const fs::path& path : {mine, away, other, fs::path(item)})
                fs::remove_all(path);
        }
    }
}

/// A disk may have another number after a restart of the Mac. It once was a part of what an item is known by.
TEST_F(Helper, KnowsWhatItTookAfterARestart) {
    const std::string tool = "/Library/Application Support/Example", list = "/Library/Logs/Norvale/taken-items.json";
    write(tool + "/tool");
    ask<DeletionReport>("trash",
                        HelperTrashRequest{.requests = {{.url = tool, .root = "/Library/Application Support"}}});
    auto items = mac::decode(mac::readFile(list).value()).value();
    const std::string id = items.at(0)["id"];
    items.at(0)["id"] = "4711:" + id.substr(id.rfind(':', id.rfind(':') - 1) + 1);
    write(list, mac::encodePretty(items));
    HelperPutBackRequest request{{{tool, trashFolder + "/Example"}}};
    EXPECT_EQ(ask<HelperPutBackReply>("put-back", request).errors, std::vector<std::optional<std::string>>(1));
    EXPECT_TRUE(fs::exists(tool + "/tool"));
    fs::remove_all(tool);
}

/// An app could still return without the helper's note: the person may write into its folder.
TEST_F(Helper, LeavesWhatItCannotNoteAndCouldNotPutBack) {
    const std::string list = "/Library/Logs/Norvale/taken-items.json", app = "/Applications/Example.app",
                      tool = "/Library/Application Support/Example", agent = "/Library/LaunchAgents/example.plist";
    for (const std::string& file : {app + "/file", tool + "/tool", agent})
        write(file);
    fs::remove(list);
    write(list + "/a folder in its place"); // for want of a full disk
    const HelperTrashRequest request{.requests = {{.url = app, .root = "/Applications"},
                                                  {.url = tool, .root = "/Library/Application Support"},
                                                  {.url = agent, .root = "/Library/LaunchAgents"}}};
    const auto refused = DeletionResult::failure(mac::ErrorCode::notPermitted);
    std::vector<DeletionResult> results;
    for (const auto& outcome : ask<DeletionReport>("trash", request).outcomes)
        results.push_back(outcome.result);
    EXPECT_EQ(results, (std::vector<DeletionResult>{DeletionResult::trashed, refused, refused}));
    EXPECT_TRUE(fs::exists(tool + "/tool") && fs::exists(agent));

    HelperPutBackRequest back{{{app, trashFolder + "/Example.app"}}};
    EXPECT_EQ(ask<HelperPutBackReply>("put-back", back).errors, std::vector<std::optional<std::string>>(1));
    for (const std::string& path : {list, app, tool, agent})
        fs::remove_all(path);
}

/// A helper that dies between the Trash and an item's place has it in its hands.
TEST_F(Helper, GivesBackWhatAnotherHeldWhenItDied) {
    const std::string item = trashFolder + "/Example.app";
    write(item + "/file");
    fs::create_directories(HelperPaths::logDirectory());
    {
        auto quarantine = Quarantine::make(person).value();
        auto trash = mac::OpenedFolder::open(trashFolder).value();
        ASSERT_TRUE(mac::moveExclusively(trash, "Example.app", quarantine.folder(), "Example.app"));
    }
    // This program's own folder of logs isn't the helper's.
    for (const auto& left : fs::directory_iterator(HelperPaths::logDirectory()))
        if (left.is_directory()) fs::rename(left, "/Library/Logs/Norvale" / left.path().filename());
    ASSERT_FALSE(fs::exists(item));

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
