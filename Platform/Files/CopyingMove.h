#pragma once

#include "OpenedFolder.h"

namespace mac {

/// Moves an entry by copying it, for folders of one disk that the launcher mounted apart (see MountRules.h): the system
/// moves nothing from one mount to another.
///
/// The original goes only when all of it was copied (see TreeCopy.h), has arrived on the disk and is still the same. If
/// anything fails, it stays where it was, and nothing of the copy does, unless a network disk didn't answer: that may
/// yet take the original away. Nothing is replaced (EEXIST).
std::expected<void, int> moveByCopying(const OpenedFolder& from, const std::string& name, const OpenedFolder& to,
                                       const std::string& newName, const Descriptor* held);

} // namespace mac
