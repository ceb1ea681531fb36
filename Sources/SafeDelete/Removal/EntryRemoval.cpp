#include "EntryRemoval.h"

#include "TreeRemoval.h"

namespace norvale {
namespace {

constexpr std::size_t maxDepthInTrash = 64;

} // namespace

RemovedEntry removeEntry(const SafeDeleter& deleter, const mac::OpenedItem& item, DeletionMode mode) {
    if (mode == DeletionMode::remove) {
        auto maxDepth = deleter.scope.get<DeletionScope::UserTrash>() ? maxDepthInTrash : TreeRemoval::anyDepth;
        return {TreeRemoval(item.folder, deleter.isCancelled, maxDepth).remove(item.name), std::nullopt};
    }
    auto trashed = deleter.trash(item);
    if (trashed) return {DeletionResult::trashed, *trashed};
    if (!item.folder.status(item.name)) return {SkipReason::notFound, std::nullopt};
    if (!item.liesIn(item.folder, item.name)) return {SkipReason::changedSinceScan, std::nullopt};
    return {DeletionResult::failure(trashed.error()), std::nullopt};
}

} // namespace norvale
