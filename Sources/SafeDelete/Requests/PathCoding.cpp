/*
 * Converts paths to file URLs for JSON and back, and handles the fields that hold a plain path
 * where the text allows it. Faults go to the caller's JsonFields, so reading can carry on with the
 * next field.
 */
#include "PathCoding.h"

#include <Data/FileURL.h>
#include <Data/Utf8.h>

#include <algorithm>

namespace norvale {

std::string encodePath(const std::string& path) { return mac::fileURL(path); }

// A missing field and a bad URL both give nothing, but only the bad URL is noted as a fault.
std::optional<std::string> optionalPath(mac::JsonFields& fields, std::string_view key) {
    auto url = fields.optional<std::string>(key);
    if (!url) return std::nullopt;
    auto path = mac::pathFromURL(*url);
    if (!path) {
        fields.fail(std::string(key) + ": \"" + *url + "\" is not a file URL");
        return std::nullopt;
    }
    // Puts back the slash that marks a folder. The root is already just a slash and would become
    // "//".
    if (mac::isFolderURL(*url) && *path != "/") *path += '/';
    return path;
}

std::string requiredPath(mac::JsonFields& fields, std::string_view key) {
    auto path = optionalPath(fields, key);
    if (!path) fields.fail("\"" + std::string(key) + "\" is missing");
    // The empty string only lets the caller finish building its struct; the fault noted above
    // tells that the path is unusable.
    return path.value_or("");
}

std::string pathText(const std::string& path) { return mac::isValidText(path) ? path : mac::fileURL(path); }

/// A plain path begins with a slash.
std::string pathOfText(const std::string& text) { return mac::pathFromURL(text).value_or(text); }

std::vector<std::string> pathTexts(std::vector<std::string> paths) {
    std::ranges::transform(paths, paths.begin(), pathText);
    return paths;
}

std::vector<std::string> pathsOfTexts(std::vector<std::string> texts) {
    std::ranges::transform(texts, texts.begin(), pathOfText);
    return texts;
}

} // namespace norvale
