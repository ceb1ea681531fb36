/*
 * Gathers the string literals of the program's .cpp files and compares them with the table of
 * singular forms in both directions.
 */
#include <Files/PropertyListFile.h>

#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>
#include <regex>

namespace {

/// Every text in the program, whole also where it is written on several lines.
std::set<std::string> textsInSources() {
    // A seam is a closing quote, a line break and the next opening quote; without it, a text split
    // over two lines becomes one literal. Escapes stay as they are written in the source.
    const std::regex seam("\"\\s*\n\\s*\""), text("\"((?:[^\"\\\\\n]|\\\\.)*)\"");
    std::set<std::string> texts;
    for (const auto& entry : std::filesystem::recursive_directory_iterator(NORVALE_SOURCES)) {
        if (entry.path().extension() != ".cpp") continue;
        std::ifstream file(entry.path());
        const std::string source = std::regex_replace(std::string(std::istreambuf_iterator<char>(file), {}), seam, "");
        for (std::sregex_iterator match(source.begin(), source.end(), text), end; match != end; ++match)
            texts.insert((*match)[1]);
    }
    return texts;
}

TEST(Sentences, HaveASingularForWhatTheyCount) {
    const auto table = mac::readPropertyList(NORVALE_SOURCES "/Norvale/Resources/en.lproj/Localizable.stringsdict");
    const auto texts = textsInSources();
    // A count, up to two words and a word ending in s, as in "%lld old log files".
    const std::regex counted("(%lld|%@ of %@) ([A-Za-z]+ ){0,2}[A-Za-z]+s\\b");
    for (const std::string& text : texts)
        if (std::regex_search(text, counted)) EXPECT_TRUE(table.find(text)) << text << " has no singular";
    for (const auto& [key, forms] : *table.dictionary())
        EXPECT_TRUE(texts.contains(key)) << key << " is in the table, but nowhere in the program";
    // An empty or very short table would pass the loop above with little or nothing checked.
    EXPECT_GT(table.dictionary()->size(), 80u);
}

} // namespace
