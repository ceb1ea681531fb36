#include "System.h"

#include <Data/PropertyList.h>
#include <Files/AtomicWrite.h>

namespace mac {

std::string systemVersionText() {
    auto bytes = readFile("/System/Library/CoreServices/SystemVersion.plist");
    auto list = bytes ? PropertyList::parse(*bytes) : std::unexpected(std::string());
    auto text = [&](std::string_view key) { return list ? list->text(key).value_or("?") : "?"; };
    return "Version " + text("ProductVersion") + " (Build " + text("ProductBuildVersion") + ")";
}

bool isTranslatedProcess() { return false; } // this machine runs only programs made for it

} // namespace mac
