#include "DatabaseEditFailure.h"

#include <Data/CaseNames.h>

#include <fmt/format.h>
#include <sqlite3.h>

namespace norvale {

DatabaseEditFailure DatabaseEditFailure::ofCode(int code) {
    switch (code & 0xFF) {
    case SQLITE_BUSY:
    case SQLITE_LOCKED: return inUse;
    case SQLITE_CORRUPT: return damaged;
    case SQLITE_NOTADB: return unknownFormat;
    }
    DatabaseEditFailure failure = sqlite;
    failure.code = code;
    return failure;
}

std::string DatabaseEditFailure::text() const {
    return kind == sqlite ? fmt::format("sqlite({})", code) : std::string(mac::caseName(kind));
}

} // namespace norvale
