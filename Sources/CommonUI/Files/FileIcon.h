#pragma once

#include <Views/FileIcons.h>

#include "Views.h"

namespace norvale {

/// The Finder's icon of a file, at the size of a row; without a path that of a program.
struct FileIcon {
    std::optional<std::string> path;
    View body(Context&) const { return (path ? fileIcon(*path) : executableIcon()).frame(28, 28); }
};

} // namespace norvale
