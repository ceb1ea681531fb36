/*
 * Confines removal to three trees of system caches and logs. Unlike a rule for direct children, it
 * lets items go at any depth, but keeps the root folders themselves and whatever lies in an extra
 * tree.
 */
#include "SystemRoots.h"

#include <algorithm>

namespace norvale::SystemRoots {

const PathList& removalRoots() {
    static const PathList roots = {"/Library/Caches", "/Library/Logs", "/private/var/log"};
    return roots;
}

// The log store counts as a system root here but lies in no removal root, so isProtected still
// refuses it.
bool isSystemRoot(const std::string& path) {
    auto standardized = standardizedPath(path);
    return isUnifiedLogStore(standardized) ||
           std::ranges::any_of(removalRoots(), [&](const std::string& root) { return isSamePath(standardized, root); });
}

std::optional<std::string> removalRoot(const std::string& item) {
    auto path = standardizedPath(item);
    // The first match is enough, because none of the removal roots lies inside another.
    auto root =
        std::ranges::find_if(removalRoots(), [&](const std::string& tree) { return isSameOrInside(path, tree); });
    if (root == removalRoots().end()) return std::nullopt;
    return *root;
}

bool isProtected(const std::string& item, const PathList& extraTrees) {
    auto path = standardizedPath(item);
    auto root = removalRoot(path);
    // The missing root must be tested first, since the next test dereferences it.
    return !root || isSamePath(path, *root) || isInAnyTree(path, extraTrees);
}

bool isUnifiedLogStore(const std::string& path) { return isSamePath(standardizedPath(path), unifiedLogStorePath); }

} // namespace norvale::SystemRoots
