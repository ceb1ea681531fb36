#include "System.h"

#include <Data/PropertyList.h>
#include <Files/AtomicWrite.h>

namespace mac {

std::string systemVersionText() {
    auto bytes = readFile("/System/Library/CoreServices/SystemVersion.plist");
    auto list = bytes ? PropertyList::parse(*bytes) : std::unexpected(std::string());
    auto text = [&](std::string_view key) {
        auto value = list ? list->find(key) : nullptr;
        return value && value->string() ? *value->string() : "?";
    };
    return "Version " + text("ProductVersion") + " (Build " + text("ProductBuildVersion") + ")";
}

bool isTranslatedProcess() { return false; } // this machine runs only programs made for it

} // namespace mac
