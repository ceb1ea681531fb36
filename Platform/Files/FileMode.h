#pragma once

#include <sys/stat.h>

#include "Attributes.h"

namespace mac {

/// The kind of file that a mode tells.
inline FileKind kindOf(unsigned mode) {
    if (S_ISREG(mode)) return FileKind::file;
    if (S_ISDIR(mode)) return FileKind::folder;
    if (S_ISLNK(mode)) return FileKind::link;
    return FileKind::other;
}

} // namespace mac
