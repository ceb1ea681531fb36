#include "ExportTable.h"

namespace norvale {

struct FormatWords {
    std::string_view rawValue, label;
};
static constexpr FormatWords words[] = {{"csv", "CSV"}, {"rtf", "RTF"}, {"xlsx", "Excel"}};

std::string_view ExportFormat::rawValue() const { return words[case_].rawValue; }
std::string_view ExportFormat::label() const { return words[case_].label; }

std::optional<ExportFormat> ExportFormat::fromRawValue(std::string_view text) {
    for (auto format : all)
        if (words[format].rawValue == text) return format;
    return {};
}

} // namespace norvale
