#pragma once

#include <string>

#include "View.h"

namespace mac {

/// The icon that the Finder shows for a file, a folder or an app, in all the room that it gets.
View fileIcon(const std::string& path);

/// The icon of programs that have none of their own.
View executableIcon();

} // namespace mac
