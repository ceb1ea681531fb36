#pragma once

#include "DatabaseEditFailure.h"

#include <expected>
#include <memory>
#include <string>
#include <vector>

struct sqlite3;

namespace norvale {

/// An open SQLite database of another program, closed with its owner. For one thread.
///
/// Nothing that the file brings along is obeyed: its triggers don't run, its views can't be read, and a journal beside
/// it leads to no other file. Values above 16 MB are refused.
class DatabaseConnection {
public:
    template <class T = void>
    using Result = std::expected<T, DatabaseEditFailure>;

    /// `flags` are SQLite's: SQLITE_OPEN_READWRITE. With SQLITE_OPEN_URI, the path may be a URL.
    static Result<DatabaseConnection> open(const std::string& path, int flags);

    /// Statements that take more of SQLite's steps than this fail from now on. A row that is counted takes seven.
    void limitSteps(int steps) const;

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
