#pragma once

#include <PrivacyKit/DatabaseConnection.h>

#include <gtest/gtest.h>
#include <sqlite3.h>

/// A database of a test, opened for one call.
namespace database {

inline void execute(const std::string& path, const std::string& sql) {
    auto connection = norvale::DatabaseConnection::open(path, SQLITE_OPEN_READWRITE | SQLITE_OPEN_CREATE);
    ASSERT_TRUE(connection);
    ASSERT_TRUE(connection->execute(sql)) << sql;
}

/// The first column of all rows, one after another. What went wrong reads like a result, too.
inline std::string read(const std::string& path, const std::string& sql) {
    auto connection = norvale::DatabaseConnection::open(path, SQLITE_OPEN_READWRITE);
    auto rows = connection ? connection->query(sql) : std::unexpected(connection.error());
    if (!rows) return rows.error().text();
    std::string text;
    for (const auto& row : *rows)
        text += (text.empty() ? "" : " ") + row;
    return text;
}

} // namespace database
