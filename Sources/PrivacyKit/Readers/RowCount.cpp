#include "DatabaseConnection.h"
#include "TraceReader.h"

#include <Data/FileURL.h>
#include <Files/Attributes.h>

#include <filesystem>
#include <fmt/format.h>
#include <sqlite3.h>

namespace norvale::TraceReader {

/// Far more than a browser keeps. In a file that was tampered with, the pages can lead to each other without an end.
static constexpr int mostRows = 10'000'000;

std::string readOnlyURI(const std::string& database) {
    std::error_code error;
    const auto logSize = std::filesystem::file_size(database + "-wal", error);
    const bool isLogInUse = !error && logSize > 0 && mac::fileExists(database + "-shm");
    return mac::fileURL(database) + (isLogInUse ? "?mode=ro" : "?immutable=1");
}

TraceReading countRows(std::string_view table, const std::string& database) {
    if (auto failure = probe(database)) return *failure;
    const auto unknown = TraceReading::unavailable(TraceFailure::unknownFormat);
    std::error_code error;
    if (!std::filesystem::is_regular_file(database, error)) return unknown; // SQLite would wait at a pipe

    const auto connection = DatabaseConnection::open(readOnlyURI(database), SQLITE_OPEN_READONLY | SQLITE_OPEN_URI);
    if (!connection) return unknown;
    connection->limitSteps(10 * mostRows); // the list of tables may have no end, either
    const auto rows =
        connection->query(fmt::format("SELECT count(*) FROM (SELECT 1 FROM \"{}\" LIMIT {})", table, mostRows + 1));
    if (!rows)
        return rows.error() == DatabaseEditFailure::inUse ? TraceReading::unavailable(TraceFailure::inUse) : unknown;
    const auto count = std::stoll(rows->at(0));
    return count > mostRows ? unknown : TraceReading::count(count);
}

} // namespace norvale::TraceReader
