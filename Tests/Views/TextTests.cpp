/*
 * Checks inline Markdown, text layout, the symbol table and animation curves by calling them
 * directly, without a screen. The layout tests pass a TextRequest to TextBlock::make and read back
 * its text, size, lines or areas. Some feed a measured width into a second layout, so that the
 * expectation follows the font's real measurements. One symbol test also reads the source tree
 * from disk while it runs.
 */
#include <filesystem>
#include <fstream>
#include <regex>

#include <gtest/gtest.h>

#include <Views/Animation.h>
#include <Views/Symbol.h>
#include <Views/SymbolTable.h>
#include <Views/Text.h>
#include <Views/TextBlock.h>

using namespace mac;

TEST(Markdown, ReadsMarksWithinALine) {
    // Flattens the runs into one string, so that a case can be compared at a glance. Marks come in
    // the fixed order b, i, c, then the link in brackets: bold italic "b" becomes "<bi:b>". Each
    // styled run gets its own brackets, which also shows where the parser splits; a split between
    // two plain runs would not show.
    auto describe = [](const std::string& source) {
        std::string result;
        for (auto& run : parseInlineMarkdown(source)) {
            std::string look = run.isBold ? "b" : "";
            if (run.isItalic) look += "i";
            if (run.isCode) look += "c";
            if (!run.link.empty()) look += "(" + run.link + ")";
            result += look.empty() ? run.text : "<" + look + ":" + run.text + ">";
        }
        return result;
    };
    const std::pair<const char*, const char*> cases[] = {
        {"plain", "plain"},
        {"a **bold** b", "a <b:bold> b"},
        {"*it* and `c*d`", "<i:it> and <c:c*d>"},
        {"**a *b***", "<b:a ><bi:b>"},
        {"see [Help **now**](https://x.y)", "see <(https://x.y):Help ><b(https://x.y):now>"},
        {"2 * 3 * 4", "2 * 3 * 4"},
        {"snake_case_name", "snake_case_name"},
        {"open ** end", "open ** end"},
        {"\\*not\\*", "*not*"},
    };
    for (auto& [source, expected] : cases)
        EXPECT_EQ(describe(source), expected) << source;
}

TEST(Text, KeepsAsMuchOfALongNameAsFits) {
    constexpr double room = 140;
    for (const char* name : {"Protocol of the meeting in the harbour.pdf", "פרוטוקול הישיבה האחרונה של הוועדה.pdf",
                             "محضر الاجتماع الأخير للجنة الميناء.pdf", "2024 דוח שנתי, final version, סופי.docx",
                             "港の会議の議事録、最終版、二〇二四年.pdf"})
        for (auto mode : {Truncation::tail, Truncation::middle, Truncation::head}) {
            TextRequest request{
                .runs = {{.text = name}}, .width = room, .lineLimit = 1, .truncation = mode, .isSelectable = true};
            auto shown = TextBlock::make(request);
            auto whole = QString::fromUtf8(name);
            // U+2026 is the ellipsis. It must occur exactly once, leaving the kept start and the
            // kept end of the name. QString holds characters in reading order, so this works for
            // right-to-left names as well.
            auto parts = shown->text.split(QChar(0x2026));
            ASSERT_EQ(parts.size(), 2) << name;
            EXPECT_TRUE(whole.startsWith(parts[0]) && whole.endsWith(parts[1])) << shown->text.toStdString();
            EXPECT_EQ(parts[0].isEmpty(), mode == Truncation::head) << name;
            EXPECT_EQ(parts[1].isEmpty(), mode == Truncation::tail) << name;
            EXPECT_LE(shown->size.width, room + 0.5) << name;
            // The cut text must fill at least 115 of the 140, so dropping far more of the name
            // than needed fails too.
            EXPECT_GE(shown->size.width, room - 25) << shown->text.toStdString();
        }
}

TEST(Text, BreaksTheSameWayInItsOwnWidth) {
    for (const char* text : {"Protocol of the meeting in the final harbour", "محضر الاجتماع الأخير للجنة الميناء",
                             "बंदरगाह की बैठक का कार्यवृत्त.pdf"}) {
        auto wrapped = TextBlock::make({.runs = {{.text = text}}, .width = 150});
        // Laying the text out again in exactly the width it reported must not push a word onto a
        // third line.
        EXPECT_EQ(TextBlock::make({.runs = {{.text = text}}, .width = wrapped->size.width})->lineCount, 2) << text;
    }
    const TextRequest sentence{
        .runs = {{.text = "Just before an item is removed, Norvale checks it again. Items that have "
                          "changed since the scan, or that macOS needs, are left alone."}},
        .font = Font::system(15)};
    // Tries 600 widths, from 200 to 499.5, so that the lines end at many fractional positions. A
    // reported width that is slightly too small would add a line at some of them.
    for (double width = 200; width < 500; width += 0.5) {
        TextRequest request = sentence;
        request.width = width;
        const auto wrapped = TextBlock::make(request);
        request.width = wrapped->size.width;
        EXPECT_EQ(TextBlock::make(request)->lineCount, wrapped->lineCount) << width;
    }
}

