/*
 * Maps each export format to its text and back. fromRawValue() compares with what rawValue()
 * returns, so a spelling is changed in one place, but a new format must join its list too.
 */
#include "ExportTable.h"

namespace norvale {

std::optional<ExportFormat> ExportFormat::fromRawValue(std::string_view text) {
    for (const ExportFormat format : {csv, rtf, xlsx})
        if (format.rawValue() == text) return format;
    return {};
}

std::string_view ExportFormat::rawValue() const {
    switch (case_) {
    case csv: return "csv";
    case rtf: return "rtf";
    case xlsx: break;
    }
    return "xlsx";
}

std::string_view ExportFormat::label() const {
    switch (case_) {
    case csv: return "CSV";
    case rtf: return "RTF";
    case xlsx: break;
    }
    return "Excel";
}

} // namespace norvale
