/*
 * Takes over what the walk found about a file, and derives the lock from its path alone.
 */
#include "DuplicateFile.h"

namespace norvale {

DuplicateFile::DuplicateFile(const FoundFile& file) :
    path(file.path),
    fileID(file.fileID),
    logicalSize(file.logicalSize),
    allocatedSize(file.allocatedSize),
    linkCount(file.linkCount),
    creationDate(file.creationDate),
    modificationDate(file.modificationDate),
    addedDate(file.addedDate),
    lock(DuplicateLock::resolve(file.path)) {}

} // namespace norvale
