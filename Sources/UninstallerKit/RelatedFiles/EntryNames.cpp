/*
 * Cuts the names of entries and identifiers into the pieces by which they are compared.
 */
#include "EntryNames.h"

#include <ranges>

namespace norvale {
namespace {

constexpr std::string_view suffixes[] = {".plist", ".savedState", ".binarycookies", ".sfl2", ".sfl3", ".sfl4", ".log"};

} // namespace

std::string_view withoutEntrySuffix(std::string_view name) {
    // At most one suffix goes: "com.example.app.plist.log" becomes "com.example.app.plist".
    for (std::string_view suffix : suffixes)
        if (name.ends_with(suffix)) return name.substr(0, name.size() - suffix.size());
    return name;
}

std::vector<std::string> identifierParts(std::string_view identifier) {
    std::vector<std::string> parts;
    // Stray dots must not add to the count that ProfileIndex takes: "com..example" has two parts.
    for (auto part : std::views::split(identifier, '.'))
        if (!part.empty()) parts.emplace_back(std::string_view(part));
    return parts;
}

} // namespace norvale
