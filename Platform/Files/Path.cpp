/*
 * Takes paths apart and puts them together as plain text; only `realPath` asks the disk. Most
 * functions first drop slashes at the end, so that "/a/b/" and "/a/b" give the same answer.
 */
#include "Path.h"

#include "ErrorCodes.h"

#include <cstdlib>
#include <memory>
#include <vector>

namespace mac {
namespace {

std::string_view withoutSlashesAtEnd(std::string_view path) {
    // The last character is never removed, so "/" and "//" both end as "/".
    while (path.size() > 1 && path.ends_with('/'))
        path.remove_suffix(1);
    return path;
}

/// Where the last component's extension begins, its dot included; the path's size when it has none.
std::size_t extensionStart(std::string_view path) {
    // Without a slash, npos + 1 wraps to 0, the start of the text. A dot must come after the
    // name's first character and before its last: ".b", "b." and the "b" in "/a.d/b" have no
    // extension.
    auto nameStart = path.rfind('/') + 1;
    auto dot = path.rfind('.');
    bool isExtension = dot != path.npos && dot > nameStart && dot + 1 < path.size();
    return isExtension ? dot : path.size();
}

} // namespace

std::string lastComponent(std::string_view path) {
    path = withoutSlashesAtEnd(path);
    if (path == "/") return "/";
    return std::string(path.substr(path.rfind('/') + 1));
}

std::string parent(std::string_view path) {
    path = withoutSlashesAtEnd(path);
    auto slash = path.rfind('/');
    if (slash == path.npos) return "";
    // The slash is kept at first so that "/a" gives "/" and not an empty text; from "/a/" it is
    // then dropped.
    return std::string(withoutSlashesAtEnd(path.substr(0, slash + 1)));
}

std::string joined(std::string_view parent, std::string_view name) {
    std::string path;
    path.reserve(parent.size() + 1 + name.size());
    path += parent;
    if (!parent.empty() && !parent.ends_with('/')) path += '/';
    path += name;
    return path;
}

bool isInside(std::string_view path, std::string_view folder) {
    // "/" becomes empty, so the slash at the start of "/b" is the one compared. "/ab" isn't inside
    // "/a", nor is "/a/", which has nothing after the slash.
    if (folder.ends_with('/')) folder.remove_suffix(1);
    return path.size() > folder.size() + 1 && path.starts_with(folder) && path[folder.size()] == '/';
}

std::string extension(std::string_view path) {
    path = withoutSlashesAtEnd(path);
    auto start = extensionStart(path);
    return start == path.size() ? "" : std::string(path.substr(start + 1));
}

std::string withoutExtension(std::string_view path) {
    path = withoutSlashesAtEnd(path);
    return std::string(path.substr(0, extensionStart(path)));
}

std::string standardized(std::string_view path) {
    bool isAbsolute = path.starts_with('/');
    std::vector<std::string_view> components;
    while (!path.empty()) {
        auto component = path.substr(0, path.find('/'));
        path.remove_prefix(std::min(component.size() + 1, path.size()));
        if (component.empty() || component == ".") continue;
        // ".." takes back the component before it: "/a/../b" is "/b". With none to take back it
        // vanishes in an absolute path and stays in a relative one: "/../a" is "/a", "../../a" is
        // unchanged. "a/.." gives an empty text.
        bool canGoUp = !components.empty() && components.back() != "..";
        if (component == ".." && canGoUp)
            components.pop_back();
        else if (component != ".." || !isAbsolute)
            components.push_back(component);
    }
    std::string result = isAbsolute ? "/" : "";
    for (auto component : components) {
        if (!result.empty() && !result.ends_with('/')) result += '/';
        result += component;
    }
    return result;
}

std::expected<std::string, int> realPath(const std::string& path) {
    // Given no buffer, `realpath` allocates the result, which `free` must release. It fails when a
    // component doesn't exist.
    std::unique_ptr<char, decltype(&std::free)> resolved(::realpath(path.c_str(), nullptr), &std::free);
    if (!resolved) return std::unexpected(errorCode());
    return resolved.get();
}

} // namespace mac
