#pragma once

#include "UserTrash.h"

#include <Files/HeldFolder.h>

#include <cstdint>
#include <functional>

#include <Data/JsonForward.h>

namespace norvale {

struct PutBackItem {
    std::string original; ///< where it goes back to
    std::string trashed;  ///< where it lies in the Trash

    bool operator==(const PutBackItem&) const = default;

    mac::Json toJson() const;
    static std::expected<PutBackItem, std::string> fromJson(const mac::Json& json);
};

enum class PutBackProblem : std::uint8_t {
    notInTrash,
    notAllowed,
    destinationExists,
    folderMissing,
    folderClosed ///< the program may not look into it
};

/// Moving an item from a Trash folder back to where it was.
namespace PutBack {

/// Whether an item may lie at this path. It is asked for the original path, and again for the real one when a link
/// leads elsewhere.
using DestinationRule = std::function<bool(const std::string&)>;

/// An item that nothing stands against, between its two folders held open. Whoever asks more of the place asks the
/// opened folder: at its path may lie another one by now.
struct ReadyItem {
    mac::OpenedFolder trash;
    std::string trashedName;
    mac::OpenedFolder destination;
    std::string folder; ///< where `destination` was opened, without links
    std::string name;
    std::optional<mac::HeldFolder> hold; ///< of a folder, so that nobody deletes it meanwhile

    /// Never replaces anything.
    std::expected<void, int> move() const;
};

/// A folder that was left hidden, as its deletion was ended by force, gets its name back.
std::expected<ReadyItem, PutBackProblem> check(const PutBackItem& item, const UserTrash& trash,
                                               const DestinationRule& isAllowed);

/// Why nothing can be put into the folder, if anything.
std::optional<PutBackProblem> folderProblem(const std::string& folder);

/// What stands against it, if anything: see `check`.
std::optional<PutBackProblem> problem(const PutBackItem& item, const UserTrash& trash,
                                      const DestinationRule& isAllowed);

/// Checks again and moves the item within the very folders that were checked. Never replaces anything. Answers an error
/// number (see <Files/ErrorCodes.h>).
std::expected<void, int> move(const PutBackItem& item, const UserTrash& trash, const DestinationRule& isAllowed);
/// The same, with the system's text for the error, or nothing on success.
std::optional<std::string> restore(const PutBackItem& item, const UserTrash& trash, const DestinationRule& isAllowed);

} // namespace PutBack

} // namespace norvale
