/*
 * Turns groups of similar photos into a table with a row for each photo, and such a table into
 * workbook bytes with small JPEG pictures. The table comes first and goes to the workbook step
 * together with the same groups. Pictures are matched to rows by position alone, so both steps
 * walk groups, and photos within them, in the same order.
 */
#include "SimilarImagesExport.h"

#include "SimilarImagesTexts.h"

#include <Files/Path.h>
#include <Pictures/Picture.h>
#include <TableExport/TableText.h>
#include <TableExport/XLSXWriter.h>
#include <Text/Bytes.h>
#include <Text/Localized.h>

#include <fmt/format.h>

namespace norvale {

using mac::localized;

namespace {

// The cells follow the order in which table() adds its columns, so a change here needs the same
// change there. The best photo is found by address: `image` must be the group's own object, not a
// copy.
std::vector<std::string> row(std::size_t groupNumber, const SimilarImageGroup& group, const SimilarImage& image,
                             bool isChecked) {
    const SimilarImageFile& file = image.file;
    return {
        std::to_string(groupNumber),
        SimilarImagesTexts::title(group.kind()),
        mac::lastComponent(file.path),
        file.path,
        image.captureDate ? dateTimeCell(*image.captureDate, mac::TimeZone::utc, true) : "",
        file.modificationDate ? dateCell(*file.modificationDate) : "",
        SimilarImagesTexts::dimensions(image),
        SimilarImagesTexts::type(image),
        mac::byteCount(file.allocatedSize),
        std::to_string(file.allocatedSize),
        yesNoCell(&group.bestImage() == &image),
        yesNoCell(isChecked),
        std::to_string(image.copies.size()),
    };
}

std::optional<ExportPicture> picture(std::span<const std::byte> file) {
    constexpr int longestSide = 256, quality = 70;
    const auto small = mac::Picture::fromData(file, longestSide);
    ExportPicture result{small.jpeg(quality), small.width(), small.height()};
    if (result.jpeg.empty()) return {};
    return result;
}

} // namespace

ExportTable SimilarImagesExport::table(bool hasPictures) const {
    ExportTable table{.title = fmt::format("{} · {} · {} · {}", localized("Similar Images"), place,
                                           SimilarImagesTexts::title(level), dateTimeCell(mac::now()))};
    for (const char* title : {"Group", "Kind", "Name", "Path", "Taken", "Modified", "Dimensions", "Type", "Size"})
        table.columns.push_back(localized(title));
    table.columns.push_back(bytesColumn(localized("Size")));
    for (const char* title : {"Best", "Checked", "Exact Copies"})
        table.columns.push_back(localized(title));
    // Goes in front once the other columns stand, so row() knows nothing of it; each row gets an
    // empty cell at its front to match.
    if (hasPictures) table.columns.insert(table.columns.begin(), localized("Thumbnail"));
    for (std::size_t number = 0; number < groups.size(); ++number)
        for (const auto& image : groups[number]->images()) {
            table.rows.push_back(row(number + 1, *groups[number], *image, isChecked(*image)));
            if (hasPictures) table.rows.back().insert(table.rows.back().begin(), "");
        }
    return table;
}

SimilarImagesExport::Workbook
SimilarImagesExport::workbook(const ExportTable& table, const SimilarGroups& groups,
                              const std::function<void(const SimilarImageProgress&)>& progress) {
    std::vector<HashRequest> photos;
    for (const auto& group : groups)
        for (const auto& image : group->images())
            photos.push_back(image->file.readRequest());
    auto reads = ContentReader().map(photos, [&](std::int64_t done) { progress({done, std::ssize(photos)}); }, picture);
    // Reports the full count before the workbook is written, which has no progress of its own.
    progress({std::ssize(photos), std::ssize(photos)});
    Workbook workbook; // photos that can't be read have rows all the same
    std::vector<std::optional<ExportPicture>> pictures(photos.size());
    // Without `reads` no slot is filled. A photo that failed keeps its empty slot, so later
    // pictures stay beside their rows: if the second of three fails, slots 0 and 2 are filled and
    // the count is 2.
    for (std::size_t i = 0; reads && i < pictures.size(); ++i)
        if (auto* made = (*reads)[i].value(); made && *made) {
            pictures[i] = std::move(*made);
            ++workbook.pictureCount;
        }
    workbook.bytes = XLSXWriter::workbook(table, pictures);
    return workbook;
}

} // namespace norvale
