#pragma once

#include <string>
#include <string_view>

/// "~" and the home folder. Paths are compared as texts: the home folder must be free of links.
namespace norvale {

/// "/Users/ann/Library": "~/Library". The home folder itself and what lies outside it stay as they are.
std::string displayPath(std::string_view path, std::string_view home);

/// The path of a text that begins with "~/".
std::string pathInHome(std::string_view text, std::string_view home);

} // namespace norvale
