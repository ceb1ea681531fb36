#include "DuplicateRules.h"

#include <Files/Attributes.h>
#include <Files/Path.h>
#include <Text/Compare.h>

#include <algorithm>

namespace norvale {
namespace {

constexpr std::string_view programExtensions[] = {"exe", "dll", "sys", "ocx",   "drv",
                                                  "nls", "pak", "so",  "dylib", "jar"};

} // namespace

bool DuplicateRules::shouldDescend(std::string_view name, const std::string& path, std::uint32_t flags) const {
    return name != "drive_c" && base_.shouldDescend(name, path, flags) && !mac::fileExists(mac::joined(path, ".git"));
}

bool DuplicateRules::shouldInclude(std::string_view name, const std::string& path, std::uint32_t flags) const {
    return base_.shouldInclude(name, path, flags) &&
           std::ranges::count(programExtensions, mac::lowercased(mac::extension(name))) == 0;
}

} // namespace norvale
