#pragma once

#include <string>

/// Another program's SQLite database, before SQLite opens it for writing.
namespace norvale::DatabaseFile {

/// Whether that harms nothing: it is a plain file without a write-ahead log, and its journal leads to no other file.
bool mayBeWritten(const std::string& file);

/// A program that is killed while it changes the database leaves the change half done, and a journal that undoes it.
/// Does what that program would at its next start. Leaves alone what another program has locked.
void undoCutOffChange(const std::string& file);

} // namespace norvale::DatabaseFile
