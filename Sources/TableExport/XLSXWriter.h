#pragma once

#include <cstddef>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "ExportTable.h"

namespace norvale {

/// A thumbnail shown in the first column.
struct ExportPicture {
    std::string jpeg;
    int pixelWidth = 0;
    int pixelHeight = 0;
};

/// Excel workbooks with one sheet.
class XLSXWriter {
public:
    /// The file's bytes. Entry i of `pictures` belongs to data row i; at most 60,000 are kept. Nothing when the
    /// workbook would reach 4 GiB, which its format can't hold.
    static std::optional<std::string> workbook(const ExportTable& table,
                                               const std::vector<std::optional<ExportPicture>>& pictures = {});

    static std::string sheetName(std::string_view title);
    /// "A" for 0, "AA" for 26.
    static std::string columnName(std::size_t index);
    static std::string escape(std::string_view text);
    /// Whether a cell is written as a number: whole, plain, of at most 15 digits.
    static bool isNumber(std::string_view text);

    XLSXWriter() = delete;
};

} // namespace norvale
