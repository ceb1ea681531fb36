/*
 * Limits removal to the direct children of a list of system folders. The path is standardized, its
 * parent is compared with the roots, and then roots, Apple's own names and the extra trees are
 * held back. The checks take the list as a parameter, so they work the same with other roots than
 * the ones built here.
 */
#include "SystemItemRoots.h"

#include <Files/Path.h>
#include <Text/Compare.h>

#include <algorithm>

namespace norvale::SystemItemRoots {
namespace {

bool isRoot(const std::string& path, const PathList& roots) {
    return std::ranges::any_of(roots,
                               [&](const std::string& root) { return isSamePath(path, standardizedPath(root)); });
}

} // namespace

const PathList& libraryFolderNames() {
    static const PathList names = {
        "Internet Plug-Ins",         "PreferencePanes", "QuickLook", "Spotlight",     "Audio/Plug-Ins/HAL",
        "Audio/Plug-Ins/Components", "Screen Savers",   "Services",  "Input Methods", "ColorPickers",
        "CoreMediaIO/Plug-Ins/DAL",
    };
    return names;
}

const PathList& roots() {
    // Built once, at the first call, and then shared. The relative names are put below
    // "/Library/", so "Audio/Plug-Ins/HAL" becomes "/Library/Audio/Plug-Ins/HAL".
    static const PathList roots = [] {
        PathList paths = {
            "/Library/Application Support",
            "/Library/Preferences",
            "/Library/Caches",
            "/Library/Logs",
            "/Library/Logs/DiagnosticReports",
            "/Library/LaunchAgents",
            "/Library/LaunchDaemons",
            "/Library/PrivilegedHelperTools",
        };
        for (const auto& name : libraryFolderNames())
            paths.push_back("/Library/" + name);
        paths.push_back(receiptsPath);
        return paths;
    }();
    return roots;
}

bool isProtected(const std::string& item, const PathList& roots, const PathList& extraTrees) {
    auto path = standardizedPath(item);
    // A root can lie directly in another one: "/Library/Logs/DiagnosticReports" is a child of
    // "/Library/Logs", and without the second test it could be removed as a whole.
    if (!isDirectChild(path, roots) || isRoot(path, roots)) return true;
    if (mac::lowercased(mac::lastComponent(path)).starts_with("com.apple.")) return true;
    return isInAnyTree(path, extraTrees);
}

bool isRemovable(const std::string& item, const PathList& roots) { return !isProtected(item, roots, {}); }

bool isDirectChild(const std::string& item, const PathList& roots) {
    auto path = standardizedPath(item);
    // "/" has no folder above it, so it is ruled out before its parent is compared.
    return path != "/" && isRoot(mac::parent(path), roots);
}

} // namespace norvale::SystemItemRoots
