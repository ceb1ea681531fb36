/*
 * Checks with tables of cases which app names are derived from a path, whether a running app is
 * taken for the owner of an item, and which name of an app is shown.
 */
#include <SafeDelete/RunningAppMatcher.h>

#include <gmock/gmock.h>
#include <gtest/gtest.h>

using namespace norvale;
using testing::ElementsAre;

TEST(RunningAppMatcher, candidateNames) {
    // Candidates come in lower case, the last folder before the one above it. A leading group. or
    // ABCDE12345. gives a second candidate without it. The ending -updater is dropped below
    // Application Support but kept directly in Library/Caches.
    const std::pair<const char*, std::vector<std::string>> cases[] = {
        {"/Users/u/Library/Caches/com.example.editor", {"com.example.editor"}},
        {"/Users/u/Library/Caches/Google/Chrome", {"chrome", "google"}},
        {"/Users/u/Library/Group Containers/group.com.example.app/Library/Caches",
         {"group.com.example.app", "com.example.app"}},
        {"/Users/u/Library/Containers/ABCDE12345.com.example.app/Data/Library/Caches",
         {"abcde12345.com.example.app", "com.example.app"}},
        {"/Users/u/Library/Application Support/Caches/notion-updater", {"notion"}},
        {"/Users/u/Library/Caches/notion-updater", {"notion-updater"}},
        {"/Users/u/Library/Caches", {"u"}},
        {"/Library/Caches", {}},
    };
    for (const auto& [path, names] : cases)
        EXPECT_EQ(RunningAppMatcher::candidateNames(path), names) << path;
}

TEST(RunningAppMatcher, findsTheOwner) {
    struct {
        const char* path;
        RunningAppInfo app;
        bool isOwner;
    } const cases[] = {
        {"/x/anything", {"COM.EXAMPLE.OWNER", {}}, true},
        {"/x/com.example.app.helper", {"com.example.app", {}}, true},
        {"/x/com.example.apple", {"com.example.app", {}}, false},
        {"/x/google", {std::nullopt, {"Google Chrome"}}, true},
        {"/x/google", {std::nullopt, {"Googler"}}, false},
    };
    for (const auto& [path, app, isOwner] : cases) {
        // The request names an owner itself, which is why /x/anything finds its app, whatever the
        // capitals. The other rows depend on the path, where com.example.app covers
        // com.example.app.helper but not com.example.apple.
        DeletionRequest request{.url = path, .root = "/", .ownerBundleIDs = {"com.example.Owner"}};
        EXPECT_EQ(RunningAppMatcher::runningApp(request, {{"other", {"Other"}}, app}).has_value(), isOwner) << path;
    }
}

TEST(RunningAppInfo, displayName) {
    EXPECT_EQ((RunningAppInfo{"com.example.tool", {"Safari", "Safari Web"}}.displayName()), "Safari");
    EXPECT_EQ((RunningAppInfo{"com.example.tool", {}}.displayName()), "com.example.tool");
    EXPECT_EQ(RunningAppInfo{}.displayName(), "An app");
}
