/*
 * Turns paths into file URLs for JSON and back, and reports values it can't use through the
 * fields' fail.
 */
#include "PathCoding.h"

#include <Data/FileURL.h>

namespace norvale {

std::string encodePath(const std::string& path) { return mac::fileURL(path); }

std::optional<std::string> optionalPath(mac::JsonFields& fields, std::string_view key) {
    auto url = fields.optional<std::string>(key);
    if (!url) return std::nullopt;
    auto path = mac::pathFromURL(*url);
    if (!path) {
        fields.fail(std::string(key) + ": \"" + *url + "\" is not a file URL");
        return std::nullopt;
    }
    // The root is left out, as it would become "//".
    if (mac::isFolderURL(*url) && *path != "/") *path += '/';
    return path;
}

std::string requiredPath(mac::JsonFields& fields, std::string_view key) {
    auto path = optionalPath(fields, key);
    if (!path) fields.fail("\"" + std::string(key) + "\" is missing");
    // After a fault the path is empty, so the fault must be looked at first.
    return path.value_or("");
}

} // namespace norvale
