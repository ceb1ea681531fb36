/*
 * Turns marked text into a flat list of styled runs in reading order. One parser walks the byte
 * offsets of the source, gathers unmarked characters and hands them on as a run where the style
 * changes. What stands between two marks is parsed again with the style changed, so nested marks
 * add up; the inside of code is taken as it is.
 */
#include "Text.h"

namespace mac {
namespace {

/// Reads marks from left to right; a mark without its partner stays as it is written.
struct Parser {
    const std::string& source;
    std::vector<TextRun> runs;

    void add(std::string text, const TextRun& style) {
        if (text.empty()) return;
        TextRun run = style;
        run.text = std::move(text);
        runs.push_back(std::move(run));
    }

    void parse(std::size_t from, std::size_t to, const TextRun& style) {
        std::string plain;
        // The plain text so far must go out before the nested part, or the runs would be out of
        // order; the exchange leaves the buffer empty for what follows.
        auto styled = [&](std::size_t begin, std::size_t end, auto change) {
            add(std::exchange(plain, {}), style);
            TextRun inner = style;
            change(inner);
            parse(begin, end, inner);
        };
        for (std::size_t i = from; i < to;) {
            char c = source[i];
            // ispunct takes no negative values, and bytes of UTF-8 letters may be negative as
            // char, hence the cast.
            if (c == '\\' && i + 1 < to && ispunct(static_cast<unsigned char>(source[i + 1]))) {
                plain += source[i + 1];
                i += 2;
            } else if (auto end = find("`", i + 1, to); c == '`' && end) {
                add(std::exchange(plain, {}), style);
                TextRun code = style;
                code.isCode = true;
                add(source.substr(i + 1, *end - i - 1), code);
                i = *end + 1;
            } else if (c == '[' && find("](", i + 1, to)) {
                auto middle = *find("](", i + 1, to);
                auto close = find(")", middle + 2, to);
                if (!close) {
                    plain += source[i++];
                    continue;
                }
                auto link = source.substr(middle + 2, *close - middle - 2);
                styled(i + 1, middle, [&](TextRun& run) { run.link = link; });
                i = *close + 1;
            } else if (c == '*' || c == '_') {
                // In "***a***" the mark is "**"; the first "**" found after it is at 4 and moves
                // on to 5, so "*a*" remains inside and becomes italic as well as bold.
                std::string mark(i + 1 < to && source[i + 1] == c ? 2 : 1, c);
                auto close = find(mark, i + mark.size(), to);
                // Of several closing marks in a row the outer ones are last.
                while (close && *close + mark.size() < to && source[*close + mark.size()] == c)
                    ++*close;
                // A mark before a space opens nothing, so "2 * 3 * 4" keeps its stars.
                bool opens = i + mark.size() < to && !isspace(static_cast<unsigned char>(source[i + mark.size()]));
                // Underscores inside words are part of names.
                if (c == '_' && i > from && isalnum(static_cast<unsigned char>(source[i - 1]))) opens = false;
                if (!close || !opens || *close == i + mark.size()) {
                    plain += mark;
                    i += mark.size();
                    continue;
                }
                styled(i + mark.size(), *close,
                       [&](TextRun& run) { (mark.size() == 2 ? run.isBold : run.isItalic) = true; });
                i = *close + mark.size();
            } else {
                plain += source[i++];
            }
        }
        add(std::move(plain), style);
    }

    std::optional<std::size_t> find(const char* mark, std::size_t from, std::size_t to) const {
        return find(std::string(mark), from, to);
    }
    std::optional<std::size_t> find(const std::string& mark, std::size_t from, std::size_t to) const {
        auto place = source.find(mark, from);
        // The whole mark has to end by `to`, so a nested part can't be closed by a mark outside
        // it.
        if (place == std::string::npos || place + mark.size() > to) return std::nullopt;
        return place;
    }
};

} // namespace

std::vector<TextRun> parseInlineMarkdown(const std::string& source) {
    Parser parser{source, {}};
    parser.parse(0, source.size(), {});
    return std::move(parser.runs);
}

} // namespace mac
