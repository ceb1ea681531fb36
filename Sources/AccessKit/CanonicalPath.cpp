/*
 * Resolves links, or keeps the given path if that fails, then standardizes the result.
 */
#include "CanonicalPath.h"

#include <Files/Path.h>

#include <filesystem>

namespace norvale {

std::string canonicalPath(const std::string& path) {
    std::error_code error;
    auto resolved = std::filesystem::weakly_canonical(path, error);
    return mac::standardized(error ? path : resolved.native());
}

} // namespace norvale
