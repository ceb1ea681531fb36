/*
 * Fills a temporary home with two version folders under each root that the loaded home rules name,
 * scans it once and notes which rule claimed which path. The tests then compare that one shared
 * result with the rules: each root must yield something for its own rule, no item may lie inside
 * another, and the deleter must agree to every request.
 */
#include <gtest/gtest.h>

#include <CleanupEngine/CleanupEngine.h>
#include <CleanupEngine/RuleLoader.h>
#include <Files/Path.h>
#include <SafeDelete/SafeDeleter.h>
#include <Support/TempFolder.h>

#include <map>
#include <memory>

/// The rule file that comes with the app, over a home folder in which every place that it names is filled.
namespace norvale {
namespace {

using Mode = CleanupRule::ItemMode;

// The first root decides for the whole rule, and at(0) throws if there is none.
bool isForHome(const CleanupRule& rule) {
    return rule.roots.at(0).starts_with("~/") && rule.items != Mode::brokenPlists;
}

/// Everything that the rules find there.
struct FilledHome {
    FilledHome() {
        auto rules = RuleLoader::load().value();
        std::erase_if(rules.rules, [](const CleanupRule& rule) { return !isForHome(rule); });
        for (CleanupRule& rule : rules.rules) {
            rule.keepLinks.clear();
            for (std::string root : rule.roots) {
                if (const auto star = root.find('*'); star != root.npos) root.replace(star, 1, "Any");
                // Two versions give a rule that takes only older versions something to find.
                for (const char* version : {"Thing 1.0", "Thing 2.0"})
                    folder.write(root.substr(2) + "/" + version + "/data", "data");
                ruleOfRoot[folder / root.substr(2)] = rule.id;
            }
        }
        result = mac::runToEnd(CleanupEngine(rules, folder.path(), {}).scan({true, true})).value();
        for (const CleanupCategory& category : result.categories)
            for (const CleanupGroup& group : category.groups)
                for (const CleanupItem& item : group.items)
                    ruleOfItem[item.path] = group.rule.id;
    }

    TempFolder folder;
    CleanupScanResult result;
    std::map<std::string, std::string> ruleOfRoot, ruleOfItem;
};

class RuleFile : public testing::Test {
protected:
    static void SetUpTestSuite() { home = std::make_unique<FilledHome>(); }
    static void TearDownTestSuite() { home.reset(); }
    // Static, so the scan runs once. The tests share it and must leave it unchanged.
    static inline std::unique_ptr<FilledHome> home;
};

TEST_F(RuleFile, findsSomethingInEveryPlaceItNames) {
    std::map<std::string, std::string> found;
    for (const auto& [path, rule] : home->ruleOfItem)
        found[home->ruleOfRoot.contains(path) ? path : mac::parent(path)] = rule;
    EXPECT_EQ(found, home->ruleOfRoot);
}

TEST_F(RuleFile, hasNoItemInsideAnother) {
    const std::string top = home->folder.path();
    // Starts at the parent, so an item doesn't match itself, and stops before the temporary
    // folder.
    for (const auto& [path, rule] : home->ruleOfItem)
        for (std::string folder = mac::parent(path); folder.size() > top.size(); folder = mac::parent(folder))
            EXPECT_FALSE(home->ruleOfItem.contains(folder)) << path << " of " << rule;
}

TEST_F(RuleFile, findsOnlyWhatMayBeRemoved) {
    const SafeDeleter deleter(DeletionScope::Home{home->folder.path()}, {}, {});
    for (const CleanupCategory& category : home->result.categories)
        for (const CleanupGroup& group : category.groups)
            for (const DeletionRequest& request : group.deletionRequests(std::nullopt, home->result.ownerTable))
                EXPECT_FALSE(deleter.skipReason(request, {})) << request.url << " of " << group.rule.id;
}

} // namespace
} // namespace norvale
