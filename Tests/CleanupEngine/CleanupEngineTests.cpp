/*
 * Runs the cleanup engine over small folder trees and checks which items it lists, under which
 * rule and with what status. Tests fill a temporary home, describe rules with rule() and pass them
 * to scan(), which builds an engine, runs the scan to its end and returns the groups of the "junk"
 * category. Groups come back in the order of the rules, so a test finds a rule's result by its
 * index. Several tests also compare the log, so the wording of those messages is part of what is
 * checked.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <CleanupEngine/CleanupEngine.h>
#include <CoreKit/LogRecorder.h>
#include <SafeDelete/SafeDeleter.h>
#include <SafeDelete/UserTempRoots.h>
#include <Support/TempFolder.h>

#include <filesystem>
#include <sys/stat.h>
#include <unistd.h>

namespace norvale {
namespace {

using testing::Contains;
using testing::ElementsAre;
using testing::IsEmpty;

using Mode = CleanupRule::ItemMode;
using Requirement = CleanupRule::Requirement;
using Status = GroupStatus::Kind;

// Grants every access. Tests of missing access name just the fields that are granted and leave the
// others at their defaults.
constexpr AccessSnapshot everything{true, true, HelperAccess::enabled, true};

CleanupRule rule(std::string id, Mode mode, std::vector<std::string> roots) {
    return {.id = id, .category = "junk", .title = "Rule " + id, .roots = std::move(roots), .items = mode};
}

class CleanupEngineTests : public testing::Test {
protected:
    // Paths are relative to Library. A size of 0 makes an empty file, and folders on the way are
    // made as needed.
    void fill(const std::string& name, std::size_t kilobytes = 8) {
        home.write("Library/" + name, std::string(kilobytes * 1024, 'x'));
    }

    // The third argument names a folder that is left out of the results, written with a slash at
    // its end. The last one puts the temporary folders inside the test's home, so the real ones of
    // the machine play no part.
    CleanupEngine engine(std::vector<CleanupRule> rules) const {
        RuleSet set{.categories = {{"junk", "Junk"}, {"none", "None"}},
                    .rules = std::move(rules),
                    .appleNames = {"com.apple.*"}};
        return {std::move(set), home.path(), {home / "Library/Caches/own/"}, home / "tmp"};
    }

    // Waits for the scan and takes the first category, the one that rule() assigns. A scan that
    // ends without a result makes value() throw, which fails the test.
    std::vector<CleanupGroup> scan(std::vector<CleanupRule> rules, AccessSnapshot access = everything) const {
        auto result = mac::runToEnd(engine(std::move(rules)).scan(access));
        return result.value().categories.at(0).groups;
    }

    static std::vector<std::string> names(const CleanupGroup& group) {
        std::vector<std::string> names;
        for (const CleanupItem& item : group.items)
            names.push_back(item.name);
        return names;
    }

    TempFolder home;
};

TEST_F(CleanupEngineTests, listsChildrenLargestFirst) {
    fill("Caches/a/data", 12);
    fill("Caches/b/data", 32);
    fill("Caches/c.lock");
    fill("Caches/own/data");
    fill("Caches/com.apple.x/data");
    home.makeFolder("Library/Caches/empty");
    // The second root doesn't exist; that neither fails the group nor hides what the first root
    // holds.
    CleanupRule caches = rule("caches", Mode::children, {"~/Library/Caches", "~/Library/Missing"});
    caches.exclude = {"*.lock"};
    caches.appleFoldersNeedFullDisk = true;

    const CleanupGroup group = scan({caches}).at(0);
    // Sizes are 32, 12 and 8 KB. The lock file falls to the rule's own exclusion, "own" to the
    // engine's, and the empty folder isn't listed at all.
    EXPECT_THAT(names(group), ElementsAre("b", "a", "com.apple.x"));
    EXPECT_EQ(group.items[0].path, home / "Library/Caches/b");
    EXPECT_EQ(group.items[0].root, home / "Library/Caches");
    // A lower bound, because the space a file takes on disk can be more than its length.
    EXPECT_GE(group.items[0].freedBytes, 32 * 1024);

    // Without full disk access the Apple folder is left out but counted, so the person can be told
    // that something is missing from the list.
    const CleanupGroup limited = scan({caches}, {.homeGranted = true}).at(0);
    EXPECT_THAT(names(limited), ElementsAre("b", "a"));
    EXPECT_EQ(limited.skippedForFullDisk, 1);
}

TEST_F(CleanupEngineTests, listsEachNameOfAFile) {
    fill("Caches/a", 32);
    fill("Caches/empty", 0);
    // Gives both files a second name. The data of such a file is freed when its last name goes, so
    // the two names have to be judged together.
    for (const std::string name : {"a", "empty"})
        std::filesystem::create_hard_link(home / ("Library/Caches/" + name), home / ("Library/Caches/" + name + "2"));
    const CleanupGroup group = scan({rule("caches", Mode::children, {"~/Library/Caches"})}).at(0);
    EXPECT_THAT(names(group), testing::UnorderedElementsAre("a", "a2"));
    // Both names together free the 32 KB, though removing one of them would free nothing. The
    // empty file has nothing to free under either name and isn't listed.
    EXPECT_GE(CleanupItem::combinedFreedBytes(group.items), 32 * 1024);
}

TEST_F(CleanupEngineTests, listsAFolderAsAWhole) {
    fill("Cache one/data");
    home.makeFolder("Library/Empty");
    // The link leads to a folder with data, so an empty result for it can't come from an empty
    // target.
    std::filesystem::create_directory_symlink("Cache one", home / "Library/Link");
    LogRecorder log;
    const auto groups =
        scan({rule("root", Mode::root, {"~/Library/Cache one"}), rule("empty", Mode::root, {"~/Library/Empty"}),
              rule("link", Mode::root, {"~/Library/Link"}), rule("gone", Mode::root, {"~/Library/Gone"})});
    EXPECT_THAT(names(groups[0]), ElementsAre("~/Library/Cache one"));
    EXPECT_TRUE(groups[0].items[0].isRootItem);
    // Three ways to have no items: an empty folder and a link still count as scanned, while a
    // missing root gives notFound.
    for (int index : {1, 2, 3})
        EXPECT_THAT(groups[index].items, IsEmpty());
    EXPECT_EQ(groups[1].status.kind, Status::scanned);
    EXPECT_EQ(groups[2].status.kind, Status::scanned);
    EXPECT_EQ(groups[3].status.kind, Status::notFound);
    EXPECT_THAT(log.lines(),
                ElementsAre("[INFO] [cleanup] Cleaner: link root ~/Library/Link is a symbolic link; not listed"));
}

TEST_F(CleanupEngineTests, reportsFoldersItCannotRead) {
    // A plain file stands where the rule expects a folder, so reading its children fails on any
    // machine, whatever the user's rights.
    home.write("Library/File", "not a folder");
    fill("Other/a");
    const auto groups = scan({rule("bad", Mode::children, {"~/Library/File"}),
                              rule("partly", Mode::children, {"~/Library/File", "~/Library/Other"})});
    // The error shows when no root could be read. In the second rule one of two roots is readable,
    // and the group counts as scanned.
    EXPECT_EQ(groups[0].status, (GroupStatus{Status::unreadable, 20}));
    EXPECT_EQ(groups[1].status.kind, Status::scanned);
}

TEST_F(CleanupEngineTests, expandsPatternsThroughRealFolders) {
    for (const char* app : {"b.app", "a.app", "com.apple.x", "[old]", "chat.app"})
        fill("Containers/" + std::string(app) + "/Data/Caches/x");
    // Points to a.app. If the pattern followed links, the caches of a.app would turn up a second
    // time under link.app.
    std::filesystem::create_directory_symlink("a.app", home / "Library/Containers/link.app");
    CleanupRule containers = rule("containers", Mode::root, {"~/Library/Containers/*/Data/Caches"});
    containers.excludeRoots = {"chat.*"};
    containers.appleFoldersNeedFullDisk = true;

    LogRecorder log;
    // Five folders fit the pattern, but two remain: chat.app is excluded, com.apple.x needs full
    // disk access and "[old]" is rejected once it has become part of a root.
    EXPECT_THAT(names(scan({containers}, {.homeGranted = true}).at(0)),
                ElementsAre("~/Library/Containers/a.app/Data/Caches", "~/Library/Containers/b.app/Data/Caches"));
    // With full disk access com.apple.x joins the two others.
    EXPECT_EQ(scan({containers}).at(0).items.size(), 3u);
    EXPECT_THAT(log.lines(),
                Contains("[ERROR] [cleanup] Expanded root rejected: ~/Library/Containers/[old]/Data/Caches "
                         "(rule containers)"));
}

