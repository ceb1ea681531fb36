/*
 * Turns paths into their short form with "~" and back, by text alone.
 */
#include "HomePaths.h"

#include "PathRules.h"

namespace norvale {

std::string displayPath(std::string_view path, std::string_view home) {
    std::string standardized = standardizedPath(path);
    const std::string folder = standardizedPath(home);
    // The added slash keeps "/Users/anna" from matching the home folder "/Users/ann".
    if (standardized.starts_with(folder + "/")) standardized.replace(0, folder.size(), "~");
    return standardized;
}

std::string pathInHome(std::string_view text, std::string_view home) {
    // Drops "~/" unchecked; a text of fewer than two characters throws.
    return standardizedPath(std::string(home) + "/" + std::string(text.substr(2)));
}

} // namespace norvale
