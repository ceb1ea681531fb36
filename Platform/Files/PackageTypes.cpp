/*
 * Judges a folder by its name's extension: a known type decides, and the list serves suffixes
 * without one.
 */
#include "PackageTypes.h"

#include "FileType.h"
#include "Path.h"

#include <Text/Compare.h>
#include <algorithm>

namespace mac {
namespace {

/// Packages whose type isn't known.
constexpr std::string_view untypedPackages[] = {"abbu",       "audiounit", "colorpicker", "component",
                                                "dictionary", "driver",    "fcpbundle",   "mailbundle",
                                                "osax",       "slideshow", "xctest"};

} // namespace

bool isPackage(std::string_view nameOrPath) {
    auto suffix = extension(nameOrPath);
    if (suffix.empty()) return false;
    // A type that is found has the last word, even for a listed suffix. Without one,
    // "Tests.XCTEST" still matches "xctest", as case is ignored.
    if (auto type = FileType::ofFolders(suffix)) return type->conformsTo("com.apple.package");
    return std::ranges::any_of(untypedPackages, [&](auto package) { return equalIgnoringCase(package, suffix); });
}

} // namespace mac
