#pragma once

#include <array>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace norvale {

/// What a section exports. Every cell is text; a row may be shorter than the columns.
struct ExportTable {
    /// The section's name first, further parts after " · ".
    std::string title;
    std::vector<std::string> columns;
    std::vector<std::vector<std::string>> rows;

    bool operator==(const ExportTable&) const = default;
};

class ExportFormat {
public:
    enum Case { csv, rtf, xlsx };

    constexpr ExportFormat(Case value) : case_(value) {}
    constexpr operator Case() const { return case_; }

    /// The formats that hold text only.
    static constexpr std::array<Case, 2> tableFormats = {csv, rtf};

    /// Nothing for any other text.
    static std::optional<ExportFormat> fromRawValue(std::string_view text);
    /// "csv"
    std::string_view rawValue() const;
    std::string_view fileExtension() const { return rawValue(); }
    /// "CSV": the word in menus and log lines.
    std::string_view label() const;

private:
    Case case_;
};

} // namespace norvale
