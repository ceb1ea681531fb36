#pragma once

#include "DeletionResult.h"

#include <Files/OpenedFolder.h>

#include <optional>
#include <string>
#include <vector>

namespace norvale {

/// The folders on the way from a first one down to the one that is being worked in. However deep it goes, only a few
/// are held open: one further up is opened again from below, and must then be the same folder.
class FolderStack {
public:
    /// `first` must outlive the stack.
    explicit FolderStack(const mac::OpenedFolder& first) : first_(first) {}

    const mac::OpenedFolder& current() const { return levels_.empty() ? first_ : *levels_.back().folder; }

    /// Enters a folder of the current one that has just been asked for its status. What went wrong, if anything.
    std::optional<DeletionResult> enter(const std::string& name, const mac::EntryStatus& status);

    /// Goes back up. After a failure there is no way on.
    std::optional<DeletionResult> leave();

private:
    struct Level {
        std::optional<mac::OpenedFolder> folder;
        mac::FileIdentity identity;
    };

    const mac::OpenedFolder& first_;
    std::vector<Level> levels_;
};

} // namespace norvale
