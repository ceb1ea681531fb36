/*
 * Parses the help text from the sources once per edition and compares its topics with the sections
 * which that edition shows, followed by four general topics.
 */
#include <AppShell/AppSection.h>
#include <HelpUI/HelpParser.h>

#include <gtest/gtest.h>

#include <fstream>

namespace norvale {
namespace {

TEST(AppSection, TheHelpHasATopicForEachAndThenTheGeneralOnes) {
    std::ifstream file(NORVALE_SOURCES "/HelpUI/Resources/Help.md");
    const std::string text(std::istreambuf_iterator<char>(file), {});
    for (const Edition edition : {Edition::direct, Edition::appStore}) {
        std::vector<std::string> expected, found;
        for (const AppSection section : visibleSections(edition == Edition::direct))
            expected.emplace_back(factsOf(section).helpTopicID);
        expected.insert(expected.end(), {"permissions", "basics", "size", "questions"});

        const auto help = HelpParser::parse(text, edition);
        ASSERT_TRUE(help) << help.error();
        for (const HelpTopic& topic : help->topics)
            found.push_back(topic.id);
        // Whole vectors are compared, so a topic that is missing, doubled or in another place
        // fails as well.
        EXPECT_EQ(found, expected);
    }
}

} // namespace
} // namespace norvale
