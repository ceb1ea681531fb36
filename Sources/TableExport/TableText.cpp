/*
 * Writes a table as CSV or RTF text and formats single cells such as dates and yes or no. In both
 * formats a table goes out row by row, heading first, and each cell passes through one escaping
 * function, csvField() or rtfText(). RTF also needs the column widths, which are computed once for
 * the whole table before the first row.
 */
#include "TableText.h"

#include <cmath>
#include <utility>

#include <fmt/format.h>

#include <Data/Utf8.h>
#include <Text/Localized.h>

#include "ColumnWidths.h"
#include "XLSXWriter.h"

namespace norvale {

std::string bytesColumn(const std::string& title) { return mac::localized(title) + " (bytes)"; }

std::string dateCell(mac::Date date, mac::TimeZone zone) { return mac::dayText(date, zone); }

std::string dateTimeCell(mac::Date date, mac::TimeZone zone, bool withSeconds) {
    auto text = mac::dayAndMinuteText(date, zone);
    return withSeconds ? text + fmt::format(":{:02}", mac::calendarTime(date, zone).second) : text;
}

std::string yesNoCell(bool value) { return mac::localized(value ? "Yes" : "No"); }

/// A spreadsheet runs such a text, and any program can name a login item so.
static bool beginsLikeAFormula(const std::string& text) {
    // Whole numbers such as -5 stay as they are; -5.5 counts as a formula, because isNumber()
    // takes no decimal point.
    return !text.empty() && std::string_view("=+-@\t").contains(text.front()) && !XLSXWriter::isNumber(text);
}

static std::string csvField(std::string text) {
    // The apostrophe goes in before the check for quoting, so that it lands inside the quotes:
    // =A1,B1 becomes "'=A1,B1".
    if (beginsLikeAFormula(text)) text.insert(0, "'");
    if (text.find_first_of(",\"\r\n") == std::string::npos) return text;
    std::string quoted = "\"";
    for (char letter : text) {
        if (letter == '"') quoted += '"';
        quoted += letter;
    }
    return quoted + '"';
}

static void appendCSVLine(std::string& text, const std::vector<std::string>& fields) {
    for (bool isFirst = true; const auto& field : fields) {
        if (!std::exchange(isFirst, false)) text += ',';
        text += csvField(field);
    }
    text += "\r\n";
}

std::string csvText(const ExportTable& table) {
    std::string text;
    appendCSVLine(text, table.columns);
    for (const auto& row : table.rows)
        appendCSVLine(text, row);
    return text;
}

std::string csvData(const ExportTable& table) { return "\xEF\xBB\xBF" + mac::repairText(csvText(table)); }

static std::string rtfText(const std::string& text) {
    std::string escaped;
    for (char32_t scalar : mac::codePoints(text)) {
        // These three characters carry RTF's own syntax and would open or close groups or start a
        // command if they were not escaped.
        if (scalar == '\\' || scalar == '{' || scalar == '}') {
            escaped += {'\\', static_cast<char>(scalar)};
        } else if (scalar == '\n') {
            escaped += "\\line ";
        } else if (scalar == '\t') {
            escaped += "\\tab ";
        } else if (scalar < 0x20) {
            // Other control characters are dropped. That includes the carriage return, so a CR LF
            // pair gives one line break.
            continue;
        } else if (scalar < 0x80) {
            escaped += static_cast<char>(scalar);
        } else if (scalar < 0x10000) {
            escaped += fmt::format("\\u{}?", static_cast<int16_t>(scalar));
        } else {
            // Beyond 16 bits a character becomes a surrogate pair: U+1F600 leaves 0xF600, which
            // gives 0xD83D and 0xDE00, written as -10179 and -8704.
            auto rest = scalar - 0x10000;
            escaped += fmt::format("\\u{}?\\u{}?", static_cast<int16_t>(0xD800 + (rest >> 10)),
                                   static_cast<int16_t>(0xDC00 + (rest & 0x3FF)));
        }
    }
    return escaped;
}

// Half a point of gray on every side and three points of space inside.
static std::string rtfRow(const std::vector<std::string>& cells, const std::vector<double>& widths, bool isHeader) {
    if (cells.empty()) return {};
    std::string row = "\\trowd\\trpaddl60\\trpaddr60\\trpaddt60\\trpaddb60"
                      "\\trpaddfl3\\trpaddfr3\\trpaddft3\\trpaddfb3";
    if (isHeader) row += "\\trhdr";
    double rightEdge = 0;
    for (size_t column = 0; column < cells.size(); ++column) {
        for (const char* side : {"\\clbrdrt", "\\clbrdrl", "\\clbrdrb", "\\clbrdrr"})
            row += fmt::format("{}\\brdrs\\brdrw10\\brdrcf1", side);
        rightEdge += widths[column];
        // The command wants the cell's right edge, counted from the row's start in twentieths of a
        // point. Widths of 100.5 and 80 give 2010 and 3610. Rounding the running sum instead of
        // each width keeps rounding errors from adding up.
        row += fmt::format("\\cellx{}", std::lround(rightEdge * 20));
    }
    row += '\n';
    for (const auto& cell : cells)
        row += fmt::format("\\pard\\intbl\\f0\\fs20{} {}\\cell\n", isHeader ? "\\b" : "\\b0", rtfText(cell));
    return row + "\\row\n";
}

std::string rtfData(const ExportTable& table) {
    constexpr double pageWidth = 468;
    auto widths = columnWidths(table, pageWidth);
    std::string document = "{\\rtf1\\ansi\\ansicpg1252\\uc1\\deff0{\\fonttbl{\\f0\\fswiss Helvetica;}}"
                           "{\\colortbl;\\red142\\green142\\blue147;}\n";
    document += fmt::format("\\pard\\f0\\fs28\\b {}\\b0\\par\n\\pard\\par\n", rtfText(table.title));
    document += rtfRow(table.columns, widths, true);
    for (const auto& row : table.rows)
        document += rtfRow(row, widths, false);
    return document + "\\pard\\par}\n";
}

} // namespace norvale
