#pragma once

#include <SafeDelete/PutBack.h>

#include <optional>
#include <string>

/// Putting back into the folders from which the system starts programs as root.
///
/// Whatever lies in a Trash, its user may have put there. So only what root owns and nobody else can change goes back,
/// with all it holds. The item is judged in a folder that only root can enter, where nobody can change it any more.
namespace norvale::GuardedPutBack {

/// Whether the item goes into such a folder.
bool isNeeded(const PutBackItem& item);

struct Outcome {
    bool isRefused = false;             ///< others can write to the item
    std::optional<std::string> failure; ///< the system's text for an error
};

/// Moves an item for which PutBack sees no problem. One that doesn't go back lies in the Trash again.
Outcome restore(const PutBackItem& item, const UserTrash& trash);

} // namespace norvale::GuardedPutBack
