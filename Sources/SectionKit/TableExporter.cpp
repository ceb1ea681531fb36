/*
 * Turns a table into the bytes of a CSV, RTF or Excel file and writes them where the user chose in
 * a save panel. An export started from a table asks for the path first, then hands a builder of
 * the bytes to exportWorkbook, where tables and workbooks built by the caller meet. That function
 * builds, saves and reports, in this order. The helpers before it only describe what went wrong in
 * a Failure, so that the log entry and the alert are made in one place.
 */
#include "TableExporter.h"

#include <CoreKit/Log.h>
#include <Files/AtomicWrite.h>
#include <Files/ErrorCodes.h>
#include <Files/Path.h>
#include <Services/ErrorAlert.h>
#include <Services/SavePanel.h>
#include <TableExport/TableText.h>
#include <TableExport/XLSXWriter.h>
#include <Text/Localized.h>
#include <fmt/format.h>

namespace norvale {

using mac::localized;

namespace {

struct Failure {
    std::string problem, advice;
};

// The one failure that comes before the disk is touched: the builder answered no bytes.
Failure tooLarge() {
    return {localized("The list is too large for an Excel workbook."),
            localized("Export fewer rows, or choose another format.")};
}

// Words an error code for the user. For "/Users/me/Lists/Files.csv" the name is "Files.csv" and
// the folder "Lists". Codes that call for the same advice share a case; for the others, the text
// of the error itself takes the place of the advice.
Failure writeFailure(const std::string& destination, int code) {
    using namespace mac::ErrorCode;
    auto name = mac::lastComponent(destination), folder = mac::lastComponent(mac::parent(destination));
    switch (code) {
    case notPermitted:
    case accessDenied:
        return {localized("You don’t have permission to save the file “%@” in the folder “%@”.", name, folder),
                localized("Choose another folder and try again.")};
    case readOnlyVolume:
        return {localized("The file “%@” couldn’t be saved because its disk is read-only.", name),
                localized("Choose another disk and try again.")};
    case noSpace:
    case quotaExceeded:
        return {localized("The file “%@” couldn’t be saved because there isn’t enough space.", name),
                localized("Free up some space or choose another disk, and try again.")};
    default:
        return {localized("The file “%@” couldn’t be saved in the folder “%@”.", name, folder), mac::errorText(code)};
    }
}

// An empty answer means too large, which `save` relies on. The xlsx case leaves the switch, so the
// function ends in a return for whatever value it gets.
std::optional<std::string> fileBytes(const ExportTable& table, ExportFormat format) {
    switch (format) {
    case ExportFormat::csv: return csvData(table);
    case ExportFormat::rtf: return rtfData(table);
    case ExportFormat::xlsx: break;
    }
    return XLSXWriter::workbook(table);
}

// Answers nothing on success. Missing bytes are checked before the file is replaced, so a list
// that is too large leaves an existing file at the destination as it was.
std::optional<Failure> save(const std::string& destination, const std::optional<std::string>& bytes) {
    if (!bytes) return tooLarge();
    auto written = mac::replaceFile(destination, *bytes);
    if (!written) return writeFailure(destination, written.error());
    return {};
}

} // namespace

void TableExporter::exportTable(const ExportTable& table, ExportFormat format, const std::string& suggestedName) {
    if (auto destination = chooseDestination(format, suggestedName)) write(*destination, format, table);
}

void TableExporter::sayNothingIsLeft() {
    mac::ErrorAlert::shared().show(localized("Nothing is left to export."),
                                   localized("What was to be exported is no longer in the list."));
}

std::string TableExporter::datedName(const std::string& section) { return section + " " + dateCell(mac::now()); }

std::optional<std::string> TableExporter::chooseDestination(ExportFormat format, const std::string& suggestedName) {
    return mac::SavePanel::shared().choose({.name = suggestedName, .extension = std::string(format.fileExtension())});
}

void TableExporter::write(const std::string& destination, ExportFormat format, const ExportTable& table) {
    // The builder refers to the parameters instead of copying the table. That holds because
    // exportWorkbook calls it before it returns and doesn't keep it.
    exportWorkbook(destination, format, table.rows.size(), [&] { return fileBytes(table, format); });
}

void TableExporter::exportWorkbook(const std::string& destination, ExportFormat format, std::size_t rowCount,
                                   const std::function<std::optional<std::string>()>& build) {
    auto failure = save(destination, build());
    if (!failure) return Log::ui.info(fmt::format("Exported {} rows as {}: {}", rowCount, format.label(), destination));
    Log::ui.error(fmt::format("Export failed ({}): {}", format.label(), failure->problem));
    mac::ErrorAlert::shared().show(failure->problem, failure->advice);
}

} // namespace norvale
