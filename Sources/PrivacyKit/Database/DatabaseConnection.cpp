#include "DatabaseConnection.h"

#include <fmt/format.h>
#include <sqlite3.h>

namespace norvale {

template <class T = void>
using Result = DatabaseConnection::Result<T>;

static Result<> resultOf(int code) {
    if (code == SQLITE_OK) return {};
    return std::unexpected(DatabaseEditFailure::ofCode(code));
}

/// Once SQLite has undone a change, it deletes the file that the journal names: it takes it for the list of databases
/// that were changed together. Whoever exchanges a journal could have any document deleted, so none is ever opened.
static int guardNamedFiles() {
    static sqlite3_vfs* const disk = sqlite3_vfs_find(nullptr);
    static sqlite3_vfs guarded = *disk;
    guarded.zName = "guarded";
    guarded.xOpen = [](sqlite3_vfs*, const char* path, sqlite3_file* file, int flags, int* outFlags) {
        if ((flags & SQLITE_OPEN_SUPER_JOURNAL) == 0) return disk->xOpen(disk, path, file, flags, outFlags);
        file->pMethods = nullptr; // there is nothing to close
        return SQLITE_CANTOPEN;
    };
    return sqlite3_vfs_register(&guarded, 1);
}

/// A browser's values are far smaller.
static constexpr int largestValue = 16 << 20;

void DatabaseConnection::Close::operator()(sqlite3* handle) const { sqlite3_close(handle); }

Result<DatabaseConnection> DatabaseConnection::open(const std::string& path, int flags) {
    static const int guarded = guardNamedFiles();
    if (guarded != SQLITE_OK) return std::unexpected(DatabaseEditFailure::ofCode(guarded));
    DatabaseConnection connection;
    sqlite3* handle = nullptr;
    const int code = sqlite3_open_v2(path.c_str(), &handle, flags | SQLITE_OPEN_NOMUTEX, nullptr);
    connection.handle_.reset(handle);
    if (code != SQLITE_OK) return std::unexpected(DatabaseEditFailure::ofCode(code));
    sqlite3_db_config(handle, SQLITE_DBCONFIG_ENABLE_TRIGGER, 0, nullptr);
    sqlite3_db_config(handle, SQLITE_DBCONFIG_ENABLE_VIEW, 0, nullptr);
    sqlite3_limit(handle, SQLITE_LIMIT_LENGTH, largestValue);
    return connection;
}

void DatabaseConnection::limitSteps(int steps) const {
    sqlite3_progress_handler(handle_.get(), steps, [](void*) { return 1; }, nullptr);
}

Result<> DatabaseConnection::execute(const std::string& sql) const {
    return resultOf(sqlite3_exec(handle_.get(), sql.c_str(), nullptr, nullptr, nullptr));
}

Result<std::vector<std::string>> DatabaseConnection::query(const std::string& sql) const {
    sqlite3_stmt* prepared = nullptr;
    int code = sqlite3_prepare_v2(handle_.get(), sql.c_str(), -1, &prepared, nullptr);
    const std::unique_ptr<sqlite3_stmt, decltype(&sqlite3_finalize)> statement(prepared, &sqlite3_finalize);
    std::vector<std::string> rows;
    if (code == SQLITE_OK)
        while ((code = sqlite3_step(prepared)) == SQLITE_ROW) {
            const auto* text = reinterpret_cast<const char*>(sqlite3_column_text(prepared, 0));
            rows.emplace_back(text ? text : "");
        }
    if (code != SQLITE_DONE) return std::unexpected(DatabaseEditFailure::ofCode(code));
    return rows;
}

Result<> DatabaseConnection::copyInto(const DatabaseConnection& other) const {
    auto* copy = sqlite3_backup_init(other.handle_.get(), "main", handle_.get(), "main");
    if (!copy) return resultOf(sqlite3_errcode(other.handle_.get()));
    const int step = sqlite3_backup_step(copy, -1), end = sqlite3_backup_finish(copy);
    // The end may report success although the step stopped at a locked database: half a copy.
    return resultOf(step == SQLITE_DONE ? end : step);
}

Result<int> DatabaseConnection::clear(const std::vector<std::string>& tables) const {
    const int before = sqlite3_total_changes(handle_.get());
    if (auto begun = execute("BEGIN IMMEDIATE"); !begun) return std::unexpected(begun.error());

    const auto empty = [&](const std::string& table) -> Result<> {
        if (auto deleted = execute(fmt::format("DELETE FROM \"{}\"", table)); !deleted) return deleted;
        const auto left = query(fmt::format("SELECT count(*) FROM \"{}\"", table));
        if (!left) return std::unexpected(left.error());
        if (*left != std::vector<std::string>{"0"}) return std::unexpected(DatabaseEditFailure::unknownFormat);
        return {};
    };
    Result<> done;
    for (const std::string& table : tables)
        if (done) done = empty(table);
    if (done) done = execute("COMMIT");
    if (done) return sqlite3_total_changes(handle_.get()) - before;
    std::ignore = execute("ROLLBACK"); // the journal beside the file brings back what this can't
    return std::unexpected(done.error());
}

} // namespace norvale
