#pragma once

#include "OpenedFolder.h"

namespace mac {

/// Moves an entry for a program in a sandbox, to which folders of one disk are mounts of their own: the system moves
/// nothing from one mount to another. It happens where nothing is covered, and only between the very folders that the
/// program has open and may change (else EACCES or EPERM).
std::expected<void, int> moveUncovered(const OpenedFolder& from, const std::string& name, const OpenedFolder& to,
                                       const std::string& newName, const Descriptor* held);

} // namespace mac
