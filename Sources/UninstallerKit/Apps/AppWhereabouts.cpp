/*
 * Asks the known applications for an identifier's paths, then drops those in the home's .Trash or
 * under a "/.Trashes/" folder.
 */
#include "AppWhereabouts.h"

#include <Files/Path.h>
#include <SafeDelete/PathRules.h>

namespace norvale {

std::vector<std::string> AppWhereabouts::apps(const std::string& identifier) const {
    auto paths = known.paths(identifier);
    std::erase_if(paths, [trash = mac::joined(home, ".Trash")](const std::string& path) {
        return isSameOrInside(path, trash) || path.contains("/.Trashes/");
    });
    return paths;
}

} // namespace norvale
