#pragma once

#include "DeletionResult.h"
#include "SafeDeleter.h"

#include <expected>
#include <string>

namespace norvale {

/// A checked item and the folder it lies in, held open: others may take their names, these two are still meant.
struct HeldItem {
    mac::OpenedFolder folder;
    mac::Descriptor file;
    mac::FileStatus status; ///< now, but without `flags` and `added`
};

/// An item that passed the checks: where it really lies, and which file it is.
struct CheckedItem {
    std::string folder; ///< without links
    std::string name;
    mac::FileIdentity folderIdentity;
    mac::FileStatus status;

    std::string path() const;

    /// All checks of one request but the one for open apps.
    static std::expected<CheckedItem, SkipReason> check(const SafeDeleter& deleter, const DeletionRequest& request,
                                                        const SafeDeleter::MountPoints& mounts);

    /// Opens the item and its folder, provided that both are still those that were checked.
    std::expected<HeldItem, DeletionResult> open() const;
};

/// The result for an item or a folder on the way to it that isn't the one that was checked.
DeletionResult changedMeanwhile();
/// The result for a folder that can't be opened any more.
DeletionResult notOpened(int error);

} // namespace norvale
