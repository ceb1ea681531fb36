/*
 * Checks that a page's address holds the folder of its language, with English at the root of the
 * site.
 */
#include <CoreKit/SitePages.h>

#include <gmock/gmock.h>

namespace norvale {
namespace {

TEST(SitePages, LieInTheFolderOfTheLanguage) {
    auto english = SitePages::url("help/scan/");
    ASSERT_TRUE(english);
    EXPECT_THAT(*english, testing::AllOf(testing::StartsWith("https://"), testing::EndsWith("/help/scan/")));
    EXPECT_EQ(SitePages::url("help/scan/", "en"), english);

    // What is left is the address up to the page, so the expected ones follow without naming the
    // host.
    auto site = english->substr(0, english->size() - std::string_view("help/scan/").size());
    struct {
        const char* language;
        const char* folder;
    } cases[] = {{"en-GB", "en-GB"}, {"es-MX", "es-419"}, {"es-US", "es-419"}, {"fr-CA", "fr"}, {"fr", "fr"}};
    // Regions may share a folder: es-MX gives es-419/a/.
    for (auto [language, folder] : cases)
        EXPECT_EQ(SitePages::url("a/", language), site + folder + "/a/");
    EXPECT_EQ(SitePages::url("two words"), std::nullopt);
}

} // namespace
} // namespace norvale