TEST(Text, TheFirstSlashOfAPathStaysWithIt) {
    const std::string before = "Their files in ";
    const auto lineEnd = [&](const std::string& text, double width) {
        const auto block = TextBlock::make({.runs = {{.text = text}}, .width = width, .isSelectable = true});
        return block->lines.at(1).start;
    };
    // Room for the words and the slash but not for "Library", so a break right after the slash
    // would fit and has to be refused.
    const double room = TextBlock::make({.runs = {{.text = before + "/"}}})->size.width + 1;
    EXPECT_EQ(lineEnd(before + "/Library", room), int(before.size()));
    // The same number means something else here. Without the space, index 14 is the slash and 15
    // is the "L": a slash that follows a word stays at the end of that word's line.
    EXPECT_EQ(lineEnd("Their files in/Library", room), int(before.size()));
}

TEST(Text, SelectionCoversDigitsOfEqualWidth) {
    Font font = Font::system(13);
    font.hasMonospacedDigits = true;
    const auto selected = [&](const char* text, int from, int to) {
        const auto block = TextBlock::make({.runs = {{.text = text}}, .font = font, .isSelectable = true});
        return block->areas(from, to).front();
    };
    // In proportional digits a 1 is often narrower than a 0. Both the whole width and the place of
    // the third digit must agree, so the selected areas have to follow the monospaced layout.
    EXPECT_NEAR(selected("1111", 0, 4).width, selected("0000", 0, 4).width, 0.01);
    EXPECT_NEAR(selected("1111", 2, 3).x, selected("0000", 2, 3).x, 0.01);
}

TEST(Symbols, TableIsSorted) { EXPECT_TRUE(std::ranges::is_sorted(symbolTable, {}, &SymbolEntry::name)); }

TEST(Symbols, AllInUseHaveAGlyph) {
    // Finds "symbol" or "Symbol", then at most 30 characters without a quote or semicolon, then a
    // quoted name of lower-case letters, digits and dots. The optional second group takes the
    // other branch of a conditional, as in symbol(on ? "a.b" : "c").
    const std::regex use("[sS]ymbol[^\";]{0,30}\"([a-z0-9.]+)\"(?: : \"([a-z0-9.]+)\")?");
    int count = 0;
    for (auto& entry : std::filesystem::recursive_directory_iterator(NORVALE_SOURCES)) {
        if (entry.path().extension() != ".cpp" && entry.path().extension() != ".h") continue;
        std::ifstream file(entry.path());
        std::string text(std::istreambuf_iterator<char>(file), {});
        for (std::sregex_iterator match(text.begin(), text.end(), use), end; match != end; ++match)
            for (std::size_t i = 1; i <= 2; ++i) {
                std::string name = (*match)[i];
                if (!name.empty()) EXPECT_TRUE(hasSymbol(name)) << name << " in " << entry.path();
                ++count;
            }
    }
    // Each match adds 2, for both groups, so this takes at least 11 matches. It keeps the test
    // from passing when the pattern no longer finds anything.
    EXPECT_GT(count, 20);
}

TEST(Animation, CurvesStartAndEndWhereTheyShould) {
    for (auto animation :
         {Animation::linear(1), Animation::easeOut(0.12), Animation::easeInOut(0.5), Animation::spring(0.3, 0.75)}) {
        EXPECT_NEAR(animation.progress(0), 0, 1e-6);
        // Long after the end the value must be exactly 1, not merely close to it, even for the
        // spring.
        EXPECT_EQ(animation.progress(10), 1);
        EXPECT_TRUE(animation.isOver(10));
        double soon = animation.duration * 0.4;
        EXPECT_GT(animation.progress(soon), 0.1);
    }
    // After seven whole passes, a quarter of the eighth gives 0.25. If every second pass ran
    // backwards, the eighth would give 0.75.
    EXPECT_NEAR(Animation::linear(1.1).repeatForever(false).progress(1.1 * 7.25), 0.25, 1e-9);
}
