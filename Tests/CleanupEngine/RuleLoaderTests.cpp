/*
 * Checks which rule files RuleLoader accepts and the exact words it refuses the others with. Most
 * cases take one good rule, patch a few keys and send the whole file through encoding and parsing,
 * so that reading the JSON is tested along with the checks on its content. The last test does the
 * same for the file that load() finds.
 */
#include <gtest/gtest.h>

#include <CleanupEngine/RuleLoader.h>
#include <Data/Json.h>

namespace norvale {
namespace {

using mac::Json;

// Valid as it stands, so that an error in a case can only come from what the case changes. Its id
// and root turn up in the expected messages.
Json goodRule() {
    return {{"id", "a"},           {"category", "junk"}, {"title", "A"},
            {"summary", "All A"},  {"roots", {"~/.a"}},  {"items", "children"},
            {"risk", "safe"},      {"selected", true},   {"deleteMode", "remove"},
            {"requires", {"home"}}};
}

/// What a file with these rules and owners gives: "" when it is accepted.
std::string load(const Json& rules, const Json& owners = nullptr) {
    // Without owners the key is still written, as null, and the loader has to take that as no
    // owners at all.
    const Json file{
        {"version", 1}, {"categories", {{{"id", "junk"}, {"title", "Junk"}}}}, {"rules", rules}, {"owners", owners}};
    const auto loaded = RuleLoader::parse(mac::encodePretty(file));
    return loaded ? "" : loaded.error().description();
}

// A merge patch replaces arrays whole: a case that gives "roots" drops "~/.a" unless it lists it
// again.
std::string loadWith(const Json& changes) {
    Json rule = goodRule();
    rule.merge_patch(changes); // null takes a key away
    return load(Json::array({rule}));
}

TEST(RuleLoader, acceptsOnlyRootsThatHoldJunk) {
    // In both patterns the star stands in a folder name with a fixed last part after it. A root
    // that ends in a bare star is among the forbidden ones.
    const char* allowed[] = {"~/Library/Caches", "~/Library/Caches/com.example.app",
                             "~/Library/Containers/*/Data/Library/Caches", "~/Library/Caches/Tool*/index"};
    for (const char* root : allowed)
        EXPECT_TRUE(RuleLoader::isAllowedHomeRoot(root)) << root;

    // Besides places that are too wide, these are other spellings of a path:
    // "~/Library/../Documents" is "~/Documents", and doubled slashes or "." parts would also hide
    // which folder is meant.
    const char* forbidden[] = {"~",
                               "~/",
                               "~/Library",
                               "~/Library/Preferences//",
                               "~/Documents",
                               "/Users/ann/Library/Caches",
                               "~/Library/*/Caches",
                               "~/Library/Caches/*",
                               "~/Library/Caches/**/a",
                               "~/Library/Caches/a?",
                               "~/Library/Caches/[a]",
                               "~/Library//Caches",
                               "~/Library/../Documents",
                               "~/./Documents"};
    for (const char* root : forbidden)
        EXPECT_FALSE(RuleLoader::isAllowedHomeRoot(root)) << root;
}

// Unknown keys such as "future" are accepted. Where two things are wrong the order of the checks
// shows: "~/Documents" beside "/Library/Caches" is refused for mixing home and system roots, not
// as a forbidden root. Errors in the content name the rule by its id, while errors in reading the
// JSON name its index, as no rule exists yet.
TEST(RuleLoader, saysWhatIsWrongWithARule) {
    const struct {
        Json changes;
        const char* error;
    } cases[] = {
        {Json::object(), ""},
        {{{"requires", Json::array()}, {"future", 1}}, ""},
        {{{"category", "other"}}, "rule a: unknown category other"},
        {{{"roots", Json::array()}}, "rule a: no roots"},
        {{{"roots", {"~/.a", "~/Documents"}}}, "rule a: forbidden root ~/Documents"},
        {{{"roots", {"/Library/Caches/a"}}}, "rule a: forbidden root /Library/Caches/a"},
        {{{"roots", {"~/Documents", "/Library/Caches"}}}, "rule a: system roots and rootHelper must go together"},
        {{{"roots", {"/Library/Caches"}}, {"requires", {"rootHelper"}}}, ""},
        {{{"requires", {"rootHelper"}}}, "rule a: forbidden root ~/.a"},
        {{{"items", "brokenPlists"}, {"roots", {"~/Library/Preferences"}}}, ""},
        {{{"items", "brokenPlists"}, {"roots", {"~/Library/Preferences/"}}},
         "rule a: forbidden root ~/Library/Preferences/"},
        {{{"items", "claudeArchivedSessions"}, {"roots", {"/private/tmp/claude-{uid}/s"}}}, ""},
        {{{"items", "claudeArchivedSessions"},
          {"roots", {"/private/tmp/claude-{uid}/s"}},
          {"requires", {"rootHelper"}}},
         "rule a: forbidden root /private/tmp/claude-{uid}/s"},
        {{{"keepLinks", {"~/.a/default"}}}, "rule a: bad keepLinks entry ~/.a/default"},
        {{{"items", "olderVersions"}, {"keepLinks", {"~/.a/default"}}}, ""},
        {{{"items", "olderVersions"}, {"keepLinks", {"~/.a/../b"}}}, "rule a: bad keepLinks entry ~/.a/../b"},
        {{{"items", "Children"}},
         "cleanup-rules.json could not be read: rules: [0]: items: \"Children\" is not a valid value"},
        {{{"selected", nullptr}}, "cleanup-rules.json could not be read: rules: [0]: \"selected\" is missing"},
    };
    for (const auto& [changes, error] : cases)
        EXPECT_EQ(loadWith(changes), error) << changes;
    // Each of the two is fine alone, so only a check across rules can find this.
    EXPECT_EQ(load(Json::array({goodRule(), goodRule()})), "duplicate rule id: a");
}

// A match is either a plain name without slashes or a path without a closing slash or a star. A
// name of blanks counts as none, and "app" and "iconApp" need at least two parts with no empty one
// between dots. Leaving "usedBy" out is fine, but an empty list is not, and one bad entry spoils
// the list.
TEST(RuleLoader, checksTheOwners) {
    const struct {
        Json owner;
        bool isValid;
    } cases[] = {
        {{{"match", "com.example"}, {"name", "Example"}, {"app", "com.example.App-1"}}, true},
        {{{"match", "/private/tmp/claude-{uid}"}, {"name", "Claude Code"}}, true},
        {{{"match", "~/.a"}, {"name", " \t"}}, false},
        {{{"match", ""}, {"name", "A"}}, false},
        {{{"match", "~/.a/"}, {"name", "A"}}, false},
        {{{"match", "~/.a*"}, {"name", "A"}}, false},
        {{{"match", "a/b"}, {"name", "A"}}, false},
        {{{"match", "a"}, {"name", "A"}, {"app", "single"}}, false},
        {{{"match", "a"}, {"name", "A"}, {"iconApp", "com..b"}}, false},
        {{{"match", "a"}, {"name", "A"}, {"usedBy", Json::array()}}, false},
        {{{"match", "a"}, {"name", "A"}, {"usedBy", {"com.a", "com.b c"}}}, false},
    };
    for (const auto& [owner, isValid] : cases) {
        // The message ends with the match as written, so for an empty match it ends in a space.
        const std::string match = owner.at("match");
        EXPECT_EQ(load(Json::array({goodRule()}), Json::array({owner})), isValid ? "" : "bad owners entry " + match);
    }
}

TEST(RuleLoader, loadsTheFileThatComesWithTheApp) {
    const auto rules = RuleLoader::load();
    // The message is only built when the check fails, so error() isn't called on rules that
    // loaded.
    EXPECT_TRUE(rules) << rules.error().description();
}

} // namespace
} // namespace norvale
