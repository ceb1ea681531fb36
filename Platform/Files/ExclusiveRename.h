#pragma once

#include "OpenedFolder.h"

namespace mac {

/// Renames an entry within one mount, also into another folder. It never replaces anything (EEXIST).
///
/// Some file systems (NTFS, exFAT, NFS) can't promise this in one step. There the name is looked at first, by one
/// program of this Mac at a time; what others put there in that very instant is replaced. A network disk may do a move
/// and lose the answer: what has arrived was moved, going by its kind, size and date.
std::expected<void, int> renameExclusively(const OpenedFolder& from, const std::string& name, const OpenedFolder& to,
                                           const std::string& newName);

} // namespace mac
