#include "PrivacyTraceKind.h"

#include <Text/Localized.h>

#include <string_view>

namespace norvale {

constexpr std::string_view titles[] = {
    "Browsing History", "Searches",       "Downloads List",    "Cookies",
    "Form Entries",     "Recent Tabs",    "Website Data",      "Recent Applications",
    "Recent Documents", "Recent Servers", "Open Recent Menus",
};
static_assert(std::size(titles) == mac::allCases<PrivacyTraceKind>.size());

std::string title(PrivacyTraceKind kind) { return mac::localized(titles[static_cast<std::size_t>(kind)]); }

} // namespace norvale
