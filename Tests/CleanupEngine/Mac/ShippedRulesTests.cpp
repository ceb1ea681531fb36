/*
 * Scans a sample disk with the rules that ship with the app and checks that they find the junk,
 * leave the decoys and propose just what the deleter would accept. The suite makes the disk and
 * scans it once; the tests then read the shared result and a map from item path to rule.
 * ruleThatFinds() looks a path up in that map, and expectAccepted() sends a group's requests
 * through a dry run. The suite must start with the right to switch users, and the tests must leave
 * the shared data unchanged.
 */
#include <gtest/gtest.h>

#include <CleanupEngine/CleanupEngine.h>
#include <CleanupEngine/RuleLoader.h>
#include <Files/Path.h>
#include <SafeDelete/SafeDeleter.h>
#include <SafeDelete/SystemRoots.h>
#include <SafeDelete/UserTempRoots.h>
#include <Services/Process.h>
#include <Services/Users.h>

#include <fstream>
#include <map>
#include <set>
#include <sstream>
#include <unistd.h>

/// The rules that come with the app, over the sample disk.
namespace norvale {
namespace {

/// The paths of one table of samples.
std::vector<std::string> samples(const std::string& table) {
    std::vector<std::string> paths;
    // A table that can't be opened gives an empty list rather than an error.
    std::ifstream file("/usr/libexec/mac/disk.d/" + table);
    for (std::string line; std::getline(file, line);) {
        std::istringstream row(line);
        std::string size, age, path;
        // Skips notes and rows that don't begin with a size and an age, such as empty lines.
        if (line.starts_with('#') || !(row >> size >> age)) continue;
        // Takes the rest of the line after the blanks, since a path may contain spaces that >>
        // would stop at.
        std::getline(row >> std::ws, path);
        paths.push_back(path.starts_with("~/") ? mac::joined(mac::homeFolder(), path.substr(2)) : path);
    }
    return paths;
}

class ShippedRules : public testing::Test {
protected:
    /// Only the system may make the disk; everything else is done by the person at the Mac.
    static void SetUpTestSuite() {
        // Has to come before the switch of user below, which can't be undone.
        const auto made = mac::runProgram("/usr/libexec/mac/make-disk", {});
        ASSERT_TRUE(made && made->status == 0) << (made ? made->error : made.error());
        // The group goes first: once the user ID is given up, the process may no longer change its
        // group. Setting the real, effective and saved IDs together leaves no way back to the old
        // rights.
        ASSERT_EQ(setresgid(20, 20, 20), 0);
        ASSERT_EQ(setresuid(501, 501, 501), 0);
        mac::runProgram("/usr/libexec/mac/full-disk-access", {"allow"});

        // A failed check up to here leaves result null, so the setup stops before anything can be
        // scanned.
        const auto rules = RuleLoader::load();
        ASSERT_TRUE(rules) << rules.error().description();
        result = new CleanupScanResult(
            mac::runToEnd(CleanupEngine(*rules, mac::homeFolder(), {}).scan({true, true, HelperAccess::enabled, true}))
                .value());
        for (const CleanupCategory& category : result->categories)
            for (const CleanupGroup& group : category.groups)
                for (const CleanupItem& item : group.items)
                    ruleOfItem[item.path] = group.rule.id;
    }

    /// The rule of the item that is the path or holds it; empty when there is none.
    static std::string ruleThatFinds(std::string path) {
        // Climbs from the path to its parents, so a file inside a listed folder counts as found.
        // For "/a/b/c" it tries that path, "/a/b" and "/a", and stops at the root.
        for (; path.size() > 1; path = mac::parent(path))
            if (const auto item = ruleOfItem.find(path); item != ruleOfItem.end()) return item->second;
        return {};
    }

    // Asks for all items of the group and expects the deleter to agree to each one within the
    // given scope. The dry run goes through the decision without removing anything, so later tests
    // still see the same disk.
    static void expectAccepted(const DeletionScope& scope, const CleanupGroup& group) {
        auto requests = group.deletionRequests(std::nullopt, result->ownerTable);
        std::erase_if(requests, [](const DeletionRequest& request) {
            return SystemRoots::isUnifiedLogStore(request.url); // the system's own log tool empties it
        });
        for (const auto& outcome : SafeDeleter(scope, {}, {}).deleteItems(requests, {.dryRun = true}).outcomes)
            EXPECT_EQ(outcome.result, DeletionResult::wouldDelete) << outcome.request.url << " of " << group.rule.id;
    }

