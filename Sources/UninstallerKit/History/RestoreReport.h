#pragma once

#include "UninstallRecord.h"

#include <cstddef>
#include <cstdint>
#include <optional>
#include <string>
#include <vector>

namespace norvale {

/// An item that stands against putting anything back.
struct RestoreBlock {
    enum class Kind : std::uint8_t { notInTrash, destinationExists, folderMissing, folderClosed, notAllowed };
    using enum Kind;

    Kind kind = notInTrash;
    std::string name; ///< the item's file name

    bool operator==(const RestoreBlock&) const = default;

    /// For the user.
    std::string message() const;
};

struct RestoreFailure {
    RestoreEntry entry;
    std::string message;

    bool operator==(const RestoreFailure&) const = default;
};

/// An app that the user had moved to the Trash in the Finder, and where it lies there.
struct FinderPutBack {
    std::string name;
    std::optional<std::string> trashed;

    bool operator==(const FinderPutBack&) const = default;
};

/// How a put back went.
struct RestoreReport {
    std::vector<RestoreEntry> restored;
    std::vector<RestoreFailure> failed;
    std::vector<RestoreBlock> blocked; ///< when not empty, nothing was moved
    std::size_t bundlesKept = 0;       ///< apps that stay in the Trash because a file of theirs does
    std::size_t replaced = 0;          ///< newer files that went to the Trash to make room

    // Filled by who runs the steps after it.
    std::vector<std::string> openAtLoginAdded;
    std::vector<std::string> openAtLoginToAdd; ///< for the user to add in System Settings
    std::vector<std::string> dockAdded;
    std::vector<FinderPutBack> finderPutBack;
    bool hadFinderItems = false; ///< there may be more in the Trash that the user had moved himself

    bool operator==(const RestoreReport&) const = default;
};

} // namespace norvale
