/*
 * Builds an Excel workbook as a set of XML parts, which ZipWriter packs into one archive. Parts
 * find each other through relationship ids and paths that are spelled out separately on both
 * sides, so a changed id, path or part must be changed wherever it is mentioned. Pictures are
 * optional: the list of kept pictures decides whether the drawing parts are added and whether the
 * content types and the sheet mention them. Row 1 of the sheet is the heading, and data rows
 * follow from row 2.
 */
#include "XLSXWriter.h"

#include <algorithm>
#include <iterator>

#include <fmt/format.h>

#include <Data/Utf8.h>
#include <Text/Characters.h>

#include "ZipWriter.h"

namespace norvale {
namespace {

constexpr std::string_view declaration = "<?xml version=\"1.0\" encoding=\"UTF-8\" standalone=\"yes\"?>\n";
constexpr std::string_view contentTypesNamespace = "http://schemas.openxmlformats.org/package/2006/content-types";
constexpr std::string_view packageRelationshipsNamespace =
    "http://schemas.openxmlformats.org/package/2006/relationships";
constexpr std::string_view mainNamespace = "http://schemas.openxmlformats.org/spreadsheetml/2006/main";
constexpr std::string_view relationshipsNamespace =
    "http://schemas.openxmlformats.org/officeDocument/2006/relationships";
constexpr std::string_view drawingNamespace = "http://schemas.openxmlformats.org/drawingml/2006/spreadsheetDrawing";
constexpr std::string_view drawingMLNamespace = "http://schemas.openxmlformats.org/drawingml/2006/main";

// This counts data rows, not pictures: placed() looks at rows 0 to 59,999, and empty entries among
// them use up the limit as well.
constexpr std::size_t mostPictures = 60'000;
// In pixels, of which 9525 EMU each make 96 to the inch. The tall rows of appendRow() measure 92
// points, or about 122.7 pixels, which just holds the square and an inset of 5 on both sides, 122
// in all.
constexpr int pictureSquare = 112;
constexpr int pictureInset = 5;
constexpr int emuPerPixel = 9525;

// Positions in the cellXfs list of stylesXML(), where entry 0 uses the regular font and entry 1
// the bold one. The order there and the values here must agree.
enum Style { plain = 0, bold = 1 };

// Points into the caller's pictures, so it must not outlive them.
struct PlacedPicture {
    std::size_t row;
    const ExportPicture* picture;
};

struct Relationship {
    std::string id, type, target;
};

std::vector<PlacedPicture> placed(const std::vector<std::optional<ExportPicture>>& pictures) {
    std::vector<PlacedPicture> result;
    // The row number is kept along with the picture, since skipped entries make the position in
    // the result differ from it.
    for (std::size_t row = 0; row < std::min(pictures.size(), mostPictures); ++row)
        if (pictures[row]) result.push_back({row, &*pictures[row]});
    return result;
}

std::string contentTypesXML(bool hasPictures) {
    struct Part {
        std::string_view name, type;
    };
    constexpr Part parts[] = {{"workbook.xml", "spreadsheetml.sheet.main"},
                              {"worksheets/sheet1.xml", "spreadsheetml.worksheet"},
                              {"styles.xml", "spreadsheetml.styles"},
                              {"drawings/drawing1.xml", "drawing"}};
    auto xml = fmt::format(
        R"({}<Types xmlns="{}"><Default Extension="rels" ContentType="application/vnd.openxmlformats-package.relationships+xml"/><Default Extension="xml" ContentType="application/xml"/><Default Extension="jpeg" ContentType="image/jpeg"/>)",
        declaration, contentTypesNamespace);
    // The drawing is declared only when there are pictures, because otherwise the archive has no
    // such part.
    for (const auto& part : parts)
        if (hasPictures || part.type != "drawing")
            xml += fmt::format(
                R"(<Override PartName="/xl/{}" ContentType="application/vnd.openxmlformats-officedocument.{}+xml"/>)",
                part.name, part.type);
    return xml + "</Types>";
}

std::string relationshipsXML(const std::vector<Relationship>& relationships) {
    auto xml = fmt::format(R"({}<Relationships xmlns="{}">)", declaration, packageRelationshipsNamespace);
    // The values go in unescaped, which works because the callers pass only fixed texts and
    // numbered ids.
    for (const auto& relationship : relationships)
        fmt::format_to(std::back_inserter(xml), R"(<Relationship Id="{}" Type="{}/{}" Target="{}"/>)", relationship.id,
                       relationshipsNamespace, relationship.type, relationship.target);
    return xml + "</Relationships>";
}

std::string lastColumn(const ExportTable& table) {
    // A table without headings is treated as if it had column A, since a cell range needs a
    // column.
    return XLSXWriter::columnName(table.columns.empty() ? 0 : table.columns.size() - 1);
}

std::string workbookXML(const ExportTable& table) {
    auto sheet = XLSXWriter::sheetName(table.title);
    std::string quoted = "'";
    // Within a quoted sheet name an apostrophe is doubled, so It's becomes 'It''s'. This has to
    // come before the XML escaping, which would otherwise hide the apostrophes from this loop.
    for (char letter : sheet)
        quoted.append(letter == '\'' ? 2 : 1, letter);
    quoted += "'";
    // The hidden name _xlnm._FilterDatabase is where Excel keeps the range of a sheet's filter. It
    // must cover the same cells as autoFilter in worksheetXML(): with 3 columns and 10 data rows,
    // $A$1:$C$11.
    return fmt::format(
        R"({}<workbook xmlns="{}" xmlns:r="{}"><sheets><sheet name="{}" sheetId="1" r:id="rId1"/></sheets><definedNames><definedName name="_xlnm._FilterDatabase" localSheetId="0" hidden="1">{}!$A$1:${}${}</definedName></definedNames></workbook>)",
        declaration, mainNamespace, relationshipsNamespace, XLSXWriter::escape(sheet), XLSXWriter::escape(quoted),
        lastColumn(table), table.rows.size() + 1);
}

std::string stylesXML() {
    // Excel reserves the first two fills for none and gray125, so both are listed though the cells
    // use only the first.
    return fmt::format(
        R"({}<styleSheet xmlns="{}"><fonts count="2"><font><sz val="12"/><name val="Calibri"/></font><font><b/><sz val="12"/><name val="Calibri"/></font></fonts><fills count="2"><fill><patternFill patternType="none"/></fill><fill><patternFill patternType="gray125"/></fill></fills><borders count="1"><border><left/><right/><top/><bottom/><diagonal/></border></borders><cellStyleXfs count="1"><xf numFmtId="0" fontId="0" fillId="0" borderId="0"/></cellStyleXfs><cellXfs count="2"><xf numFmtId="0" fontId="0" fillId="0" borderId="0" xfId="0" applyAlignment="1"><alignment vertical="center"/></xf><xf numFmtId="0" fontId="1" fillId="0" borderId="0" xfId="0" applyFont="1" applyAlignment="1"><alignment vertical="center"/></xf></cellXfs><cellStyles count="1"><cellStyle name="Normal" xfId="0" builtinId="0"/></cellStyles></styleSheet>)",
        declaration, mainNamespace);
}

void appendColumns(std::string& xml, const ExportTable& table, bool hasPictures) {
    constexpr std::size_t narrowest = 8, widest = 60;
    for (std::size_t column = 0; column < table.columns.size(); ++column) {
        auto longest = mac::characterCount(table.columns[column]);
        for (const auto& row : table.rows)
            if (column < row.size()) longest = std::max(longest, mac::characterCount(row[column]));
        // Widths are in characters, two more than the longest text but within 8 and 60: a longest
        // text of 3 gives 8, 20 gives 22 and 70 gives 60. A first column with pictures is sized
        // for them instead of its text.
        auto width =
            column == 0 && hasPictures ? 18.5 : static_cast<double>(std::clamp(longest + 2, narrowest, widest));
        fmt::format_to(std::back_inserter(xml), R"(<col min="{0}" max="{0}" width="{1:.1f}" customWidth="1"/>)",
                       column + 1, width);
    }
}

void appendCell(std::string& xml, const std::string& reference, const std::string& text, Style style) {
    auto out = std::back_inserter(xml);
    // A number needs no escaping, as isNumber() lets only digits and a leading minus through.
    // Other text is stored in the cell itself, which saves a shared string table, and xml:space
    // keeps its outer blanks.
    if (XLSXWriter::isNumber(text))
        fmt::format_to(out, R"(<c r="{}" s="{}"><v>{}</v></c>)", reference, int(style), text);
    else
        fmt::format_to(out, R"(<c r="{}" s="{}" t="inlineStr"><is><t xml:space="preserve">{}</t></is></c>)", reference,
                       int(style), XLSXWriter::escape(text));
}

void appendRow(std::string& xml, std::size_t number, const std::vector<std::string>& texts, bool isTall, Style style) {
    fmt::format_to(std::back_inserter(xml), R"(<row r="{}"{}>)", number, isTall ? R"( ht="92" customHeight="1")" : "");
    // Empty cells are left out. The others still land in the right column, because each carries
    // its own reference, such as C5.
    for (std::size_t column = 0; column < texts.size(); ++column)
        if (!texts[column].empty())
            appendCell(xml, XLSXWriter::columnName(column) + std::to_string(number), texts[column], style);
    xml += "</row>";
}

std::string worksheetXML(const ExportTable& table, bool hasPictures) {
    auto lastCell = lastColumn(table) + std::to_string(table.rows.size() + 1);
    auto xml = fmt::format(
        R"({}<worksheet xmlns="{}" xmlns:r="{}"><dimension ref="A1:{}"/><sheetViews><sheetView workbookViewId="0"><pane ySplit="1" topLeftCell="A2" activePane="bottomLeft" state="frozen"/></sheetView></sheetViews><cols>)",
        declaration, mainNamespace, relationshipsNamespace, lastCell);
    appendColumns(xml, table, hasPictures);
    xml += "</cols><sheetData>";
    appendRow(xml, 1, table.columns, false, bold);
    for (std::size_t row = 0; row < table.rows.size(); ++row)
        appendRow(xml, row + 2, table.rows[row], hasPictures, plain);
    // The format fixes the order of these elements: the filter follows the cells, then come the
    // margins, and the drawing is last. Its rId1 is resolved by the sheet's relationships from
    // addPictures().
    fmt::format_to(
        std::back_inserter(xml),
        R"(</sheetData><autoFilter ref="A1:{}"/><pageMargins left="0.7" right="0.7" top="0.75" bottom="0.75" header="0.3" footer="0.3"/>{}</worksheet>)",
        lastCell, hasPictures ? R"(<drawing r:id="rId1"/>)" : "");
    return xml;
}

// The picture keeps its shape and sits in the middle of a square near the cell's corner.
std::string anchorXML(std::size_t number, const PlacedPicture& placement) {
    // At least 1, so that missing sizes can't lead to a division by zero below.
    auto width = std::max(placement.picture->pixelWidth, 1);
    auto height = std::max(placement.picture->pixelHeight, 1);
    auto longest = std::max(width, height);
    // The product is formed in 64 bits, as it might overflow an int. A picture of 4000 by 3000 is
    // shown at 112 by 84, with x = 5 and y = 14 + 5 = 19.
    auto shownWidth = static_cast<int>(static_cast<long long>(width) * pictureSquare / longest);
    auto shownHeight = static_cast<int>(static_cast<long long>(height) * pictureSquare / longest);
    auto x = (pictureSquare - shownWidth) / 2 + pictureInset;
    auto y = (pictureSquare - shownHeight) / 2 + pictureInset;
    // Anchors count rows from zero and row 0 is the heading, so data row 0 is at 1. Both corners
    // name the same cell, which relies on the whole square fitting into it.
    auto corner = [row = placement.row + 1](std::string_view name, int right, int down) {
        return fmt::format("<xdr:{0}><xdr:col>0</xdr:col><xdr:colOff>{1}</xdr:colOff><xdr:row>{2}</"
                           "xdr:row><xdr:rowOff>{3}</xdr:rowOff></xdr:{0}>",
                           name, right * emuPerPixel, row, down * emuPerPixel);
    };
    // The first picture has number 0 and gets the id 2, the name Thumbnail 1 and the relationship
    // rId1.
    return fmt::format(
        R"(<xdr:twoCellAnchor editAs="twoCell">{}{}<xdr:pic><xdr:nvPicPr><xdr:cNvPr id="{}" name="Thumbnail {}"/><xdr:cNvPicPr><a:picLocks noChangeAspect="1"/></xdr:cNvPicPr></xdr:nvPicPr><xdr:blipFill><a:blip r:embed="rId{}"/><a:stretch><a:fillRect/></a:stretch></xdr:blipFill><xdr:spPr><a:xfrm><a:off x="0" y="0"/><a:ext cx="{}" cy="{}"/></a:xfrm><a:prstGeom prst="rect"><a:avLst/></a:prstGeom></xdr:spPr></xdr:pic><xdr:clientData/></xdr:twoCellAnchor>)",
        corner("from", x, y), corner("to", x + shownWidth, y + shownHeight), number + 2, number + 1, number + 1,
        shownWidth * emuPerPixel, shownHeight * emuPerPixel);
}

std::string drawingXML(const std::vector<PlacedPicture>& pictures) {
    auto xml = fmt::format(R"({}<xdr:wsDr xmlns:xdr="{}" xmlns:a="{}" xmlns:r="{}">)", declaration, drawingNamespace,
                           drawingMLNamespace, relationshipsNamespace);
    for (std::size_t i = 0; i < pictures.size(); ++i)
        xml += anchorXML(i, pictures[i]);
    return xml + "</xdr:wsDr>";
}

void addPictures(ZipWriter& zip, const std::vector<PlacedPicture>& pictures) {
    std::vector<Relationship> images;
    // Counting starts at 1 to match the ids in anchorXML() and the file names below. Targets are
    // relative to the folder of the part that refers to them, hence the leading dots.
    for (std::size_t number = 1; number <= pictures.size(); ++number)
        images.push_back({fmt::format("rId{}", number), "image", fmt::format("../media/image{}.jpeg", number)});
    zip.add("xl/worksheets/_rels/sheet1.xml.rels", relationshipsXML({{"rId1", "drawing", "../drawings/drawing1.xml"}}));
    zip.add("xl/drawings/drawing1.xml", drawingXML(pictures));
    zip.add("xl/drawings/_rels/drawing1.xml.rels", relationshipsXML(images));
    for (std::size_t i = 0; i < pictures.size(); ++i)
        zip.add(fmt::format("xl/media/image{}.jpeg", i + 1), pictures[i].picture->jpeg);
}

} // namespace

std::optional<std::string> XLSXWriter::workbook(const ExportTable& table,
                                                const std::vector<std::optional<ExportPicture>>& pictures) {
    auto kept = placed(pictures);
    ZipWriter zip;
    zip.add("[Content_Types].xml", contentTypesXML(!kept.empty()));
    zip.add("_rels/.rels", relationshipsXML({{"rId1", "officeDocument", "xl/workbook.xml"}}));
    zip.add("xl/workbook.xml", workbookXML(table));
    // The sheet's id here is the one that workbookXML() refers to.
    zip.add("xl/_rels/workbook.xml.rels",
            relationshipsXML({{"rId1", "worksheet", "worksheets/sheet1.xml"}, {"rId2", "styles", "styles.xml"}}));
    zip.add("xl/styles.xml", stylesXML());
    zip.add("xl/worksheets/sheet1.xml", worksheetXML(table, !kept.empty()));
    if (!kept.empty()) addPictures(zip, kept);
    return zip.finish();
}

std::string XLSXWriter::sheetName(std::string_view title) {
    constexpr std::size_t longest = 31;
    std::string name;
    // Only the section's name is used, up to the first " · ". Going byte by byte is fine for
    // UTF-8, since the characters that Excel forbids in sheet names are all ASCII and never occur
    // inside a longer sequence.
    std::ranges::copy_if(title.substr(0, title.find(" · ")), std::back_inserter(name), [](char letter) {
        return std::string_view("[]:*?/\\").find(letter) == std::string_view::npos;
    });
    // Excel allows 31 characters. Blanks are trimmed after the cut, so that a cut just behind a
    // word leaves none at the end; a name of nothing but blanks becomes Sheet1.
    name = mac::firstCharacters(name, longest);
    auto first = name.find_first_not_of(" \t");
    if (first == std::string::npos) return "Sheet1";
    return name.substr(first, name.find_last_not_of(" \t") - first + 1);
}

std::string XLSXWriter::columnName(std::size_t index) {
    std::string name;
    // Letters stand for 1 to 26 with no zero, hence the n - 1 in both places. Index 27 starts with
    // n = 28: 27 % 26 gives B, 27 / 26 leaves 1, which gives A, so the name is AB.
    for (auto n = index + 1; n > 0; n = (n - 1) / 26)
        name.insert(name.begin(), static_cast<char>('A' + (n - 1) % 26));
    return name;
}

std::string XLSXWriter::escape(std::string_view text) {
    std::string escaped;
    for (char32_t scalar : mac::codePoints(text)) {
        // XML 1.0 has no way to hold these characters, not even as references, so they are
        // dropped; one of them would make the whole part unreadable.
        bool isForbidden = (scalar < 0x20 && scalar != '\t' && scalar != '\n' && scalar != '\r') || scalar == 0xFFFE ||
                           scalar == 0xFFFF;
        if (isForbidden) continue;
        switch (scalar) {
        case '&': escaped += "&amp;"; break;
        case '<': escaped += "&lt;"; break;
        case '>': escaped += "&gt;"; break;
        case '"': escaped += "&quot;"; break;
        case '\'': escaped += "&apos;"; break;
        default: mac::appendCodePoint(escaped, scalar);
        }
    }
    return escaped;
}

bool XLSXWriter::isNumber(std::string_view text) {
    if (text.starts_with('-')) text.remove_prefix(1);
    // Spreadsheets keep 15 significant digits, so a longer number stays text and loses none. A
    // lone minus is text too.
    if (text.empty() || text.size() > 15) return false;
    // Leading zeros would vanish from a number, so 007 stays text while 0 and -0 pass.
    if (text.starts_with('0')) return text.size() == 1;
    return std::ranges::all_of(text, [](char digit) { return digit >= '0' && digit <= '9'; });
}

} // namespace norvale
