#include "Listing.h"

#include "ErrorCodes.h"

#include <dirent.h>
#include <fcntl.h>
#include <memory>

namespace mac {

std::expected<std::vector<std::string>, int> namesInFolder(const std::string& path) {
    std::unique_ptr<DIR, int (*)(DIR*)> folder(::opendir(path.c_str()), &::closedir);
    if (!folder) return std::unexpected(errorCode());
    std::vector<std::string> names;
    for (;;) {
        errno = 0;
        auto* entry = ::readdir(folder.get());
        if (!entry && errno != 0) return std::unexpected(errorCode());
        if (!entry) return names;
        std::string name = entry->d_name;
        if (name != "." && name != "..") names.push_back(std::move(name));
    }
}

std::expected<std::vector<FolderEntry>, int> listFolder(const std::string& path) {
    auto names = namesInFolder(path);
    if (!names) return std::unexpected(names.error());
    Descriptor folder(::open(path.c_str(), O_PATH | O_DIRECTORY | O_CLOEXEC));
    if (!folder.isOpen()) return std::unexpected(errorCode());
    std::vector<FolderEntry> entries;
    entries.reserve(names->size());
    for (auto& name : *names)
        if (auto status = fileStatus(folder, name)) entries.push_back({std::move(name), *status});
    return entries;
}

} // namespace mac
