#pragma once

#include <SafeDelete/PutBack.h>

#include <cstdint>
#include <optional>

/// Putting back for a user who asks root to do it.
///
/// Whatever lies in a Trash, its user may have put there, and root starts programs from many folders. So only the very
/// item that the helper took goes back into a folder in which the user may not write himself, and only to where it lay.
/// Into the folders whose files make the system start programs, it also must belong to root, with all it holds, and
/// nobody else may write to any of it.
///
/// The item is judged in a folder that only root can enter, where nobody can exchange it any more, and its place by the
/// folder that is held open for it.
namespace norvale::GuardedPutBack {

/// Why an item stayed: one of them, or nothing for one that went back.
struct Outcome {
    std::optional<PutBackProblem> problem;
    std::optional<int> error; ///< see <Files/ErrorCodes.h>
};

/// Whether the user may put into the folder what he likes. Into any other, only what TakenItems knows goes back.
bool isOpenToUser(const std::string& path, const mac::OpenedFolder& folder, std::uint32_t uid);

/// An item that doesn't go back lies in the Trash as before.
Outcome restore(const PutBackItem& item, const UserTrash& trash, std::uint32_t uid,
                const PutBack::DestinationRule& isAllowed);

} // namespace norvale::GuardedPutBack
