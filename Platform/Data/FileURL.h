#pragma once

#include <optional>
#include <string>
#include <string_view>

namespace mac {

/// "file:///Users/ann/My%20Files/": the bytes of an absolute path, percent-encoded, so that any name survives.
/// A folder's URL ends with a slash.
std::string fileURL(std::string_view path, bool isFolder = false);

/// The path of a file URL, byte for byte, without a closing slash. Nothing for other URLs, URLs of another computer,
/// broken percent signs and paths that hold a zero byte.
std::optional<std::string> pathFromURL(std::string_view url);

/// Whether the URL was made for a folder.
bool isFolderURL(std::string_view url);

/// Percent-encodes every byte that `isPlain` refuses.
std::string percentEncode(std::string_view bytes, bool (*isPlain)(char));

/// Nothing when a percent sign isn't followed by two hexadecimal digits.
std::optional<std::string> percentDecode(std::string_view text);

} // namespace mac
