#pragma once

#include <string>
#include <string_view>
#include <vector>

/// How every rule of safe deletion compares paths: as texts, after one and the same normalisation. Differently composed
/// forms of a name are equal, upper and lower case differ. The disk is never asked.
namespace norvale {

using PathList = std::vector<std::string>;

/// One form for all ways to compose a name, for tables of names. A name that is no text keeps its bytes and equals only
/// itself.
std::string canonicalName(const std::string& name);

/// Without ".", ".." and slashes at the end; "/" stays "/".
std::string standardizedPath(std::string_view path);

bool isSamePath(std::string_view left, std::string_view right);

/// Everything but "/" is inside "/". Nothing is inside itself.
bool isStrictlyInside(std::string_view path, std::string_view tree);
bool isSameOrInside(std::string_view path, std::string_view tree);

/// Whether the path is one of the trees or inside one. The trees needn't be standardized.
bool isInAnyTree(std::string_view path, const PathList& trees);

/// "/a/b": "a", "b"
PathList pathComponents(std::string_view path);

/// What leads from the tree to a path inside it: "/a" and "/a/b/c": "b", "c".
PathList componentsBelow(std::string_view tree, std::string_view path);

} // namespace norvale
