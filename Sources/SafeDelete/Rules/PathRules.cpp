/*
 * Compares paths name by name, so that "/a/bc" never counts as inside "/a/b". Plain byte
 * comparison settles the common cases, and only paths with characters beyond ASCII are split and
 * normalized. The comparing functions expect standardized paths; `isInAnyTree` standardizes its
 * trees, but not the path.
 */
#include "PathRules.h"

#include <Data/Utf8.h>
#include <Files/Path.h>

#include <algorithm>
#include <unicode/bytestream.h>
#include <unicode/normalizer2.h>

namespace norvale {
namespace {

bool isASCII(std::string_view text) {
    return std::ranges::all_of(text, [](char byte) { return static_cast<unsigned char>(byte) < 0x80; });
}

/// Whether the path begins with all components of the tree.
bool beginsWith(std::string_view path, std::string_view tree) {
    auto names = pathComponents(path), treeNames = pathComponents(tree);
    return names.size() >= treeNames.size() && std::equal(treeNames.begin(), treeNames.end(), names.begin(),
                                                          [](const std::string& left, const std::string& right) {
                                                              return left == right ||
                                                                     canonicalName(left) == canonicalName(right);
                                                          });
}

} // namespace

std::string canonicalName(const std::string& name) {
    // ASCII is already in its final form, and bytes that aren't valid text can't be normalized.
    // Both come back unchanged, as does a name for which ICU reports an error.
    if (isASCII(name) || !mac::isValidText(name)) return name;
    UErrorCode error = U_ZERO_ERROR;
    std::string result;
    icu::StringByteSink<std::string> sink(&result);
    const auto* form = icu::Normalizer2::getNFDInstance(error);
    if (U_SUCCESS(error)) form->normalizeUTF8(0, name, sink, nullptr, error);
    return U_SUCCESS(error) ? result : name;
}

std::string standardizedPath(std::string_view path) { return mac::standardized(path); }

bool isSamePath(std::string_view left, std::string_view right) {
    if (left == right) return true;
    // Differing ASCII texts can't become equal by normalizing. Both must be ASCII, since a
    // character beyond it can decompose to a plain letter.
    if (isASCII(left) && isASCII(right)) return false;
    return pathComponents(left).size() == pathComponents(right).size() && beginsWith(left, right);
}

bool isStrictlyInside(std::string_view path, std::string_view tree) {
    // The root needs its own case: it ends in the slash that the next test looks for after the
    // tree.
    if (tree == "/") return path != "/";
    // For "/a/bc" and "/a/b" the next byte is "c", so the answer is no. A combining mark there
    // also makes it another name.
    if (path.starts_with(tree)) return path.size() > tree.size() && path[tree.size()] == '/';
    if (isASCII(path) && isASCII(tree)) return false;
    return pathComponents(path).size() > pathComponents(tree).size() && beginsWith(path, tree);
}

bool isSameOrInside(std::string_view path, std::string_view tree) {
    return isSamePath(path, tree) || isStrictlyInside(path, tree);
}

bool isInAnyTree(std::string_view path, const PathList& trees) {
    return std::ranges::any_of(trees,
                               [&](const std::string& tree) { return isSameOrInside(path, standardizedPath(tree)); });
}

PathList pathComponents(std::string_view path) {
    PathList components;
    while (!path.empty()) {
        auto component = path.substr(0, path.find('/'));
        // Takes the slash along; the minimum covers the last name, which has none.
        path.remove_prefix(std::min(component.size() + 1, path.size()));
        if (!component.empty()) components.emplace_back(component);
    }
    return components;
}

PathList componentsBelow(std::string_view tree, std::string_view path) {
    auto components = pathComponents(path);
    // Only counts names and doesn't check that the path is inside the tree. The minimum keeps a
    // shorter path from erasing past its end.
    auto count = std::min(pathComponents(tree).size(), components.size());
    components.erase(components.begin(), components.begin() + static_cast<std::ptrdiff_t>(count));
    return components;
}

} // namespace norvale
