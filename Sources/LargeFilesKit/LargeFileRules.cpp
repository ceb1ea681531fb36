/*
 * Decides where a search for the user's files goes: one rule says whether to enter a folder, the
 * other whether to report a file, and both leave out hidden items.
 */
#include "LargeFileRules.h"

#include <Files/Attributes.h>
#include <Files/PackageTypes.h>
#include <Files/Path.h>
#include <SafeDelete/UserFileRules.h>

#include <algorithm>

namespace norvale {
namespace {

bool isHidden(std::string_view name, std::uint32_t flags) {
    return name.starts_with('.') || (flags & mac::FileFlags::hidden) != 0;
}

} // namespace

// Resolved first because folders are compared with it as full paths; if that fails, the
// standardized form has to do.
LargeFileRules::LargeFileRules(const std::string& home) :
    excludedPaths_{mac::joined(mac::realPath(home).value_or(mac::standardized(home)), "Library")} {}

bool LargeFileRules::shouldDescend(std::string_view name, const std::string& path, std::uint32_t flags) const {
    return !isHidden(name, flags) && std::ranges::count(UserFileRules::skippedFolderNames(), name) == 0 &&
           !excludedPaths_.contains(path) && !mac::isPackage(name);
}

bool LargeFileRules::shouldInclude(std::string_view name, const std::string&, std::uint32_t flags) const {
    return !isHidden(name, flags) && !UserFileRules::isDatabaseFile(name);
}

} // namespace norvale
