/*
 * Turns the roots of a rule into paths on this disk. A root with a star is expanded one folder
 * level at a time against real listings, and each result must pass isAccepted; other roots are
 * only rewritten into full paths. Listings stay in listed_ for the life of the resolver, so later
 * changes on disk go unseen.
 */
#include "RuleRoots.h"

#include "Log.h"
#include "RuleLoader.h"

#include <Files/Listing.h>
#include <Files/Path.h>
#include <SafeDelete/HomePaths.h>
#include <SafeDelete/PathRules.h>
#include <SafeDelete/UserTempRoots.h>

#include <algorithm>
#include <unistd.h>

namespace norvale {
namespace {

/// The folder names that the stars of a root stand for.
std::vector<std::string> wildcardNames(const std::string& expanded, const std::string& root) {
    const PathList names = pathComponents(expanded), pieces = pathComponents(root);
    std::vector<std::string> found;
    for (std::size_t index = 0; index < std::min(names.size(), pieces.size()); ++index)
        if (pieces[index].contains('*')) found.push_back(names[index]);
    return found;
}

} // namespace

RootResolver::RootResolver(std::string home, std::optional<std::string> tempBase) :
    home_(std::move(home)), tempBase_(std::move(tempBase)) {}

std::vector<ResolvedRoot> RootResolver::resolve(const CleanupRule& rule, bool isReadable,
                                                const NamePatterns& skippedNames) {
    std::vector<ResolvedRoot> resolved;
    for (const std::string& root : rule.roots) {
        if (root.contains('*')) {
            // Only roots with a star need listings, so a rule without access still gets its fixed
            // roots.
            if (!isReadable) continue;
            for (std::string& path : expandPattern(root))
                if (isAccepted(path, root, rule, skippedNames)) resolved.push_back({std::move(path), true});
        } else if (UserTempRoots::isTempRootTemplate(root)) {
            resolved.push_back({UserTempRoots::expand(root, ::getuid(), tempBase_)});
        } else if (root.starts_with("~/")) {
            resolved.push_back({pathInHome(root, home_)});
        } else {
            resolved.push_back({standardizedPath(root)});
        }
    }
    return resolved;
}

bool RootResolver::isAccepted(const std::string& path, const std::string& root, const CleanupRule& rule,
                              const NamePatterns& skippedNames) const {
    const std::string candidate = displayPath(path, home_);
    // The loader checked the root with its star in place; a real folder name can still break the
    // same rules, such as one with "[" in it.
    if (!RuleLoader::isAllowedHomeRoot(candidate)) {
        Log::cleanup.error("Expanded root rejected: " + candidate + " (rule " + rule.id + ")");
        return false;
    }
    return std::ranges::none_of(wildcardNames(candidate, root), [&](const std::string& name) {
        return matchesAny(rule.excludeRoots, name) || matchesAny(skippedNames, name);
    });
}

std::vector<std::string> RootResolver::expandPattern(const std::string& root) {
    std::vector<std::string> paths = {standardizedPath(home_)};
    for (const std::string& piece : pathComponents(root.substr(2))) {
        std::vector<std::string> next;
        for (const std::string& path : paths) {
            // A fixed piece is added without a look at the disk, so a result that ends in one
            // needn't exist.
            if (!piece.contains('*')) {
                next.push_back(mac::joined(path, piece));
                continue;
            }
            for (const std::string& name : foldersIn(path))
                if (matchesAny({piece}, name)) next.push_back(mac::joined(path, name));
        }
        paths = std::move(next);
    }
    // Sorting makes the result independent of the order of the listings.
    std::ranges::sort(paths);
    return paths;
}

const std::vector<std::string>& RootResolver::foldersIn(const std::string& folder) {
    const auto [known, isNew] = listed_.try_emplace(folder);
    // A folder that can't be listed is remembered as empty and not tried again.
    if (isNew) known->second = mac::foldersInFolder(folder).value_or(std::vector<std::string>());
    return known->second;
}

} // namespace norvale
