#pragma once

#include <string_view>

namespace mac {

/// Whether a folder of this name is a package, which people see as one file: an app, a photo library. Cheap enough to
/// be asked for every folder of a scan.
bool isPackage(std::string_view nameOrPath);

} // namespace mac