TEST_F(CleanupEngineTests, givesAFolderToOneRuleOnly) {
    fill("Containers/app/Data/Caches/x");
    fill("Containers/app/Data/Other/x");
    const CleanupRule children = rule("children", Mode::children, {"~/Library/Containers/app/Data"}),
                      pattern = rule("pattern", Mode::root, {"~/Library/Containers/*/Data/Caches"}),
                      first = rule("first", Mode::root, {"~/Library/Containers/app/Data/Caches"}),
                      second = rule("second", Mode::root, {"~/Library/Containers/app/Data/Caches"});
    // The pattern claims Data/Caches, so the rule that lists the children of Data is left with
    // Other. Without this the same bytes would count in both groups.
    auto groups = scan({children, pattern});
    EXPECT_THAT(names(groups[0]), ElementsAre("Other"));
    EXPECT_EQ(groups[1].items.size(), 1u);

    // Of two rules with the same written root the later one gets the folder. The pattern stands
    // later still and gets nothing, so a written root goes before an expanded one.
    groups = scan({first, second, pattern});
    EXPECT_THAT(groups[0].items, IsEmpty());
    EXPECT_EQ(groups[1].items.size(), 1u);
    EXPECT_THAT(groups[2].items, IsEmpty());
}

/// As when the person moved the folder of caches elsewhere.
TEST_F(CleanupEngineTests, findsThingsOnceInALinkedFolder) {
    // The three folders really lie in Elsewhere, while the rules and the engine's excluded folder
    // name them through Library/Caches. Both spellings must lead to the same claims.
    for (const char* name : {"own", "claimed", "other"})
        fill("Elsewhere/" + std::string(name) + "/data");
    std::filesystem::create_directory_symlink("Elsewhere", home / "Library/Caches");
    const auto groups = scan({rule("children", Mode::children, {"~/Library/Caches"}),
                              rule("root", Mode::root, {"~/Library/Caches/claimed"})});
    EXPECT_THAT(names(groups[0]), ElementsAre("other"));
    EXPECT_THAT(names(groups[1]), ElementsAre("~/Library/Caches/claimed"));

    // What the scan lists must also be accepted for removal, even though its path runs through a
    // link. No app is given as running, so a reason to skip could come just from the path or the
    // scope.
    const SafeDeleter deleter(DeletionScope::Home{home.path()}, {}, {});
    for (const CleanupGroup& group : groups)
        for (const DeletionRequest& request : group.deletionRequests(std::nullopt, {}))
            EXPECT_FALSE(deleter.skipReason(request, {})) << request.url;
}

