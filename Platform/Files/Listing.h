#pragma once

#include "Attributes.h"

#include <cstddef>
#include <cstdint>
#include <expected>
#include <functional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

/// Listing a folder together with its items' attributes. Errors are macOS's numbers (see ErrorCodes.h).
namespace mac {

struct FolderEntry {
    std::string name;
    FileStatus status;
};

/// Everything in the folder but "." and "..", in the file system's order. A link at `path` is followed. Items that
/// vanish meanwhile or can't be asked are left out.
std::expected<std::vector<FolderEntry>, int> listFolder(const std::string& path);

/// The same without asking for attributes.
std::expected<std::vector<std::string>, int> namesInFolder(const std::string& path);

/// Only the names of folders; links to folders are none.
std::expected<std::vector<std::string>, int> foldersInFolder(const std::string& path);

} // namespace mac
