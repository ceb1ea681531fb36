#pragma once

#include "PathRules.h"

#include <Files/OpenedFolder.h>

#include <cstdint>
#include <expected>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace norvale {

/// One user's Trash folder: ".Trash" in the home folder, or the one on another volume. It is never made here.
struct UserTrash {
    std::string directory;
    /// Whose it must be; whatever is done in it first checks the opened folder.
    std::optional<std::uint32_t> owner;

    /// The home Trash of a user. Nothing for root, unknown users and a folder that is a link or belongs to someone
    /// else.
    static std::optional<UserTrash> of(std::uint32_t uid);

    /// The user's Trash folder in which the item directly lies.
    static std::optional<UserTrash> holding(const std::string& item, const std::string& home, std::uint32_t uid);

    /// Whether the item directly lies in this folder, judged by real paths.
    bool holds(const std::string& item) const;

    /// Moves an item here under the first free of the candidate names and returns its new path, or an error number.
    /// Never replaces anything.
    std::expected<std::string, int> moveIn(const std::string& item) const;
    std::expected<std::string, int> moveIn(const mac::OpenedItem& item) const;

    /// The 21 names to try for an item, in order.
    static std::vector<std::string> candidateNames(const std::string& item);
    /// A folder is hidden under this name while it is deleted.
    static std::string nameWhileDeleted(const std::string& name) { return "." + name; }

    /// The folder held open, without a link in its place and with the right owner (else EPERM).
    std::expected<mac::OpenedFolder, int> open() const;
};

namespace UserTrashRoots {

/// Whether the name is that of an entry: not "..", nothing with a slash in it.
bool isPlainName(std::string_view name);

/// Only what lies directly in the Trash folder may go.
bool isProtected(const std::string& item, const std::string& directory, const PathList& extraTrees);

} // namespace UserTrashRoots

} // namespace norvale