/// "~/.cache" is often a link to "~/Library/Caches".
TEST_F(CleanupEngineTests, givesAFolderToOneRuleOnlyWhereTwoPathsLeadToIt) {
    // The first rule reaches these folders through Library/Caches, the two others through .cache.
    // Comparing paths as text would list tool and models twice.
    for (const char* name : {"tool", "models/large", "other"})
        fill("Caches/" + std::string(name) + "/data");
    std::filesystem::create_directory_symlink("Library/Caches", home / ".cache");
    const auto groups =
        scan({rule("children", Mode::children, {"~/Library/Caches"}), rule("tool", Mode::root, {"~/.cache/tool"}),
              rule("models", Mode::children, {"~/.cache/models"})});
    EXPECT_THAT(names(groups[0]), ElementsAre("other"));
    // The name keeps the path as the rule writes it, not the place the link leads to.
    EXPECT_THAT(names(groups[1]), ElementsAre("~/.cache/tool"));
    EXPECT_THAT(names(groups[2]), ElementsAre("large"));
}

// The callback gets a rule's title as the scan reaches it and makes the tool folder then, so the
// folder isn't there when the scan starts. The claim on it must hold all the same, or the first
// rule would list it too. The third rule names a folder that doesn't exist inside other, and that
// must not take other from the first rule.
TEST_F(CleanupEngineTests, givesAFolderThatComesDuringTheScanToOneRuleOnly) {
    fill("Caches/other/data");
    auto scan = engine({rule("children", Mode::children, {"~/Library/Caches"}),
                        rule("tool", Mode::root, {"~/Library/Caches/tool"}),
                        rule("missing", Mode::root, {"~/Library/Caches/other/missing"})})
                    .scan(everything, [&](const std::string&) { fill("Caches/tool/data"); });
    const auto groups = mac::runToEnd(std::move(scan)).value().categories.at(0).groups;
    EXPECT_THAT(names(groups[0]), ElementsAre("other"));
    EXPECT_THAT(names(groups[1]), ElementsAre("~/Library/Caches/tool"));
}

TEST_F(CleanupEngineTests, keepsTheVersionsInUse) {
    for (const char* version : {"1.9", "1.10", "1.8", "1.7"})
        fill("Tool/" + std::string(version) + "/bin");
    CleanupRule versions = rule("versions", Mode::olderVersions, {"~/Library/Tool"});
    // 1.10 is the newest, since the parts are compared as numbers, so the other three are offered.
    EXPECT_EQ(scan({versions}).at(0).items.size(), 3u);

    // The link doesn't exist yet, and then the rule offers nothing rather than risk a version in
    // use.
    versions.keepLinks = {"~/current"};
    EXPECT_THAT(scan({versions}).at(0).items, IsEmpty()) << "a link that can't be read may mean any version";
    // Points at a file's folder inside the version, not at the version itself; 1.8 must be kept
    // all the same. With 1.10 kept as the newest, 1.9 and 1.7 remain.
    std::filesystem::create_symlink("Library/Tool/1.8/bin", home / "current");
    auto found = names(scan({versions}).at(0));
    EXPECT_THAT(found, testing::UnorderedElementsAre("1.9", "1.7"));
}

