/*
 * Decides whether an item is a whole app that may go: its path must pass the tests of root,
 * ending, depth and nesting before the disk is asked about the folder itself.
 */
#include "ApplicationRoots.h"

#include <Files/Attributes.h>
#include <Files/Path.h>

#include <algorithm>

namespace norvale::ApplicationRoots {

Roots standard(const std::string& home) { return {{"/Applications", 2}, {mac::joined(home, "Applications"), 3}}; }

std::optional<ApplicationRoot> root(const std::string& item, const Roots& roots) {
    auto path = standardizedPath(item);
    auto found = std::ranges::find_if(
        roots, [&](const ApplicationRoot& root) { return isStrictlyInside(path, standardizedPath(root.url)); });
    if (found == roots.end()) return std::nullopt;
    return *found;
}

bool isProtected(const std::string& item, const Roots& roots, const PathList& extraTrees) {
    auto path = standardizedPath(item);
    auto found = root(path, roots);
    if (!found || !path.ends_with(".app")) return true;

    auto names = componentsBelow(standardizedPath(found->url), path);
    // The app's own name counts: "/Applications/Utilities/X.app" gives two names and fits a depth
    // of 2, one more folder gives three and is refused.
    if (std::cmp_greater(names.size(), found->maxDepth)) return true;
    auto isApp = [](const std::string& name) { return name.ends_with(".app"); };
    // The root holds the path strictly, so there is at least one name and `end() - 1` is valid. It
    // leaves out the app's own name.
    if (std::any_of(names.begin(), names.end() - 1, isApp)) return true;

    auto status = mac::fileStatus(path);
    if (!status) return false; // reported as not found
    if (!status->isFolder() || (status->flags & mac::FileFlags::restricted) != 0) return true;
    return isInAnyTree(path, extraTrees);
}

bool isRemovableApp(const std::string& item, const Roots& roots) { return !isProtected(item, roots, {}); }

} // namespace norvale::ApplicationRoots
