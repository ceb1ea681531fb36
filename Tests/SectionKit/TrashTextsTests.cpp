/*
 * Compares the sentences about a put back and the names of removed files with the exact text
 * expected. The total is passed apart from the report, so two restored files read as "2 of 3" even
 * with no failure listed.
 */
#include <SectionKit/TrashTexts.h>

#include <gtest/gtest.h>

using namespace norvale;

TEST(TrashTextsTest, TellsHowAPutBackWent) {
    std::vector<TrashedItem> two(2);
    // In the last case "Gone." occurs twice and both count: three reasons, one shown, "and 2
    // more".
    struct {
        TrashNoun noun;
        TrashRestoreReport report;
        std::string text;
    } cases[] = {
        {TrashNoun::file, {.restored = two}, "Put back 2 of 3 files."},
        {TrashNoun::item, {.restored = two}, "Put back 2 of 3 items."},
        {TrashNoun::item, {.failed = {{"a", "busy"}}}, "Put back 0 of 3; 1 could not be moved (a: busy)."},
        {TrashNoun::item, {.blocked = {"Gone."}}, "Gone."},
        {TrashNoun::item, {.blocked = {"Gone.", "Taken.", "Gone."}}, "Gone. (and 2 more)"},
    };
    for (const auto& test : cases)
        EXPECT_EQ(TrashTexts::putBackOutcome(test.noun, test.report, 3), test.text);
}

TEST(TrashTextsTest, NamesTheFirstThreeFiles) {
    TrashRecord record;
    for (std::string name : {"a", "b", "c", "d", "e"}) {
        record.files.push_back({.original = "/Users/ann/" + name});
        // Exactly three names need no ending; with five, 5 - 3 gives "and 2 more".
        if (name == "c") EXPECT_EQ(TrashTexts::removedNames(record), "a, b, c");
    }
    EXPECT_EQ(TrashTexts::removedNames(record), "a, b, c and 2 more");
}
