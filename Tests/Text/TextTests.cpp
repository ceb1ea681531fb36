/*
 * Pins the exact text that the formatting, sorting, searching and localizing functions give for
 * chosen inputs. The cases are mostly tables or single calls and don't depend on each other. The
 * plural test is the exception: it installs string tables that localized then reads, and has to
 * take them away again.
 */
#include <chrono>

#include <gtest/gtest.h>

#include <Text/Bytes.h>
#include <Text/Characters.h>
#include <Text/Compare.h>
#include <Text/Dates.h>
#include <Text/Lists.h>
#include <Text/Localized.h>
#include <Text/Numbers.h>
#include <Text/StringTables.h>

using namespace mac;

namespace {

TEST(Text, writesByteCounts) {
    // The file style counts in thousands and the memory style in 1,024s, so 999,499 bytes are 999
    // kB in one and 976 kB in the other. Rounding comes before the choice of unit: 999,500 would
    // round to 1,000 kB and so becomes 1 MB. Up to one decimal is kept for MB and two for GB,
    // without closing zeros.
    const struct {
        int64_t bytes;
        const char* file;
        const char* memory;
    } cases[] = {
        {0, "Zero kB", "Zero kB"},
        {1, "1 byte", "1 byte"},
        {512, "512 bytes", "512 bytes"},
        {999, "999 bytes", "999 bytes"},
        {1000, "1 kB", "1,000 bytes"},
        {999'499, "999 kB", "976 kB"},
        {999'500, "1 MB", "976 kB"},
        {1016 * 1024, "1 MB", "1,016 kB"},
        {1'100'000, "1.1 MB", "1 MB"},
        {999'949'999, "999.9 MB", "953.6 MB"},
        {999'950'000, "1 GB", "953.6 MB"},
        {16'000'000'000, "16 GB", "14.9 GB"},
        {17'179'869'184, "17.18 GB", "16 GB"},
        {INT64_MAX, "9.22 EB", "8 EB"},
        {-1500, "-2 kB", "-1 kB"},
    };
    for (const auto& [bytes, file, memory] : cases) {
        EXPECT_EQ(byteCount(bytes), file);
        EXPECT_EQ(byteCount(bytes, ByteStyle::memory), memory);
    }
}

TEST(Text, sortsLikeTheFinder) {
    const std::vector<std::string> sorted{"_a", "1", "2", "10", "a2", "A10", "a10b", "Éa", "eb", "z"};
    std::vector<std::string> names(sorted.rbegin(), sorted.rend());
    sortLikeFinder(names);
    EXPECT_EQ(names, sorted);
    // Each neighbour must be strictly smaller, which the sorted list alone wouldn't show if two
    // names compared as equal.
    for (size_t index = 1; index < sorted.size(); ++index)
        EXPECT_TRUE(compareLikeFinder(sorted[index - 1], sorted[index]) < 0) << sorted[index];
}

TEST(Text, findsWordsWhateverTheirCaseAndAccents) {
    EXPECT_TRUE(TextSearch("resume").isIn("Résumé 2024.pdf"));
    EXPECT_TRUE(TextSearch("É").isIn("resume"));
    EXPECT_TRUE(TextSearch("ÉSUM").isIn("Re\u0301sume\u0301"));
    EXPECT_TRUE(TextSearch("e › UBER UNS › 夏").isIn("Filme › Über uns › 夏休み"));
    EXPECT_FALSE(TextSearch("sumo").isIn("resume"));
    EXPECT_FALSE(TextSearch("").isIn("resume"));
    EXPECT_TRUE(equalIgnoringCase("Übung", "üBUNG"));
    EXPECT_FALSE(equalIgnoringCase("Übung", "Ubung"));
    EXPECT_EQ(lowercased("ÜBUNG A"), "übung a");
}

TEST(Text, fillsInSentences) {
    // An argument is put in as it stands: the %@ inside "100%@" isn't taken for another
    // placeholder.
    EXPECT_EQ(localized("Removed %lld items from %@", 5000, "100%@"), "Removed 5000 items from 100%@");
    EXPECT_EQ(localized("%2$@ of %1$@, 10%%, 5% off", std::string("a"), "b"), "b of a, 10%, 5% off");
    EXPECT_EQ(listed({}), "");
    EXPECT_EQ(listed({"A", "B"}), "A and B");
    EXPECT_EQ(listed({"A", "B", "C"}), "A, B, and C");
}

TEST(Text, countsInTheSingularAndThePlural) {
    // The English sentence is the key. The dots rule has no number of its own in its text; it
    // reuses argument 2, so the count of files also picks the ending. Argument 4 is a string, yet
    // "1" picks the singular and "1,001" the plural.
    setStringTables({.plurals = PropertyList::parse(R"({
        "%@: %lld files, %lld folders of %@ files" = {
            NSStringLocalizedFormatKey = "%1$@: %2$#@files@, %3$#@folders@ of %4$#@others@%2$#@dots@";
            files = { one = "%lld file"; other = "%lld files"; };
            folders = { one = "%lld folder"; other = "%lld folders"; };
            others = { one = "%@ file"; other = "%@ files"; };
            dots = { one = "."; other = "…"; };
        };
    })")
                                    .value()});
    auto sentence = [](int files, int folders, const std::string& others) {
        return localized("%@: %lld files, %lld folders of %@ files", "50%@", files, folders, others);
    };
    EXPECT_EQ(sentence(1, 2, "1"), "50%@: 1 file, 2 folders of 1 file.");
    EXPECT_EQ(sentence(0, 1, "1,001"), "50%@: 0 files, 1 folder of 1,001 files…");
    EXPECT_EQ(localized("%lld files", 1), "1 files") << "not in the table";
    // The tables are shared by the whole process, so a later test would otherwise still find them.
    setStringTables({});
}

TEST(Text, writesNumbersAndDates) {
    EXPECT_EQ(grouped(-1234567), "-1,234,567");
    EXPECT_EQ(decimal(1234.50, 2), "1,234.5");
    // What rounds to zero loses its minus sign.
    EXPECT_EQ(decimal(-0.001, 2), "0");
    EXPECT_EQ(percent(0.0425, 1), "4.2%");
    EXPECT_EQ(percent(1), "100%");
    const Date date = decodeDate("2026-01-31T00:05:09Z").value();
    EXPECT_EQ(shortDate(date, TimeZone::utc), "Jan 31, 2026");
    EXPECT_EQ(shortDateAndTime(date, TimeZone::utc), "Jan 31, 2026 at 12:05 AM");
    EXPECT_EQ(shortDateAndSeconds(date + std::chrono::hours(12), TimeZone::utc), "Jan 31, 2026 at 12:05:09 PM");
}

TEST(Text, countsCharactersAsPeopleDo) {
    // An e with a combining accent is one character, and so is a flag made of two code points.
    // With the a that makes 3.
    EXPECT_EQ(characterCount("e\u0301🇩🇪a"), 3u);
    EXPECT_EQ(firstCharacters("e\u0301🇩🇪a", 2), "e\u0301🇩🇪");
    EXPECT_EQ(trimmed("\u00A0\t a b \r\n"), "a b");
    EXPECT_EQ(trimmed(" a \n ", Blanks::spaces), "a \n");
    // Each kind of blank trims its own set: here the direction mark and the control character go,
    // but the space between them and the word stays.
    EXPECT_EQ(trimmed("\u200E Mail\x01", Blanks::controlCharacters), " Mail");
    EXPECT_EQ(characterCount("a\xFF"), 2u);
}

} // namespace
