/*
 * Gives `readFile` a limit of 16,777,216 bytes and turns every failure, parse errors included,
 * into an empty list.
 */
#include "PropertyListFile.h"

#include "AtomicWrite.h"

namespace mac {

PropertyList readPropertyList(const std::string& file) {
    constexpr std::size_t largest = 16 << 20;
    auto bytes = readFile(file, largest);
    if (!bytes) return {};
    auto list = PropertyList::parse(*bytes);
    return list && list->dictionary() ? std::move(*list) : PropertyList();
}

} // namespace mac
