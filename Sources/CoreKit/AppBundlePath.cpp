/*
 * Walks the path from the left and returns it up to the first component that ends in ".app":
 * "/Applications/A.app/Contents/MacOS/A" gives "/Applications/A.app".
 */
#include "AppBundlePath.h"

namespace norvale {

std::optional<std::string> AppBundlePath::bundlePath(std::string_view executablePath) {
    for (std::size_t start = 0; start < executablePath.size();) {
        // Without a further slash find() gives npos, which min() turns into the end of the path.
        auto end = std::min(executablePath.find('/', start), executablePath.size());
        if (executablePath.substr(start, end - start).ends_with(".app"))
            return std::string(executablePath.substr(0, end));
        start = end + 1;
    }
    return {};
}

} // namespace norvale
