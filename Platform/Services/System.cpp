/*
 * Tells the system's version from the property list that the system keeps about itself. The file
 * is read on each call, and "?" stands for what can't be found.
 */
#include "System.h"

#include <Data/PropertyList.h>
#include <Files/AtomicWrite.h>

#include <cstdlib>
#include <string_view>

namespace mac {

static std::string versionText(std::string_view key) {
    auto bytes = readFile("/System/Library/CoreServices/SystemVersion.plist");
    auto list = bytes ? PropertyList::parse(*bytes) : std::unexpected(std::string());
    return list ? list->text(key).value_or("?") : "?";
}

std::string systemVersionText() {
    return "Version " + versionText("ProductVersion") + " (Build " + versionText("ProductBuildVersion") + ")";
}

// Reading stops at the first character that is no digit: "15.5" gives 15, and "?" gives 0.
int systemMajorVersion() { return std::atoi(versionText("ProductVersion").c_str()); }

bool isTranslatedProcess() { return false; } // this machine runs only programs made for it

} // namespace mac
