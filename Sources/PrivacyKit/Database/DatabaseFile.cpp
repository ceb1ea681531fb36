#include "DatabaseFile.h"

#include "DatabaseConnection.h"

#include <Files/Attributes.h>

#include <array>
#include <fstream>
#include <sqlite3.h>
#include <string_view>

namespace norvale::DatabaseFile {
namespace {

std::string journalOf(const std::string& file) { return file + "-journal"; }

bool isPlainFile(const std::string& file) {
    const auto status = mac::fileStatus(file);
    return status && status->isFile() && status->linkCount == 1;
}

/// Whether the file has these bytes at its start or its end.
bool hasBytes(const std::string& path, std::string_view bytes, std::ios::seekdir side) {
    std::string found(bytes.size(), '\0');
    std::ifstream file(path, std::ios::binary);
    file.seekg(side == std::ios::end ? -std::ssize(bytes) : 0, side).read(found.data(), std::ssize(found));
    return found == bytes;
}

/// Stands at the start of a journal that is still needed, and at the end of one that names another file.
constexpr std::string_view journalMark = "\xd9\xd5\x05\xf9\x20\xa1\x63\xd7";

/// SQLite writes to the journal, too. Under a second name that would be somebody's other file. And it deletes the file
/// that a journal names: it takes it for the list of the databases that were changed together.
bool hasLinkedJournal(const std::string& file) {
    const auto journal = journalOf(file);
    return mac::fileStatus(journal) && (!isPlainFile(journal) || hasBytes(journal, journalMark, std::ios::end));
}

/// Asked before SQLite opens the file: on closing it would write the log back and delete it.
bool hasWriteAheadLog(const std::string& file) {
    constexpr std::size_t versions = 18; // for writing and for reading: 2 stands for a log
    std::array<char, versions + 2> head{};
    std::ifstream(file, std::ios::binary).read(head.data(), head.size());
    return head[versions] == 2 || head[versions + 1] == 2 || mac::fileExists(file + "-wal");
}

} // namespace

bool mayBeWritten(const std::string& file) {
    return isPlainFile(file) && !hasLinkedJournal(file) && !hasWriteAheadLog(file);
}

void undoCutOffChange(const std::string& file) {
    if (!mayBeWritten(file) || !hasBytes(journalOf(file), journalMark, std::ios::beg)) return;
    // SQLite takes an empty file for a new database, and deletes the journal with what is left of the old one.
    if (!hasBytes(file, "SQLite format 3", std::ios::beg)) return;
    const auto database = DatabaseConnection::open(file, SQLITE_OPEN_READWRITE);
    if (database) std::ignore = database->query("PRAGMA schema_version"); // the first read undoes it
}

} // namespace norvale::DatabaseFile
