#include "ExclusiveRename.h"

#include "ErrorCodes.h"

#include <Data/Uuid.h>

#include <cstdio>
#include <fcntl.h>

namespace mac {
namespace {

using Result = std::expected<void, int>;

/// May replace an empty folder, or any file.
Result rename(const OpenedFolder& from, const std::string& name, const OpenedFolder& to, const std::string& newName) {
    return systemResult(::renameat(from.descriptor().get(), name.c_str(), to.descriptor().get(), newName.c_str()));
}

Result makeFile(const OpenedFolder& folder, const std::string& name) {
    const Descriptor made(
        ::openat(folder.descriptor().get(), name.c_str(), O_WRONLY | O_CREAT | O_EXCL | O_CLOEXEC, 0600));
    return made.isOpen() ? Result() : std::unexpected(errorCode());
}

/// Removes the empty entry that holds the name for an item. The item may yet arrive, at any moment: so the entry gets a
/// name first that no move aims at, and goes only if it isn't the item by then.
void removePlaceholder(const OpenedFolder& folder, const std::string& name, const EntryStatus& item) {
    if (const auto there = folder.status(name); there && there->identity == item.identity) return; // it has arrived
    const auto aside = ".moving-" + Uuid::random().text();
    (void)rename(folder, name, folder, aside); // this answer may be lost, too
    const auto taken = folder.status(aside);
    const bool isPlaceholder = taken && taken->identity != item.identity;
    const auto remove = item.isFolder() ? &OpenedFolder::removeFolder : &OpenedFolder::removeFile;
    if (!isPlaceholder || !(folder.*remove)(aside)) (void)rename(folder, aside, folder, name);
}

Result renameOverPlaceholder(const OpenedFolder& from, const std::string& name, const OpenedFolder& to,
                             const std::string& newName, const EntryStatus& item) {
    if (auto made = item.isFolder() ? to.makeFolder(newName) : makeFile(to, newName); !made) return made;
    auto moved = rename(from, name, to, newName);
    if (!moved) removePlaceholder(to, newName, item);
    return moved;
}

} // namespace

Result renameExclusively(const OpenedFolder& from, const std::string& name, const OpenedFolder& to,
                         const std::string& newName) {
    const auto item = from.status(name);
    if (!item) return std::unexpected(item.error());
    auto moved = systemResult(
        ::renameat2(from.descriptor().get(), name.c_str(), to.descriptor().get(), newName.c_str(), RENAME_NOREPLACE));
    if (moved) return moved;
    if (moved.error() == ErrorCode::invalidArgument) moved = renameOverPlaceholder(from, name, to, newName, *item);
    if (moved || from.status(name) != std::unexpected(ErrorCode::noSuchFile)) return moved;
    const auto arrived = to.status(newName);
    return arrived && arrived->identity == item->identity ? Result() : moved;
}

} // namespace mac
