#include "PackageTypes.h"

#include "Path.h"

#include <algorithm>
#include <string>

namespace mac {
namespace {

// clang-format off
/// Sorted, in lower case.
constexpr std::string_view packageExtensions[] = {
    "abbu", "action", "aplibrary", "app", "appex", "audiounit", "backupbundle", "band", "bundle", "colorpicker",
    "component", "dext", "dictionary", "docset", "download", "driver", "dsym", "fcpbundle", "help", "imovielibrary",
    "kext", "key", "logicx", "mailbundle", "mdimporter", "menu", "migratedphotolibrary", "mlpackage", "mpkg",
    "musiclibrary", "numbers", "osax", "pages", "photobooth", "photolibrary", "photoslibrary", "pkg", "playground",
    "playgroundbook", "plugin", "prefpane", "qlgenerator", "rtfd", "saver", "scptd", "service", "slideshow",
    "sparsebundle", "systemextension", "theater", "tvlibrary", "wdgt", "webplugin", "workflow", "xcarchive",
    "xcdatamodeld", "xcodeproj", "xctest", "xcworkspace", "xpc",
};
// clang-format on
static_assert(std::ranges::is_sorted(packageExtensions));

char lowercase(char letter) { return letter >= 'A' && letter <= 'Z' ? static_cast<char>(letter - 'A' + 'a') : letter; }

} // namespace

bool isPackage(std::string_view nameOrPath) {
    auto type = extension(nameOrPath);
    std::ranges::transform(type, type.begin(), lowercase);
    return std::ranges::binary_search(packageExtensions, std::string_view(type));
}

} // namespace mac
