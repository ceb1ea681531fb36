#pragma once

#include <string>

#include <Data/Dates.h>

#include "ExportTable.h"

namespace norvale {

/// "Size" becomes "Size (bytes)", for columns that hold byte counts.
std::string bytesColumn(const std::string& title);
/// "2025-01-31"
std::string dateCell(mac::Date date, mac::TimeZone zone = mac::TimeZone::local);
/// "2025-01-31 23:30", or with seconds "2025-01-31 23:30:05"
std::string dateTimeCell(mac::Date date, mac::TimeZone zone = mac::TimeZone::local, bool withSeconds = false);
std::string yesNoCell(bool value);

std::string csvText(const ExportTable& table);
/// The bytes of a CSV file: with the mark by which spreadsheets recognise UTF-8.
std::string csvData(const ExportTable& table);

/// A document with the title as its heading and a real table below.
std::string rtfData(const ExportTable& table);

} // namespace norvale
