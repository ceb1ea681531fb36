#pragma once

#include <cstdint>
#include <optional>
#include <string>

namespace norvale {

/// Why a database wasn't edited. Compares like a plain enumeration: `failure == DatabaseEditFailure::inUse`.
struct DatabaseEditFailure {
    enum class Kind : std::uint8_t {
        sqlite,        ///< any other error of SQLite
        inUse,         ///< another program has locked it
        unknownFormat, ///< no plain database, one with a write-ahead log, or not the expected tables
        damaged,       ///< it failed its check, before the edit or after it
    };
    using enum Kind;

    Kind kind = sqlite;
    int code = 0; ///< SQLite's, for `sqlite`
    /// The only sound copy, when the database was damaged and couldn't be restored.
    std::optional<std::string> keptBackup = {};

    DatabaseEditFailure(Kind why) : kind(why) {}
    static DatabaseEditFailure ofCode(int code);

    bool operator==(const DatabaseEditFailure&) const = default;

    /// "inUse", "sqlite(14)"
    std::string text() const;
};

} // namespace norvale
