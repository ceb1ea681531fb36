#include "TraceReader.h"

#include <Data/FileURL.h>
#include <Files/Attributes.h>

#include <filesystem>
#include <fmt/format.h>
#include <memory>
#include <sqlite3.h>

namespace norvale::TraceReader {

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

    sqlite3* opened = nullptr;
    const int flags = SQLITE_OPEN_READONLY | SQLITE_OPEN_URI | SQLITE_OPEN_NOMUTEX;
    const int status = sqlite3_open_v2(readOnlyURI(database).c_str(), &opened, flags, nullptr);
    const std::unique_ptr<sqlite3, decltype(&sqlite3_close)> connection(opened, &sqlite3_close);
    if (status != SQLITE_OK) return unknown;

    sqlite3_stmt* prepared = nullptr;
    sqlite3_prepare_v2(opened, fmt::format("SELECT count(*) FROM \"{}\"", table).c_str(), -1, &prepared, nullptr);
    const std::unique_ptr<sqlite3_stmt, decltype(&sqlite3_finalize)> statement(prepared, &sqlite3_finalize);
    if (prepared && sqlite3_step(prepared) == SQLITE_ROW) return TraceReading::count(sqlite3_column_int64(prepared, 0));
    const int code = sqlite3_errcode(opened) & 0xFF;
    return code == SQLITE_BUSY || code == SQLITE_LOCKED ? TraceReading::unavailable(TraceFailure::inUse) : unknown;
}

} // namespace norvale::TraceReader
