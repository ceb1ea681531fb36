#pragma once

#include "Descriptor.h"

#include <string_view>

/// On a Mac, the home folders lie on the startup disk. Here a home folder and the Library in it can be mounts of their
/// own, made by the launcher like the system's folders: they must not look like other volumes.
namespace mac {

/// "/Users/ann" and "/Users/ann/Library".
bool isHomeMount(std::string_view path);
bool isHomeMount(const Descriptor& folder, std::string_view name);

/// Every mount that the launcher makes only to have the system's and the user's folders in place.
bool isLaunchersMount(std::string_view path);

} // namespace mac
