#pragma once

#include <optional>
#include <string>
#include <string_view>

namespace norvale::SitePages {

/// The language in which the app runs, such as "en".
std::optional<std::string> preferredLanguage();

/// The address of one of the maker's web pages, for a path without a leading "/".
std::optional<std::string> url(std::string_view path, const std::optional<std::string>& language = {});

} // namespace norvale::SitePages
