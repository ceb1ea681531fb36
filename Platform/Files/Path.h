#pragma once

#include <expected>
#include <string>
#include <string_view>

/// A path is a string of bytes, with "/" between its components and none at its end (but for "/" itself, and where a
/// function says so).
namespace mac {

/// "/a/b.txt" and "/a/b.txt/": "b.txt". "/": "/".
std::string lastComponent(std::string_view path);

/// "/a/b": "/a". "/a" and "/": "/". "a": "".
std::string parent(std::string_view path);

/// "/a" and "b": "/a/b". "/" and "b": "/b". An empty parent gives the name alone.
std::string joined(std::string_view parent, std::string_view name);

/// Whether the path leads to something in the folder, at any depth, going by the text alone.
bool isInside(std::string_view path, std::string_view folder);

/// What follows the last dot of the last component: "/a/b.tar.gz": "gz". Empty for "b", ".b" and "b.".
std::string extension(std::string_view path);

/// "/a/b.tar.gz": "/a/b.tar". The path itself when it has no extension.
std::string withoutExtension(std::string_view path);

/// Without ".", "..", doubled slashes and a slash at the end. Asks no disk: links stay as they are.
std::string standardized(std::string_view path);

/// The path without links, as the disk knows it, or an error code (see ErrorCodes.h).
std::expected<std::string, int> realPath(const std::string& path);

} // namespace mac
