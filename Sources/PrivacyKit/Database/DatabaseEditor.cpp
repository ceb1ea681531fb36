#include "DatabaseEditor.h"

#include "DatabaseConnection.h"
#include "DatabaseFile.h"

#include <Data/Uuid.h>
#include <Files/Path.h>

#include <algorithm>
#include <filesystem>
#include <sqlite3.h>

namespace norvale {
namespace {

template <class T = void>
using Result = DatabaseConnection::Result<T>;
using Texts = std::vector<std::string>;

std::unexpected<DatabaseEditFailure> failure(DatabaseEditFailure why) { return std::unexpected(std::move(why)); }

/// From here on no other program can use the database, until it is closed.
Result<> lock(const DatabaseConnection& database) {
    const auto mode = database.query("PRAGMA journal_mode");
    if (!mode) return failure(mode.error());
    if (*mode == Texts{"wal"}) return failure(DatabaseEditFailure::unknownFormat);
    // The journal holds what is removed, and must not outlive it. Once the database is locked, SQLite would keep it.
    for (const char* sql : {"PRAGMA journal_mode=TRUNCATE", "PRAGMA locking_mode=EXCLUSIVE", "PRAGMA secure_delete=ON",
                            "PRAGMA temp_store=MEMORY"})
        if (auto done = database.execute(sql); !done) return done;
    const auto taken = database.execute("BEGIN EXCLUSIVE");
    return taken ? database.execute("COMMIT") : taken;
}

Result<Texts> chosenTables(const DatabaseConnection& database, const DatabaseEditor::TableChooser& chooser) {
    const auto names = database.query("SELECT name FROM sqlite_master WHERE type='table' AND name NOT LIKE 'sqlite_%'");
    if (!names) return failure(names.error());
    const std::set<std::string> present(names->begin(), names->end());
    auto chosen = chooser(present);
    const bool isKnown =
        chosen && std::ranges::all_of(*chosen, [&](const std::string& name) { return present.contains(name); });
    if (!isKnown) return failure(DatabaseEditFailure::unknownFormat);
    return std::move(*chosen);
}

/// Of what is on the disk: pages still in memory would hide what went wrong on the way there.
Result<> check(const DatabaseConnection& database) {
    if (auto emptied = database.execute("PRAGMA shrink_memory"); !emptied) return emptied;
    const auto report = database.query("PRAGMA quick_check(1)");
    if (!report) return failure(report.error());
    if (*report != Texts{"ok"}) return failure(DatabaseEditFailure::damaged);
    return {};
}

void removeQuietly(const std::string& file) {
    std::error_code error;
    std::filesystem::remove(file, error);
}

/// A copy of the database in a file of its own.
class Backup {
public:
    explicit Backup(const DatabaseEditor& editor) :
        editor_(editor), name_(mac::Uuid::random().text()), path_(mac::joined(editor.backupFolder, name_)) {}
    ~Backup() {
        if (!isKept_) removeQuietly(path_);
    }
    Backup(const Backup&) = delete;
    Backup& operator=(const Backup&) = delete;

    Result<> make(const DatabaseConnection& database) const {
        if (editor_.backupFolder.empty()) return failure(DatabaseEditFailure::ofCode(SQLITE_CANTOPEN));
        const auto copy = DatabaseConnection::open(path_, SQLITE_OPEN_READWRITE | SQLITE_OPEN_CREATE);
        return copy ? database.copyInto(*copy) : failure(copy.error());
    }

    /// The database is damaged, so this is the only sound copy until it has been copied back.
    DatabaseEditFailure restore(const DatabaseConnection& database) {
        leaveBackupFolder();
        isKept_ = true;
        const auto copy = DatabaseConnection::open(path_, SQLITE_OPEN_READONLY);
        const Result<> restored = copy ? copy->copyInto(database) : failure(copy.error());
        isKept_ = !restored;
        if (restored) return DatabaseEditFailure::damaged;
        auto why = restored.error();
        why.keptBackup = path_;
        return why;
    }

private:
    /// That folder is removed with all it holds.
    void leaveBackupFolder() {
        namespace fs = std::filesystem;
        std::error_code error;
        fs::permissions(path_, fs::perms::owner_read | fs::perms::owner_write, error);
        fs::create_directories(editor_.keptFolder, error);
        for (const auto& folder : {editor_.keptFolder, mac::parent(editor_.backupFolder)}) {
            const auto place = mac::joined(folder, "Database backup " + name_);
            fs::rename(path_, place, error);
            if (error) continue;
            path_ = place;
            return;
        }
    }

    const DatabaseEditor& editor_;
    std::string name_, path_;
    bool isKept_ = false;
};

} // namespace

std::expected<int, DatabaseEditFailure> DatabaseEditor::edit(const std::string& file, const TableChooser& chooser,
                                                             const std::function<void()>& beforehand) const {
    if (!DatabaseFile::mayBeWritten(file)) return failure(DatabaseEditFailure::unknownFormat);
    const auto database = DatabaseConnection::open(file, SQLITE_OPEN_READWRITE);
    if (!database) return failure(database.error());
    if (auto locked = lock(*database); !locked) return failure(locked.error());
    const auto tables = chosenTables(*database, chooser);
    if (!tables) return failure(tables.error());
    if (auto sound = check(*database); !sound) return failure(sound.error());

    Backup backup(*this);
    if (auto made = backup.make(*database); !made) return failure(made.error());
    beforehand();
    const auto removed = database->clear(*tables);
    if (!removed) return failure(removed.error());
    std::ignore = database->execute("VACUUM"); // without room for it the file stays as large as it was
    if (!check(*database)) return failure(backup.restore(*database));
    return *removed;
}

} // namespace norvale
