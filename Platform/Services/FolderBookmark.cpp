#include "FolderBookmark.h"

#include <Data/PropertyList.h>
#include <Files/Attributes.h>
#include <Files/ErrorCodes.h>
#include <Files/Path.h>

#include <filesystem>
#include <map>
#include <mutex>
#include <utility>

namespace mac {

namespace {

std::mutex mutex;
std::map<std::string, int> accesses;

std::optional<std::uint64_t> folderID(const std::string& path) {
    auto status = fileStatus(path);
    if (!status || !status->isFolder()) return {};
    return status->fileID;
}

std::optional<std::string> renamedFolder(const std::string& path, std::uint64_t id) {
    std::error_code error;
    for (const auto& item : std::filesystem::directory_iterator(parent(path), error))
        if (folderID(item.path()) == id) return item.path();
    return {};
}

} // namespace

std::expected<std::string, std::string> makeBookmark(const std::string& path) {
    auto resolved = realPath(path);
    if (!resolved) return std::unexpected(errorText(resolved.error()));
    auto id = folderID(*resolved);
    if (!id) return std::unexpected("“" + lastComponent(path) + "” is not a folder.");
    return PropertyList(PropertyList::Dictionary{{"path", PropertyList::Data{*resolved}}, {"id", *id}}).binary();
}

std::expected<ResolvedBookmark, std::string> resolveBookmark(std::string_view bookmark) {
    auto values = PropertyList::parse(bookmark);
    auto path = values ? values->find("path") : nullptr;
    auto id = values ? values->find("id") : nullptr;
    if (!path || !path->data() || !id || !id->unsignedInteger())
        return std::unexpected("The data is not in the correct format.");

    const auto& known = path->data()->bytes;
    auto idNow = folderID(known);
    if (idNow == *id->unsignedInteger()) return ResolvedBookmark{known, false};
    if (auto renamed = renamedFolder(known, *id->unsignedInteger())) return ResolvedBookmark{*renamed, true};
    if (idNow) return ResolvedBookmark{known, true};
    return std::unexpected("The folder “" + lastComponent(known) + "” doesn’t exist.");
}

FolderAccess::FolderAccess(const std::string& path) {
    if (!folderExists(path)) return;
    path_ = path;
    std::lock_guard lock(mutex);
    ++accesses[path_];
}

FolderAccess::FolderAccess(FolderAccess&& other) noexcept : path_(std::exchange(other.path_, {})) {}

FolderAccess& FolderAccess::operator=(FolderAccess&& other) noexcept {
    FolderAccess ended(std::move(*this));
    path_ = std::exchange(other.path_, {});
    return *this;
}

FolderAccess::~FolderAccess() {
    if (path_.empty()) return;
    std::lock_guard lock(mutex);
    if (--accesses[path_] == 0) accesses.erase(path_);
}

int FolderAccess::count(const std::string& path) {
    std::lock_guard lock(mutex);
    auto found = accesses.find(path);
    return found == accesses.end() ? 0 : found->second;
}

} // namespace mac
