#pragma once

#include <TableExport/ExportTable.h>

#include <cstddef>
#include <functional>
#include <optional>
#include <string>

/// Saves tables where the user wants them. Failures are logged and shown; the caller goes on as before. The texts of
/// cells are made with <TableExport/TableText.h>. Main thread only.
namespace norvale::TableExporter {

/// Asks for the destination and writes the file.
void exportTable(const ExportTable& table, ExportFormat format, const std::string& suggestedName);

/// For an export whose files have left the list since its menu was opened, as after their disk was ejected.
void sayNothingIsLeft();

/// "Duplicates 2025-01-31": the name to suggest for what a section exports today.
std::string datedName(const std::string& section);

/// Nothing when the user cancelled.
std::optional<std::string> chooseDestination(ExportFormat format, const std::string& suggestedName);

void write(const std::string& destination, ExportFormat format, const ExportTable& table);

/// The same for a workbook that the caller builds: `build` answers the file's bytes, or nothing when there would be too
/// many, as XLSXWriter does.
void exportWorkbook(const std::string& destination, ExportFormat format, std::size_t rowCount,
                    const std::function<std::optional<std::string>()>& build);

} // namespace norvale::TableExporter
