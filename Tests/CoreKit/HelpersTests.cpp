/*
 * Checks three helpers that need no files or set-up: the bundle an executable lies in, the address
 * of a page on the site, and the figures in log lines. Each is a plain call compared with a fixed
 * answer.
 */
#include <CoreKit/AppBundlePath.h>
#include <CoreKit/LogFormat.h>
#include <CoreKit/SitePages.h>

#include <gmock/gmock.h>

namespace norvale {
namespace {

TEST(AppBundlePath, IsTheOutermostApp) {
    struct {
        const char* executable;
        std::optional<std::string> bundle;
    } cases[] = {
        {"/Applications/Example.app/Contents/MacOS/Example", "/Applications/Example.app"},
        {"/Applications/A.app/Contents/Library/B.app/Contents/MacOS/B", "/Applications/A.app"},
        {"/usr/bin/example", std::nullopt},
        {"/Applications/Example.APP/Contents/MacOS/Example", std::nullopt},
        {"/Applications/Example.app", "/Applications/Example.app"},
        {"", std::nullopt},
    };
    // The path is printed on failure, as the cases share this one line.
    for (const auto& [executable, bundle] : cases)
        EXPECT_EQ(AppBundlePath::bundlePath(executable), bundle) << executable;
}

TEST(SitePages, LieInTheFolderOfTheLanguage) {
    auto english = SitePages::url("help/scan/");
    ASSERT_TRUE(english);
    EXPECT_THAT(*english, testing::AllOf(testing::StartsWith("https://"), testing::EndsWith("/help/scan/")));
    EXPECT_EQ(SitePages::url("help/scan/", "en"), english);

    // Cutting the page off leaves the root of the site, so the expected addresses below need not
    // repeat the host. English pages lie directly in it.
    auto site = english->substr(0, english->size() - std::string_view("help/scan/").size());
    struct {
        const char* language;
        const char* folder;
    } cases[] = {{"en-GB", "en-GB"}, {"es-MX", "es-419"}, {"es-US", "es-419"}, {"fr-CA", "fr"}, {"fr", "fr"}};
    // es-MX and es-US share the folder es-419, and fr-CA falls back to fr, while en-GB has a
    // folder of its own.
    for (auto [language, folder] : cases)
        EXPECT_EQ(SitePages::url("a/", language), site + folder + "/a/");
    // A space cannot stand in an address, so there is no value.
    EXPECT_EQ(SitePages::url("two words"), std::nullopt);
}

TEST(LogFormat, ShowsFigures) {
    EXPECT_EQ(LogFormat::duration(std::chrono::milliseconds(1500)), "1.50s");
    EXPECT_EQ(LogFormat::bytes(0), "Zero kB");
}

} // namespace
} // namespace norvale
