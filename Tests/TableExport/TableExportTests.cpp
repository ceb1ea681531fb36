/*
 * Checks table exports as CSV, RTF and XLSX, mostly against one sample table whose rows have two,
 * one and no cells. CSV and RTF are compared as text. A workbook is a ZIP archive, so a small
 * reader first takes single entries out of it and checks their checksums on the way.
 */
#include <TableExport/ColumnWidths.h>
#include <TableExport/TableText.h>
#include <TableExport/XLSXWriter.h>
#include <TableExport/ZipWriter.h>

#include <gtest/gtest.h>

using namespace norvale;

namespace {

const ExportTable sample = {"Duplicates · Home", {"Name", "Size (bytes)"}, {{"a, \"b\"", "12"}, {"line\nbreak"}, {}}};

/// The data of a stored entry, found through the archive's own directory as a ZIP reader would.
std::string entry(const std::string& archive, const std::string& name) {
    // Reads a little-endian number from its highest byte down: the bytes 34 12 become 0x1234.
    auto number = [&](size_t at, int size) {
        std::uint32_t value = 0;
        while (size--)
            value = value << 8 | static_cast<unsigned char>(archive[at + size]);
        return value;
    };
    // The end record is 22 bytes long if the archive has no comment. It holds the count of entries
    // at 10 and the start of the directory at 16.
    auto end = archive.size() - 22;
    auto at = number(end + 16, 4);
    for (auto left = number(end + 10, 2); left > 0; --left) {
        auto nameLength = number(at + 28, 2);
        if (archive.substr(at + 46, nameLength) == name) {
            auto local = number(at + 42, 4);
            // The data follows 30 fixed bytes and the name, which holds as long as the local
            // header has no extra field. Entries are stored, so their full size is also their
            // length in the archive.
            auto data = archive.substr(local + 30 + nameLength, number(local + 22, 4));
            EXPECT_EQ(number(local + 14, 4), crc32(data));
            return data;
        }
        // Steps over a directory record that has neither extra field nor comment.
        at += 46 + nameLength;
    }
    return "missing";
}

TEST(ExportFormat, IsReadFromItsOwnWordOnly) {
    for (const ExportFormat format : {ExportFormat::csv, ExportFormat::rtf, ExportFormat::xlsx})
        EXPECT_EQ(ExportFormat::fromRawValue(format.rawValue()), format);
    EXPECT_FALSE(ExportFormat::fromRawValue("Excel"));
}

TEST(CSV, QuotesOnlyWhatNeedsItAndEndsEveryLine) {
    // Short rows are not filled up: a row without cells becomes an empty line. The mark for UTF-8
    // is part of the data but not of the text below.
    EXPECT_EQ(csvData(sample), "\xEF\xBB\xBFName,Size (bytes)\r\n\"a, \"\"b\"\"\",12\r\n\"line\nbreak\"\r\n\r\n");
    EXPECT_EQ(csvText({"", {"a;b", "c\td"}, {}}), "a;b,c\td\r\n");
}

TEST(CSV, HoldsNoFormulas) {
    // An apostrophe goes before a text that a spreadsheet could take for a formula. The number -12
    // stays as it is, and so does /=a, where the sign is not at the start. The apostrophe is added
    // before quoting, so it ends up inside the quotes.
    EXPECT_EQ(csvText({"", {"=1+1", "@a", "+1", "-x", "\ta", "-12", "/=a", ""}, {{"=A(\"b\",1)", "-"}}}),
              "'=1+1,'@a,'+1,'-x,'\ta,-12,/=a,\r\n\"'=A(\"\"b\"\",1)\",'-\r\n");
}

TEST(RTF, KeepsTextsOfAllKinds) {
    auto document = rtfData({"Size", {"{a\\b}"}, {{"é😀"}}});
    EXPECT_NE(document.find("\\{a\\\\b\\}\\cell"), std::string::npos);
    // RTF takes signed 16-bit units: the emoji is the pair 55357 and 56832, each less 65536.
    EXPECT_NE(document.find("\\u233?\\u-10179?\\u-8704?\\cell"), std::string::npos);
}

TEST(RTF, ColumnsFollowTheirContent) {
    constexpr double page = 468, digit = 5.56, padding = 6;
    const std::string path = "/Users/demo/Documents/" + std::string(200, 'x');
    auto widths = columnWidths({"", {"Name", "Size (bytes)", "Folder"}, {{"Plan.pdf", "123456789012", path}}}, page);
    ASSERT_EQ(widths.size(), 3u);
    // 12 digits need 12 × 5.56 + 6 = 72.72 points, however much the long path asks for.
    EXPECT_GE(widths[1], 12 * digit + padding) << "a number stays whole";
    EXPECT_GT(widths[2], 2 * widths[1]);
    EXPECT_NEAR(widths[0] + widths[1] + widths[2], page, 0.1);
    EXPECT_LT(columnWidths({"", {"Name"}, {{"Plan.pdf"}}}, page).front(), 100) << "wider than it needs to be";
}

TEST(Workbook, HoldsNumbersAndTexts) {
    auto archive = XLSXWriter::workbook(sample).value();
    auto sheet = entry(archive, "xl/worksheets/sheet1.xml");
    EXPECT_NE(
        sheet.find(
            R"(<row r="2"><c r="A2" s="0" t="inlineStr"><is><t xml:space="preserve">a, &quot;b&quot;</t></is></c><c r="B2" s="0"><v>12</v></c></row>)"),
        std::string::npos);
    // The range covers the header and the three rows, the empty one included. The sheet's name is
    // the title up to the dot.
    EXPECT_NE(sheet.find(R"(<autoFilter ref="A1:B4"/>)"), std::string::npos);
    EXPECT_NE(entry(archive, "xl/workbook.xml").find("&apos;Duplicates&apos;!$A$1:$B$4<"), std::string::npos);
    EXPECT_EQ(entry(archive, "xl/drawings/drawing1.xml"), "missing");
}

TEST(Workbook, PlacesPicturesInTheMiddleOfTheirRow) {
    // Pictures go by row of the table: the second belongs to the second row, which is row 2 when
    // the header is 0. At 9525 units a pixel, 200 by 100 is scaled to 112 by 56, so the
    // proportions stay.
    auto archive = XLSXWriter::workbook(sample, {std::nullopt, ExportPicture{"jpeg bytes", 200, 100}}).value();
    EXPECT_EQ(entry(archive, "xl/media/image1.jpeg"), "jpeg bytes");
    auto drawing = entry(archive, "xl/drawings/drawing1.xml");
    EXPECT_NE(drawing.find("<xdr:colOff>47625</xdr:colOff><xdr:row>2</xdr:row><xdr:rowOff>314325</xdr:rowOff>"),
              std::string::npos);
    EXPECT_NE(drawing.find(R"(cx="1066800" cy="533400")"), std::string::npos);
}

TEST(Workbook, NamesSheetsAndColumns) {
    // A name ends before the dot, loses the signs that sheets don't allow and falls back to Sheet1
    // if nothing is left. The last title is cut at 31 characters, where a space would end it, so
    // 30 remain.
    struct {
        const char *title, *name;
    } titles[] = {{"Big & Forgotten · x", "Big & Forgotten"},
                  {"[:*?/\\ ]", "Sheet1"},
                  {"1234567890123456789012345678 0 4567", "1234567890123456789012345678 0"}};
    for (auto [title, name] : titles)
        EXPECT_EQ(XLSXWriter::sheetName(title), name);
    struct {
        size_t index;
        // There are 26 names of one letter and 26 × 26 of two, 702 in all, so index 702 is the
        // first with three.
        const char* name;
    } columns[] = {{0, "A"}, {25, "Z"}, {26, "AA"}, {701, "ZZ"}, {702, "AAA"}};
    for (auto [index, name] : columns)
        EXPECT_EQ(XLSXWriter::columnName(index), name);
}

TEST(Workbook, TellsNumbersFromTexts) {
    // Spreadsheets keep 15 digits, so a number with 16 stays a text, as does 007, which would lose
    // its zeros.
    for (auto text : {"0", "-0", "-12", "123456789012345"})
        EXPECT_TRUE(XLSXWriter::isNumber(text)) << text;
    for (auto text : {"", "-", "007", "+1", "1.5", "1234567890123456", "½"})
        EXPECT_FALSE(XLSXWriter::isNumber(text)) << text;
}

} // namespace
