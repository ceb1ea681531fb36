/*
 * Estimates text widths from rough letter classes and divides a page among a table's columns in
 * two rounds. The first gives room for each column's longest word, the second spreads what is left
 * over the columns whose longest line doesn't fit yet. Both use the same fair division, which
 * hands out no more than the room it is given.
 */
#include "ColumnWidths.h"

#include <algorithm>
#include <numeric>

#include <Data/Utf8.h>

namespace norvale {
namespace {

constexpr double fontSize = 10, cellPadding = 7, boldFactor = 1.08;

/// In parts of the font size, and rather too much than too little.
double letterWidth(char32_t letter) {
    constexpr std::u32string_view narrow = U" !'()*,-./:;I[]fijlrt|", wide = U"%@MWmw";
    if (letter >= 0x1100) return 1;
    if (narrow.contains(letter)) return 0.34;
    if (wide.contains(letter)) return 0.96;
    return letter >= 'A' && letter <= 'Z' ? 0.75 : 0.57;
}

/// What a column needs for its longest word, and for its longest line.
struct Need {
    double word = 0, line = 0;

    void add(const std::string& text, double factor) {
        double inWord = 0, inLine = 0;
        for (char32_t letter : mac::codePoints(text)) {
            double width = letterWidth(letter) * fontSize * factor;
            inLine = letter == '\n' ? 0 : inLine + width;
            inWord = letter == '\n' || letter == ' ' ? 0 : inWord + width;
            word = std::max(word, inWord + cellPadding);
            line = std::max(line, inLine + cellPadding);
        }
    }
};

/// Everybody gets what they want, or as much as the others who want more.
std::vector<double> shared(double room, const std::vector<double>& wishes) {
    std::vector<std::size_t> order(wishes.size());
    std::iota(order.begin(), order.end(), 0);
    std::ranges::sort(order, {}, [&](std::size_t i) { return wishes[i]; });
    std::vector<double> shares(wishes.size());
    // The smallest wish comes first, so what a modest column leaves over raises the even share of
    // those after it. Room 100 and wishes of 20, 50 and 60 give 20, 40 and 40.
    for (std::size_t done = 0; done < order.size(); ++done) {
        double& share = shares[order[done]];
        share = std::min(wishes[order[done]], room / double(order.size() - done));
        room -= share;
    }
    return shares;
}

} // namespace

std::vector<double> columnWidths(const ExportTable& table, double pageWidth) {
    std::vector<Need> needs(std::max<std::size_t>(table.columns.size(), 1));
    auto add = [&](const std::vector<std::string>& cells, double factor) {
        // A row may have more cells than the heading. The list grows with it, because rtfRow()
        // looks up a width for each cell.
        if (cells.size() > needs.size()) needs.resize(cells.size());
        for (std::size_t column = 0; column < cells.size(); ++column)
            needs[column].add(cells[column], factor);
    };
    add(table.columns, boldFactor);
    for (const auto& row : table.rows)
        add(row, 1);

    std::vector<double> words, rests;
    // A column without text still asks for 14 points, twice the padding.
    for (const Need& need : needs)
        words.push_back(std::max(need.word, 2 * cellPadding));
    auto widths = shared(pageWidth, words);
    // Only the part of the longest line that the first round left uncovered is asked for; a column
    // that already fits asks for nothing.
    for (std::size_t column = 0; column < needs.size(); ++column)
        rests.push_back(std::max(0.0, needs[column].line - widths[column]));
    auto more = shared(pageWidth - std::reduce(widths.begin(), widths.end()), rests);
    std::ranges::transform(widths, more, widths.begin(), std::plus{});
    return widths;
}

} // namespace norvale
