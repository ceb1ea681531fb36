#pragma once

#include "DatabaseEditFailure.h"

#include <expected>
#include <functional>
#include <optional>
#include <set>
#include <string>
#include <vector>

namespace norvale {

/// Empties tables of another program's SQLite database, which holds things that nobody may lose.
///
/// Whatever goes wrong, a full disk and the end of the program included, the file is as before or lacks exactly the
/// rows of those tables. Nothing else in this program may open the file meanwhile: closing it would drop the lock.
struct DatabaseEditor {
    /// The tables to empty, out of those in the database; nothing when this isn't the database one knows.
    using TableChooser = std::function<std::optional<std::vector<std::string>>(const std::set<std::string>&)>;

    /// Exists, and only the user can enter it. Without one nothing is edited.
    std::string backupFolder;
    /// Where a backup is kept that has become the only sound copy.
    std::string keptFolder;

    /// Answers how many rows were removed. `beforehand` is run once nothing stands in the way: the database is locked,
    /// sound and backed up, and has all its rows. Blocks: for workers.
    std::expected<int, DatabaseEditFailure>
    edit(const std::string& file, const TableChooser& chooser, const std::function<void()>& beforehand = [] {}) const;
};

} // namespace norvale