    static inline CleanupScanResult* result = nullptr;
    static inline std::map<std::string, std::string> ruleOfItem;
};

TEST_F(ShippedRules, eachFindsSomething) {
    // A rule with no items on the sample disk fails here; the status in the message tells whether
    // access or a missing folder is the cause.
    for (const CleanupCategory& category : result->categories) {
        EXPECT_FALSE(category.groups.empty()) << category.id;
        for (const CleanupGroup& group : category.groups)
            EXPECT_FALSE(group.items.empty()) << group.rule.id << ", status " << static_cast<int>(group.status.kind);
    }
}

TEST_F(ShippedRules, findAllJunk) {
    for (const std::string& path : samples("junk.files"))
        EXPECT_NE(ruleThatFinds(path), "") << path;
}

TEST_F(ShippedRules, leaveAloneWhatOnlyLooksLikeJunk) {
    const auto decoys = samples("decoys.files");
    // Without decoys the loop would pass without having checked anything.
    ASSERT_FALSE(decoys.empty());
    for (const std::string& path : decoys) {
        // A decoy that isn't on the disk would go unfound for the wrong reason.
        EXPECT_EQ(access(path.c_str(), F_OK), 0) << path;
        EXPECT_EQ(ruleThatFinds(path), "") << path;
    }
    const std::string home = mac::homeFolder();
    // The file x needn't exist: a rule that listed the folder or one of its parents would still be
    // reported.
    for (const char* folder : {"Documents", "Desktop", "Downloads", "Pictures", "Movies", "Music", "Library/Keychains"})
        EXPECT_EQ(ruleThatFinds(home + "/" + folder + "/x"), "") << folder;
}

/// The rule names them, or an owner whose folder isn't named like the app.
TEST_F(ShippedRules, keepTheFilesOfOpenApps) {
    // Places are relative to the home folder and must be the exact path of a listed item, not of
    // something inside it.
    const struct {
        const char *path, *app;
    } cases[] = {
        {"/Library/Application Support/Adobe/Common/Media Cache Files", "com.adobe.ame.application.25"},
        {"/Library/Application Support/discordcanary/GPUCache", "com.hnc.DiscordCanary"},
        {"/Library/Caches/JetBrains/IntelliJIdea2025.1/index", "com.jetbrains.intellij-EAP"},
        {"/.gradle/caches", "com.google.android.studio"},
        {"/Library/Developer/Xcode/DerivedData/ModuleCache.noindex", "com.apple.dt.Instruments"},
    };
    const SafeDeleter deleter(DeletionScope::Home{mac::homeFolder()}, {}, {});
    for (const auto& [place, app] : cases) {
        const std::string path = mac::homeFolder() + place;
        std::vector<DeletionRequest> found;
        for (const CleanupCategory& category : result->categories)
            for (const CleanupGroup& group : category.groups)
                std::ranges::move(group.deletionRequests(std::set{path}, result->ownerTable),
                                  std::back_inserter(found));
        // More than one request would mean that two rules list the same path; none would mean that
        // the sample or the rule has changed.
        ASSERT_EQ(found.size(), 1u) << path;
        // Checked first without running apps, so that the refusal on the next line can come from
        // the open app alone.
        EXPECT_EQ(deleter.skipReason(found[0], {}), std::nullopt) << path;
        EXPECT_EQ(deleter.skipReason(found[0], {{app, {}}}), SkipReason::running(app)) << path;
    }
}

TEST_F(ShippedRules, countNothingTwice) {
    // Starts at the parent, because the item itself is in the map and would always be found. A hit
    // means that one listed folder lies inside another and its bytes count twice.
    for (const auto& [path, rule] : ruleOfItem)
        EXPECT_EQ(ruleThatFinds(mac::parent(path)), "") << path << " of " << rule;
}

TEST_F(ShippedRules, findOnlyWhatMayBeRemoved) {
    const std::string home = mac::homeFolder();
    for (const CleanupCategory& category : result->categories) {
        for (const CleanupGroup& group : category.groups) {
            // These items lie in the user's temporary folders, outside the home folder, so the
            // home scope wouldn't fit them. System rules are sorted out first, and whatever is
            // left must lie in the home folder.
            const bool isTemporary = group.rule.items == CleanupRule::ItemMode::claudeArchivedSessions;
            if (group.rule.isSystemRule())
                expectAccepted(DeletionScope::System{}, group);
            else if (isTemporary)
                expectAccepted(DeletionScope::UserTemp{UserTempRoots::roots(getuid())}, group);
            else
                expectAccepted(DeletionScope::Home{home}, group);
        }
    }
}

} // namespace
} // namespace norvale
