#pragma once

#include "PrivacySource.h"

#include <Data/JsonForward.h>

#include <optional>
#include <string>
#include <string_view>
#include <vector>

/// Reads how much there is of a trace, and changes nothing. Every problem ends as a reading. Blocks: for workers.
namespace norvale::TraceReader {

/// Nothing when the file or folder can be opened, else the reading that says why not.
std::optional<TraceReading> probe(const std::string& path);

/// Of an SQLite database. Takes no lock unless its browser is writing a log beside it.
TraceReading countRows(std::string_view table, const std::string& database);

/// The elements of the list that stands under the key.
TraceReading plistCount(std::string_view key, const std::string& file);

/// The cookies in a file that begins with "cook".
TraceReading countCookies(const std::string& file);

/// Null when the file can't be read as JSON.
mac::Json readJson(const std::string& file);

/// What the folders take up on the disk together. Those that are missing don't matter as long as there is one.
TraceReading folderSize(const std::vector<std::string>& folders);

std::vector<PrivacyTrace> safariTraces(const std::string& home);

// For tests

/// "file:///…/History?immutable=1": how a database is opened for reading.
std::string readOnlyURI(const std::string& database);
/// Nothing when the bytes have another format.
std::optional<std::int64_t> cookieCount(std::string_view bytes);

} // namespace norvale::TraceReader
