/*
 * Lists a folder's names, its subfolders' names or its entries with their status. All three read
 * through readNames, which leaves out "." and ".." and gives either the full list or an error,
 * never a part. The names come in the order of the file system, unsorted.
 */
#include "Listing.h"

#include "ErrorCodes.h"

#include <dirent.h>
#include <fcntl.h>
#include <memory>
#include <sys/stat.h>

namespace mac {
namespace {

/// The names that `isWanted` accepts: it is given the open folder and an entry.
std::expected<std::vector<std::string>, int> readNames(const std::string& path, auto isWanted) {
    std::unique_ptr<DIR, int (*)(DIR*)> folder(::opendir(path.c_str()), &::closedir);
    if (!folder) return std::unexpected(errorCode());
    std::vector<std::string> names;
    for (;;) {
        // readdir returns null both at the end and on an error, and only errno tells them apart.
        // It is reset each time round because isWanted may have changed it.
        errno = 0;
        auto* entry = ::readdir(folder.get());
        if (!entry && errno != 0) return std::unexpected(errorCode());
        if (!entry) return names;
        std::string name = entry->d_name;
        if (name != "." && name != ".." && isWanted(folder.get(), *entry)) names.push_back(std::move(name));
    }
}

/// Not every file system says in its listing what an entry is.
bool isFolder(DIR* folder, const dirent& entry) {
    // A link to a folder doesn't count as one, neither here nor in the status below, which isn't
    // allowed to follow it.
    if (entry.d_type != DT_UNKNOWN) return entry.d_type == DT_DIR;
    struct stat status;
    return ::fstatat(::dirfd(folder), entry.d_name, &status, AT_SYMLINK_NOFOLLOW) == 0 && S_ISDIR(status.st_mode);
}

} // namespace

std::expected<std::vector<std::string>, int> namesInFolder(const std::string& path) {
    return readNames(path, [](DIR*, const dirent&) { return true; });
}

std::expected<std::vector<std::string>, int> foldersInFolder(const std::string& path) {
    return readNames(path, isFolder);
}

std::expected<std::vector<FolderEntry>, int> listFolder(const std::string& path) {
    auto names = namesInFolder(path);
    if (!names) return std::unexpected(names.error());
    Descriptor folder(::open(path.c_str(), O_PATH | O_DIRECTORY | O_CLOEXEC));
    if (!folder.isOpen()) return std::unexpected(errorCode());
    std::vector<FolderEntry> entries;
    entries.reserve(names->size());
    // An entry whose status can't be read, for instance because it was removed since the names
    // were listed, is left out without an error.
    for (auto& name : *names)
        if (auto status = fileStatus(folder, name)) entries.push_back({std::move(name), *status});
    return entries;
}

} // namespace mac
