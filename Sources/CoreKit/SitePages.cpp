#include "SitePages.h"

#include <Services/Bundle.h>

#include <algorithm>
#include <array>
#include <utility>

namespace norvale {

namespace {

/// The key of the Info dictionary that holds the site's address, with a "/" at its end.
constexpr std::string_view addressKey = "NorvaleSiteAddress";
constexpr std::string_view defaultAddress = "https://www.norvale.example/";

/// Languages whose pages lie in the folder of another one.
constexpr std::array<std::pair<std::string_view, std::string_view>, 3> folders{{
    {"es-MX", "es-419"},
    {"es-US", "es-419"},
    {"fr-CA", "fr"},
}};

std::string folderOf(std::string_view language) {
    auto known = std::ranges::find(folders, language, [](const auto& row) { return row.first; });
    return std::string(known == folders.end() ? language : known->second);
}

} // namespace

std::optional<std::string> SitePages::preferredLanguage() {
    auto languages = mac::Bundle::main().preferredLocalizations();
    if (languages.empty()) return {};
    return languages.front();
}

std::optional<std::string> SitePages::url(std::string_view path, const std::optional<std::string>& language) {
    auto url = mac::Bundle::main().infoText(addressKey).value_or(std::string(defaultAddress));
    if (language && *language != "en") url += folderOf(*language) + "/";
    url += path;
    bool isAddress = std::ranges::all_of(url, [](unsigned char c) { return c > ' ' && c < 0x7f; });
    if (!isAddress) return {};
    return url;
}

} // namespace norvale
