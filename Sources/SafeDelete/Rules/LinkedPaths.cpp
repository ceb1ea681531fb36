/*
 * Extends the protection of a home folder to the places where its protected folders lead as links,
 * found once at construction and compared with resolved items afterwards.
 */
#include "LinkedPaths.h"

#include "ProtectedPaths.h"

#include <Files/Attributes.h>
#include <Files/Path.h>

#include <algorithm>

namespace norvale {
namespace {

PathList targetsOfLinks(const PathList& folders, const std::string& home) {
    PathList targets;
    for (const auto& folder : folders) {
        auto path = mac::joined(home, folder);
        auto target = mac::realPath(path); // a folder above may be the link
        if (target && *target != path) targets.push_back(*target);
    }
    return targets;
}

} // namespace

// The lists are built from `home_`, so it must stay declared before them. As it is resolved
// already, a target differs only through a link below it.
LinkedPaths::LinkedPaths(const std::string& home) :
    home_(mac::realPath(standardizedPath(home)).value_or(standardizedPath(home))),
    locations_(targetsOfLinks(ProtectedPaths::protectedLocations(), home_)),
    trees_(targetsOfLinks(ProtectedPaths::protectedTrees(), home_)) {}

bool LinkedPaths::isProtected(const std::string& realItem, const PathList& extraTrees) const {
    // If "Library/Caches" leads to "Store/Caches", then "Store" stays too, since removing it would
    // take the target along.
    auto isOrHolds = [&](const std::string& folder) { return isSameOrInside(folder, realItem); };
    return ProtectedPaths::isProtected(realItem, home_, extraTrees) || isInAnyTree(realItem, trees_) ||
           std::ranges::any_of(trees_, isOrHolds) || std::ranges::any_of(locations_, isOrHolds);
}

} // namespace norvale