TEST_F(CleanupEngineTests, findsBrokenPreferences) {
    home.write("Library/Preferences/good.plist", "{ a = 1; }");
    home.write("Library/Preferences/com.apple.bad.plist", "bad bad");
    home.write("Library/Preferences/bad.plist", "bad bad");
    // A folder whose name ends in .plist, which must not be checked as a file.
    fill("Preferences/folder.plist/x");
    CleanupRule preferences = rule("preferences", Mode::brokenPlists, {"~/Library/Preferences"});
    preferences.appleFoldersNeedFullDisk = true;

    LogRecorder log;
    const CleanupGroup group = scan({preferences}, {.homeGranted = true}).at(0);
    EXPECT_THAT(names(group), ElementsAre("bad.plist"));
    EXPECT_EQ(group.skippedAppleSettings, 1);
    // The two checked files are good.plist and bad.plist. The Apple file is counted as skipped
    // without being judged, and the folder appears in no count.
    EXPECT_THAT(log.lines(),
                ElementsAre("[INFO] [cleanup] Broken preferences: ~/Library/Preferences checked=2 broken=1 "
                            "appleSkipped=1 unreadable=0"));
}

TEST_F(CleanupEngineTests, saysWhichAccessIsMissing) {
    // Each case pairs a rule's requirements with the access there is; no status means that nothing
    // stands in the way. Where several things are missing, the cases fix which one is named: the
    // helper before the home folder, and the home folder before full disk access, even when full
    // disk access is listed first.
    const struct {
        std::vector<Requirement> requirements;
        AccessSnapshot access;
        std::optional<Status> status;
    } cases[] = {
        {{}, {}, std::nullopt},
        {{Requirement::home, Requirement::rootHelper}, {}, Status::unsupported},
        {{Requirement::home, Requirement::rootHelper}, {.helper = HelperAccess::notInstalled}, Status::needsHelper},
        {{Requirement::fullDisk, Requirement::home}, {}, Status::needsHomeAccess},
        {{Requirement::fullDisk, Requirement::home}, {.homeGranted = true}, Status::needsFullDiskAccess},
        {{Requirement::userTemp}, {}, Status::notFound},
        {{Requirement::userTemp}, everything, std::nullopt},
    };
    for (const auto& [requirements, access, status] : cases) {
        CleanupRule needy = rule("needy", Mode::children, {"~/Library"});
        needy.requirements = requirements;
        const auto answer = engine({}).precheck(needy, access);
        EXPECT_EQ(answer, status ? std::optional(GroupStatus{*status}) : std::nullopt);
    }
    // Leaves a session file in place, so the two statuses below can differ just by the temporary
    // folder.
    fill("Application Support/Claude/claude-code-sessions/a/b/local_1.json");
    CleanupRule sessions = rule("sessions", Mode::claudeArchivedSessions, {});
    sessions.requirements = {Requirement::userTemp};
    EXPECT_EQ(scan({sessions}, {}).at(0).status.kind, Status::notFound) << "there is no folder to choose";
    // Uses the same base folder as engine(), so this is where the scan looks. Once the folder
    // exists the person can grant access to it, and the status changes from notFound to
    // needsTempAccess.
    std::filesystem::create_directories(UserTempRoots::roots(::getuid(), home / "tmp").front());
    EXPECT_EQ(scan({sessions}, {}).at(0).status.kind, Status::needsTempAccess);
}

TEST_F(CleanupEngineTests, stopsWhenItIsCancelled) {
    fill("Caches/a");
    std::vector<std::string> titles;
    // Declared before the start because the callback captures it by reference and cancels the very
    // task that calls it.
    mac::TaskHandle<std::optional<CleanupScanResult>> task;
    task = mac::start(
        engine({rule("one", Mode::children, {"~/Library/Caches"}), rule("two", Mode::children, {"~/Library"})})
            .scan(everything, [&](const std::string& title) {
                titles.push_back(title);
                task.cancel();
            }));
    // A cancelled scan ends with an empty optional, not with a partial result, and the second
    // rule's title is never announced.
    EXPECT_FALSE(mac::runToEnd(task.value()));
    EXPECT_THAT(titles, ElementsAre("Rule one"));
}

} // namespace
} // namespace norvale
