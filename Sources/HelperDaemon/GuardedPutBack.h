#pragma once

#include <SafeDelete/PutBack.h>

#include <cstdint>
#include <optional>
#include <string>

/// Putting back into folders in which the user himself may not write.
///
/// Whatever lies in a Trash, its user may have put there, and root starts programs from many of these folders. So only
/// the very item that the helper took goes back, and only to where it lay. Into the folders whose files make the system
/// start programs, it also must belong to root, with all it holds, and nobody else may write to any of it.
///
/// The item is judged in a folder that only root can enter, where nobody can exchange it any more.
namespace norvale::GuardedPutBack {

/// Whether the item goes into such a folder.
bool isNeeded(const PutBackItem& item, std::uint32_t uid);

struct Outcome {
    bool isRefused = false;             ///< it isn't what lay there, or others can write to it
    std::optional<std::string> failure; ///< the system's text for an error
};

/// Moves an item for which PutBack sees no problem. One that doesn't go back lies in the Trash again.
Outcome restore(const PutBackItem& item, const UserTrash& trash);

} // namespace norvale::GuardedPutBack
