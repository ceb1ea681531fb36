#pragma once

#include <string>
#include <string_view>

#include "Image.h"

namespace mac {

/// The picture that an app's bundle names as its icon, if it has one that can be read. Remembered for each app.
Picture appIcon(const std::string& appPath);

/// The largest picture of an icon file that is kept as PNG, as icons are today; empty when there is none.
std::string_view pictureInIconFile(std::string_view file);

} // namespace mac
