/*
 * Makes the name to show from the text of a path, not from what the bundle says about itself.
 */
#include "OpenApp.h"

#include <Files/Path.h>

namespace norvale {

std::string OpenApp::displayName() const { return appDisplayName(bundlePath); }

std::string appDisplayName(std::string_view path) {
    constexpr std::string_view ending = ".app";
    auto name = mac::lastComponent(path);
    if (name.ends_with(ending)) name.resize(name.size() - ending.size());
    return name;
}

} // namespace norvale
