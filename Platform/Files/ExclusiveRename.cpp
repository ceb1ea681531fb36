#include "ExclusiveRename.h"

#include "ErrorCodes.h"

#include <cstdio>
#include <mutex>

namespace mac {
namespace {

using Result = std::expected<void, int>;

Result renameToFreeName(const OpenedFolder& from, const std::string& name, const OpenedFolder& to,
                        const std::string& newName) {
    static std::mutex oneAtATime;
    const std::lock_guard lock(oneAtATime);
    const auto taken = to.status(newName);
    if (taken) return std::unexpected(ErrorCode::fileExists);
    if (taken.error() != ErrorCode::noSuchFile) return std::unexpected(taken.error());
    auto moved =
        systemResult(::renameat(from.descriptor().get(), name.c_str(), to.descriptor().get(), newName.c_str()));
    return moved || !to.status(newName) ? moved : Result(); // only the answer was lost
}

} // namespace

Result renameExclusively(const OpenedFolder& from, const std::string& name, const OpenedFolder& to,
                         const std::string& newName) {
    const auto item = from.status(name);
    if (!item) return std::unexpected(item.error());
    auto moved = systemResult(
        ::renameat2(from.descriptor().get(), name.c_str(), to.descriptor().get(), newName.c_str(), RENAME_NOREPLACE));
    if (moved) return moved;
    if (moved.error() == ErrorCode::invalidArgument) moved = renameToFreeName(from, name, to, newName);
    if (moved || from.status(name) != std::unexpected(ErrorCode::noSuchFile)) return moved;
    const auto arrived = to.status(newName);
    return arrived && arrived->identity == item->identity ? Result() : moved;
}

} // namespace mac
