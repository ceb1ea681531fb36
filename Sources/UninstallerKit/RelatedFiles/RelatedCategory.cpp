#include "RelatedCategory.h"

#include <Data/CaseNames.h>
#include <Text/Localized.h>

#include <array>

namespace norvale {
namespace {

constexpr std::array titles = {
    "Application Support",
    "Caches",
    "Preferences",
    "Containers",
    "Group Containers",
    "Saved State",
    "Web Data",
    "Logs",
    "Crash Reports",
    "Launch Agents & Daemons",
    "Privileged Helpers",
    "Plugins",
    "Application Scripts",
    "Recent Documents",
    "Installation Receipts",
};
static_assert(titles.size() == mac::allCases<RelatedCategory>.size());

} // namespace

std::string displayName(RelatedCategory category) {
    return mac::localized(titles.at(static_cast<std::size_t>(category)));
}

} // namespace norvale
