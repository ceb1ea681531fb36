/*
 * Checks how the help text is read into an introduction and topics, which parts each edition gets,
 * and which message names the first mistake. Parsing takes a text and an edition and returns
 * either a document or an error text. The last test reads the real English help, so a mistake made
 * there fails here too.
 */
#include <HelpUI/HelpParser.h>

#include <gmock/gmock.h>

namespace norvale {
namespace {

using testing::ElementsAre;
using Kind = HelpBlock::Kind;

TEST(HelpParser, ReadsWhatTheEditionShows) {
    constexpr std::string_view text = R"(<!-- For writers.
::: not a block here -->
# Help
Welcome,
dear reader.
- A bullet
  that goes on
---
## Basics {#basics}
Only on the web site.
### In short
First line
:::website
second line.
:::
:::appstore
other line.
:::

- **Bold**

### More
Only on the web site, too.
### In short
Last.
)";
    // Of a topic only the parts under "In short" are kept, and a second such part adds to the
    // first. Lines of one paragraph are joined by spaces, and a ::: block for the edition does not
    // break the paragraph.
    auto document = HelpParser::parse(text, Edition::direct);
    ASSERT_TRUE(document) << document.error();
    EXPECT_THAT(document->intro, ElementsAre(HelpBlock{Kind::paragraph, "Welcome, dear reader."},
                                             HelpBlock{Kind::bullet, "A bullet that goes on"}));
    ASSERT_EQ(document->topics.size(), 1u);
    EXPECT_EQ(document->topics[0].title, "Basics");
    EXPECT_THAT(document->topics[0].blocks,
                ElementsAre(HelpBlock{Kind::paragraph, "First line second line."}, HelpBlock{Kind::bullet, "**Bold**"},
                            HelpBlock{Kind::paragraph, "Last."}));
    EXPECT_EQ(HelpParser::parse(text, Edition::appStore)->topics[0].blocks[0].text, "First line other line.");
}

TEST(HelpParser, NamesTheFirstMistake) {
    const std::pair<const char*, const char*> cases[] = {
        {"<!--\n-->\n\n::: website", "unknown block ::: website at line 4"},
        {":::website\n:::appstore", "block inside block at line 2"},
        {"text\n:::", "::: without an open block at line 2"},
        {":::website\n<!-- ", "a comment is not closed"},
        {":::website", "a block is not closed"},
        {"## A {#a} {#B}", "topic \"A {#a} {#B}\" has no {#id}"},
        {"## A {#a}\n### More\ntext", "topic a has no In short"},
        {"## A {#a}\n### In short\n1\n## B {#a}\n### In short\n2", "topic id a is used twice"},
    };
    for (auto [text, error] : cases) {
        auto document = HelpParser::parse(text, Edition::direct);
        EXPECT_EQ(document ? "no error" : document.error(), error) << text;
    }
}

TEST(HelpParser, ReadsTheAppsOwnHelp) {
    for (Edition edition : {Edition::direct, Edition::appStore}) {
        const auto document = HelpParser::load("en", edition);
        ASSERT_TRUE(document) << document.error();
        // The topic must be there in the direct edition and absent from the app store's.
        EXPECT_EQ(document->topic("maintenance") != nullptr, edition == Edition::direct);
    }
}

} // namespace
} // namespace norvale
