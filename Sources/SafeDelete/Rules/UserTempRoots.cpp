/*
 * Turns templates into the temporary folders of one user and decides what in them may go. expand
 * fills in the user number and, if asked, another temporary folder; the results are the roots that
 * the two checks take. isProtected judges an item by its path and owner, while isRealRoot confirms
 * that a resolved root is still the folder that was meant.
 */
#include "UserTempRoots.h"

#include <Files/Attributes.h>
#include <Files/ErrorCodes.h>
#include <Files/Path.h>

#include <algorithm>
#include <unistd.h>

namespace norvale::UserTempRoots {
namespace {

constexpr std::string_view templates[] = {
    "/private/tmp/claude-{uid}/s",
};

bool isOwnFolder(const std::string& path) {
    auto status = mac::fileStatus(path);
    return status && status->isFolder() && status->owner == ::getuid();
}

/// Only a sandbox refuses that, which shows the folder that the user chose and nothing around it.
bool isRefused(const std::string& path) {
    auto status = mac::fileStatus(path);
    return !status && status.error() == mac::ErrorCode::accessDenied;
}

} // namespace

bool isTempRootTemplate(const std::string& path) { return std::ranges::count(templates, path) > 0; }

std::string expand(const std::string& pathTemplate, std::uint32_t uid, const std::optional<std::string>& tmpFolder) {
    constexpr std::string_view placeholder = "{uid}", systemTmp = "/private/tmp";
    auto path = pathTemplate;
    for (auto place = path.find(placeholder); place != path.npos; place = path.find(placeholder))
        path.replace(place, placeholder.size(), std::to_string(uid));
    // Just the prefix "/private/tmp" is replaced and the slash after it stays. With the number 501
    // and the folder "/work/tmp", the template becomes "/work/tmp/claude-501/s".
    if (tmpFolder && path.starts_with("/private/tmp/")) path.replace(0, systemTmp.size(), standardizedPath(*tmpFolder));
    return path;
}

PathList roots(std::uint32_t uid, const std::optional<std::string>& tmpFolder) {
    PathList roots;
    for (auto pathTemplate : templates)
        roots.push_back(expand(std::string(pathTemplate), uid, tmpFolder));
    return roots;
}

bool isProtected(const std::string& item, const PathList& roots, const PathList& extraTrees) {
    auto path = standardizedPath(item);
    bool isInRoot = std::ranges::any_of(
        roots, [&](const std::string& root) { return isStrictlyInside(path, standardizedPath(root)); });
    if (!isInRoot || isInAnyTree(path, extraTrees)) return true;
    auto status = mac::fileStatus(path);
    if (!status) return false; // reported as not found
    // Compares with the user that runs the process, not with the number from which the roots were
    // made.
    return status->owner != ::getuid();
}

bool isRealRoot(const std::string& realRoot, const PathList& roots) {
    return std::ranges::any_of(roots, [&](const std::string& root) {
        auto path = standardizedPath(root), folder = mac::parent(path);
        // Links are resolved just down to the shared folder, and the last two names are added back
        // as written. If either were a link, the real root would differ from this path and the
        // comparison would fail.
        auto shared = mac::realPath(mac::parent(folder));
        if (!shared || !isOwnFolder(path) || !(isOwnFolder(folder) || isRefused(folder))) return false;
        return isSamePath(realRoot,
                          mac::joined(*shared, mac::joined(mac::lastComponent(folder), mac::lastComponent(path))));
    });
}

} // namespace norvale::UserTempRoots
