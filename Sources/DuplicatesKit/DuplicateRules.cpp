/*
 * Narrows the rules for large files: a folder or file must pass those of the base and also the
 * tests here, which go by exact folder names, file extensions and a look for a Git folder.
 */
#include "DuplicateRules.h"

#include <Files/Attributes.h>
#include <Files/Path.h>
#include <Text/Compare.h>

#include <algorithm>

namespace norvale {
namespace {

constexpr std::string_view programExtensions[] = {"exe", "dll", "sys", "ocx",   "drv",
                                                  "nls", "pak", "so",  "dylib", "jar"};

/// What lies there is needed at its place: programs, their parts and pictures, and mail that a program keeps.
constexpr std::string_view skippedFolderNames[] = {"drive_c",  "bin",          "site-packages",   "Pods",
                                                   "Carthage", "PackageCache", "Assets.xcassets", "cur"};

/// "libx.so.9", as on Linux.
bool isNumberedLibrary(std::string_view name) {
    // In "libx.so.9" the suffix starts at 4, and from 8 on there is only "9", so it matches;
    // "libx.so.conf" doesn't.
    const auto suffix = name.rfind(".so.");
    return suffix != name.npos && name.find_first_not_of("0123456789.", suffix + 4) == name.npos;
}

} // namespace

bool DuplicateRules::shouldDescend(std::string_view name, const std::string& path, std::uint32_t flags) const {
    // The disk is asked last, for folders that passed the cheaper tests.
    return std::ranges::count(skippedFolderNames, name) == 0 && base_.shouldDescend(name, path, flags) &&
           !mac::fileExists(mac::joined(path, ".git"));
}

bool DuplicateRules::shouldInclude(std::string_view name, const std::string& path, std::uint32_t flags) const {
    // The extension of "libx.so.9" is not "so", hence the extra test.
    return base_.shouldInclude(name, path, flags) && !isNumberedLibrary(name) &&
           std::ranges::count(programExtensions, mac::lowercased(mac::extension(name))) == 0;
}

} // namespace norvale
