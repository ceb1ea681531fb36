#include <LaunchdKit/LaunchdStopper.h>

#include <gmock/gmock.h>

namespace norvale {
namespace {

using Result = LaunchdActionResult;
using Query = LaunchdQuery;

constexpr auto domain = LaunchdDomain::user(501);

/// Answers the queries in turn and notes what was done.
struct ScriptedLaunchd : LaunchdControlling {
    std::vector<Query> answers;
    std::optional<std::string> error;
    std::string done;

    ScriptedLaunchd(std::vector<Query> queryAnswers, std::optional<std::string> actionError = {}) :
        answers(std::move(queryAnswers)), error(std::move(actionError)) {}

    Query query(const std::string&, LaunchdDomain) override {
        done += "query ";
        auto answer = answers.at(0);
        answers.erase(answers.begin());
        return answer;
    }
    std::optional<std::string> bootout(const std::string& label, LaunchdDomain) override {
        done += "bootout " + label + " ";
        return error;
    }
    std::optional<std::string> bootstrap(const std::string& plist, LaunchdDomain) override {
        done += "bootstrap " + plist + " ";
        return error;
    }
};

const Query ours = Query::loaded({"/agents/a.plist", "org.example", 12});

TEST(LaunchdStopper, Stops) {
    const auto file = LaunchdOwnership::plistFile("/agents/a.plist");
    const std::string all = "query bootout a query ";
    struct {
        const char* label;
        LaunchdOwnership owner;
        std::vector<Query> answers;
        std::optional<std::string> error;
        Result result;
        std::string done;
    } cases[] = {
        {"com.apple.a", file, {}, {}, Result::refused("protected label"), ""},
        {"a", file, {Query::notLoaded()}, {}, Result::unchanged(), "query "},
        {"a", file, {Query::unknown("why")}, {}, Result::failed("why"), "query "},
        {"a", LaunchdOwnership::plistFile("/b"), {ours}, {}, Result::notOurs("loaded from /agents/a.plist"), "query "},
        {"a", file, {ours, Query::notLoaded()}, {}, Result::done(), all},
        {"a", file, {ours, Query::notLoaded()}, "exit 5", Result::done(), all},
        {"a", file, {ours, ours}, {}, Result::failed("still loaded"), all},
        {"a", file, {ours, ours}, "exit 5", Result::failed("exit 5"), all},
        {"a", file, {ours, Query::unknown("why")}, {}, Result::failed("why"), all},
    };
    for (const auto& [label, owner, answers, error, result, done] : cases) {
        ScriptedLaunchd launchd(answers, error);
        EXPECT_EQ(LaunchdStopper::stop(label, domain, owner, launchd), result) << result.summary();
        EXPECT_EQ(launchd.done, done) << result.summary();
    }
}

TEST(LaunchdStopper, Starts) {
    const std::string all = "query bootstrap /a.plist query ";
    struct {
        std::vector<Query> answers;
        std::optional<std::string> error;
        Result result;
        std::string done;
    } cases[] = {
        {{ours}, {}, Result::unchanged(), "query "},
        {{Query::unknown("why")}, {}, Result::failed("why"), "query "},
        {{Query::notLoaded(), ours}, {}, Result::done(), all},
        {{Query::notLoaded(), Query::notLoaded()}, {}, Result::failed("not loaded"), all},
        {{Query::notLoaded(), Query::unknown("why")}, "exit 5", Result::failed("exit 5"), all},
    };
    for (const auto& [answers, error, result, done] : cases) {
        ScriptedLaunchd launchd(answers, error);
        EXPECT_EQ(LaunchdStopper::start("a", "/a.plist", domain, launchd), result) << result.summary();
        EXPECT_EQ(launchd.done, done);
    }
}

TEST(LaunchdOwnership, NamesTheOtherOwner) {
    auto file = LaunchdOwnership::plistFile("/a");
    auto bundle = LaunchdOwnership::parentBundle("com.example.app");
    EXPECT_EQ(file.mismatch({"/a", {}, {}}), std::nullopt);
    EXPECT_EQ(file.mismatch({"/A", {}, {}}), "loaded from /A");
    EXPECT_EQ(file.mismatch({{}, "org.other", {}}), "loaded from org.other");
    EXPECT_EQ(file.mismatch({}), "loaded from elsewhere");
    EXPECT_EQ(bundle.mismatch({"/a", "com.Example.App", {}}), std::nullopt);
    EXPECT_EQ(bundle.mismatch({"/a", "org.other", {}}), "set up by org.other");
    EXPECT_EQ(bundle.mismatch({"/a", {}, {}}), "set up by /a");
    EXPECT_EQ(bundle.mismatch({}), "set up by something else");
}

} // namespace
} // namespace norvale
