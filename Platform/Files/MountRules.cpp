/*
 * Decides from the path's text alone which mounts merely put home and system folders in place; the
 * overload with a descriptor first joins the open folder's path and the name.
 */
#include "MountRules.h"

#include "Path.h"

#include <algorithm>

namespace mac {
namespace {

// With everything inside them.
constexpr std::string_view systemTrees[] = {
    "/usr",  "/bin",         "/sbin", "/lib",           "/lib64",
    "/etc",  "/private/etc", "/run",  "/tmp/.X11-unix", "/private/tmp/.X11-unix",
    "/root", "/home"};
// Mount points themselves; only what is mounted inside them is hidden.
constexpr std::string_view systemMounts[] = {"/dev", "/proc"};

} // namespace

bool isHomeMount(std::string_view path) {
    // A Library is judged by the folder around it: "/Users/ann/Library" becomes "/Users/ann",
    // whose last slash is at 6, the length of "/Users". "/Users/ann/Documents" has it at 10 and
    // fails.
    if (lastComponent(path) == "Library") path = path.substr(0, path.rfind('/'));
    return isInside(path, "/Users") && path.rfind('/') == std::string_view("/Users").size();
}

bool isHomeMount(const Descriptor& folder, std::string_view name) { return isHomeMount(joined(pathOf(folder), name)); }

bool isLaunchersMount(std::string_view path) {
    return isHomeMount(path) ||
           std::ranges::any_of(systemTrees, [&](auto tree) { return path == tree || isInside(path, tree); }) ||
           std::ranges::any_of(systemMounts, [&](auto tree) { return isInside(path, tree); });
}

} // namespace mac
