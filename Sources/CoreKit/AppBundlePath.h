#pragma once

#include <optional>
#include <string>
#include <string_view>

namespace norvale::AppBundlePath {

/// The outermost ".app" bundle on the path of an executable.
std::optional<std::string> bundlePath(std::string_view executablePath);

} // namespace norvale::AppBundlePath
