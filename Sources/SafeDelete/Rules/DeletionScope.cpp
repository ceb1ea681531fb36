/*
 * Answers each question about a scope by visiting the variant that holds it, so that the rules for
 * the different parts of the disk stay apart. The path as requested is judged by `isProtected`,
 * the resolved root by `allowsRealRoot`, and the resolved item by `protectsRealItem`. The last two
 * exist because a link can make a harmless looking path end elsewhere. Paths are compared as
 * texts, so both sides of a comparison must be in the same form, either as requested or resolved.
 */
#include "DeletionScope.h"

#include "ProtectedPaths.h"
#include "SpaceLensLock.h"
#include "SystemItemRoots.h"
#include "SystemRoots.h"
#include "UserFileRules.h"
#include "UserTempRoots.h"
#include "UserTrash.h"

#include <Data/Match.h>
#include <Files/Attributes.h>
#include <Files/Path.h>

#include <algorithm>

namespace norvale {
namespace {

using Scope = DeletionScope;
using mac::Match;

// Standardizes before it resolves. Empty when the path can't be resolved, which the checks below
// take as a refusal.
std::optional<std::string> realPath(const std::string& path) {
    auto real = mac::realPath(standardizedPath(path));
    if (!real) return std::nullopt;
    return *real;
}

// `path` must already be resolved; only the tree is resolved here. A missing tree, or one that
// can't be resolved, holds nothing, so the answer is false.
bool isSameOrInsideRealPath(const std::string& path, const std::optional<std::string>& tree) {
    auto real = tree ? realPath(*tree) : std::nullopt;
    return real && isSameOrInside(path, *real);
}

// Falls back to the standardized text when the home folder can't be resolved, so that the rules
// that need a home folder still get one to compare with.
std::string realHome(const std::string& home) { return realPath(home).value_or(standardizedPath(home)); }

std::string firstOr(const PathList& roots, const std::string& otherwise) {
    return roots.empty() ? otherwise : roots.front();
}

/// The application root that the request's root is, or is in.
std::optional<std::string> applicationRoot(const Scope::Applications& scope, const std::string& requestRoot) {
    // Unlike `ApplicationRoots::root`, this also accepts the root itself, because a request may
    // start right there. The url is returned unresolved, and the caller resolves it.
    auto root = std::ranges::find_if(scope.roots, [&](const ApplicationRoot& candidate) {
        return isSameOrInside(standardizedPath(requestRoot), standardizedPath(candidate.url));
    });
    if (root == scope.roots.end()) return std::nullopt;
    return root->url;
}

bool isOneOf(const PathList& roots, const std::string& path) {
    return std::ranges::any_of(
        roots, [&](const std::string& root) { return isSamePath(standardizedPath(path), standardizedPath(root)); });
}

// The request must name the Trash folder itself, not something inside it, and that folder must
// resolve to the very root that was found. Only then is the disk asked whether it is a folder of
// the expected user: a folder at the right path with another owner is refused.
bool isRealTrash(const Scope::UserTrash& trash, const std::string& realRoot, const std::string& requestRoot) {
    auto real = realPath(trash.directory);
    if (!isOneOf({trash.directory}, requestRoot) || !real || !isSamePath(*real, realRoot)) return false;
    auto status = mac::fileStatus(standardizedPath(trash.directory));
    return status && status->isFolder() && status->owner == trash.uid;
}

} // namespace

// The visitor needs a case for each type in `Kind`: a new scope doesn't compile until it has its
// rule here. `extraTrees` goes to each rule, since the rule alone decides how the two combine.
bool DeletionScope::isProtected(const std::string& item, const PathList& extraTrees) const {
    return std::visit(
        Match{
            [&](const Home& scope) { return ProtectedPaths::isProtected(item, scope.home, extraTrees); },
            [&](const Applications& scope) { return ApplicationRoots::isProtected(item, scope.roots, extraTrees); },
            [&](const SystemItems& scope) { return SystemItemRoots::isProtected(item, scope.roots, extraTrees); },
            [&](const UserFiles& scope) {
                return UserFileRules::isProtected(item, scope.roots, scope.home, extraTrees);
            },
            [&](const SpaceLensItems& scope) { return SpaceLensLocks::isProtected(item, scope.home, extraTrees); },
            [&](const UserTemp& scope) { return UserTempRoots::isProtected(item, scope.roots, extraTrees); },
            [&](const UserTrash& scope) { return UserTrashRoots::isProtected(item, scope.directory, extraTrees); },
            [&](const System&) { return SystemRoots::isProtected(item, extraTrees); },
        },
        kind_);
}

bool DeletionScope::allowsRealRoot(const std::string& realRoot, const std::string& requestRoot) const {
    return std::visit(
        Match{
            [&](const Home& scope) {
                // The home folder is resolved as well, because `realRoot` is. When that fails,
                // nothing is allowed. The home folder itself is no acceptable root, only what lies
                // inside it.
                auto home = realPath(scope.home);
                return home && isStrictlyInside(realRoot, *home);
            },
            [&](const Applications& scope) {
                // A request for "/Applications/Utilities" belongs to the root "/Applications", and
                // must really lie in the place that this root resolves to. A link that leads out
                // of it is refused.
                return isSameOrInsideRealPath(realRoot, applicationRoot(scope, requestRoot));
            },
            [&](const SystemItems& scope) {
                // Here the request's root must be one of the scope's roots, not a folder inside
                // one. It is resolved afresh and compared with `realRoot`, so a root that leads
                // somewhere else by now is refused.
                auto real = realPath(requestRoot);
                return isOneOf(scope.roots, requestRoot) && real && isSamePath(realRoot, *real);
            },
            [&](const UserFiles& scope) { return UserFileRoots::isUserArea(realRoot, scope.home); },
            [&](const SpaceLensItems& scope) { return UserFileRoots::isUserArea(realRoot, scope.home); },
            [&](const UserTemp& scope) { return UserTempRoots::isRealRoot(realRoot, scope.roots); },
            [&](const UserTrash& scope) { return isRealTrash(scope, realRoot, requestRoot); },
            [&](const System&) { return isSameOrInsideRealPath(realRoot, SystemRoots::removalRoot(requestRoot)); },
        },
        kind_);
}

bool DeletionScope::protectsRealItem(const std::string& realItem, const std::string& realRoot,
                                     const PathList& extraTrees) const {
    // Decided by the request's own path and root; no link may lead into what is never touched.
    const auto isForbidden = [&](const auto&) { return isInAnyTree(realItem, extraTrees); };
    // Scopes that use `isForbidden` check only the extra trees here. Home also looks at where its
    // protected folders lead, and the two scopes for the user's own files run their full rule
    // again on the real path.
    return std::visit(Match{
                          [&](const Home& scope) { return scope.linked.isProtected(realItem, extraTrees); },
                          [&](const Applications& scope) { return isForbidden(scope); },
                          [&](const SystemItems& scope) { return isForbidden(scope); },
                          [&](const UserFiles& scope) {
                              // The resolved item needs a resolved root and home folder beside it.
                              // With a home folder that is reached through a link, the texts would
                              // share no beginning and the rule would judge the item wrongly.
                              return UserFileRules::isProtected(realItem, {realRoot}, realHome(scope.home), extraTrees);
                          },
                          [&](const SpaceLensItems& scope) {
                              return SpaceLensLocks::isProtected(realItem, realHome(scope.home), extraTrees);
                          },
                          [&](const UserTemp& scope) { return isForbidden(scope); },
                          [&](const UserTrash& scope) { return isForbidden(scope); },
                          [&](const System& scope) { return isForbidden(scope); },
                      },
                      kind_);
}

// What a scope doesn't name stays false, the default in `Manners`. So a new scope that returns an
// empty value may not delete for good, but it doesn't check for open apps or refuse linked folders
// either.
DeletionScope::Manners DeletionScope::manners() const {
    return std::visit(Match{
                          [](const Home&) { return Manners{.checksRunningApps = true, .allowsRemoveMode = true}; },
                          [](const Applications&) { return Manners{.checksRunningApps = true}; },
                          [](const SystemItems&) { return Manners{.checksRunningApps = true}; },
                          [](const UserFiles&) { return Manners{.refusesLinkedFolders = true}; },
                          [](const SpaceLensItems&) { return Manners{.refusesLinkedFolders = true}; },
                          [](const UserTemp&) { return Manners{.checksRunningApps = true, .allowsRemoveMode = true}; },
                          [](const UserTrash&) { return Manners{.allowsRemoveMode = true}; },
                          [](const System&) { return Manners{.checksRunningApps = true, .allowsRemoveMode = true}; },
                      },
                      kind_);
}

// A scope with several roots is measured by its first one, even if the others lie on another
// volume. The fallbacks give a usable folder when the list of roots is empty.
std::string DeletionScope::spaceProbe() const {
    return std::visit(Match{
                          [](const Home& scope) { return scope.home; },
                          [](const Applications& scope) {
                              return scope.roots.empty() ? std::string("/Applications") : scope.roots.front().url;
                          },
                          [](const SystemItems&) { return std::string("/Library"); },
                          [](const UserFiles& scope) { return firstOr(scope.roots, scope.home); },
                          [](const SpaceLensItems& scope) { return scope.home; },
                          [](const UserTemp& scope) { return firstOr(scope.roots, "/private/tmp"); },
                          [](const UserTrash& scope) { return scope.directory; },
                          [](const System&) { return std::string("/Library"); },
                      },
                      kind_);
}

} // namespace norvale
