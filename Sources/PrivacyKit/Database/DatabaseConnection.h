#pragma once

#include "DatabaseEditFailure.h"

#include <expected>
#include <memory>
#include <string>
#include <vector>

struct sqlite3;

namespace norvale {

/// An open SQLite database, closed with its owner. For one thread.
class DatabaseConnection {
public:
    template <class T = void>
    using Result = std::expected<T, DatabaseEditFailure>;

    /// `flags` are SQLite's: SQLITE_OPEN_READWRITE.
    static Result<DatabaseConnection> open(const std::string& path, int flags);

    Result<> execute(const std::string& sql) const;
    /// The first column of each row, as text.
    Result<std::vector<std::string>> query(const std::string& sql) const;
    /// Replaces everything in the other database with what is in this one.
    Result<> copyInto(const DatabaseConnection& other) const;
    /// Removes all rows of these tables, or none. Answers how many there were.
    Result<int> clear(const std::vector<std::string>& tables) const;

private:
    struct Close {
        void operator()(sqlite3* handle) const;
    };
    std::unique_ptr<sqlite3, Close> handle_;
};

} // namespace norvale
