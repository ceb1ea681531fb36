#pragma once

#include "FolderStack.h"

#include <cstddef>
#include <cstdint>
#include <functional>
#include <limits>

namespace norvale {

/// Deletes one entry of a folder for good, with everything inside it. No path is resolved and no link is followed;
/// other volumes stay. What can't be removed stays with the folders around it, the rest goes. The result tells the
/// first such failure.
class TreeRemoval {
public:
    static constexpr std::size_t anyDepth = std::numeric_limits<std::size_t>::max();

    /// `isCancelled` is asked before each entry. Folders deeper than `maxDepth` levels are refused.
    TreeRemoval(const mac::OpenedFolder& folder, const std::function<bool()>& isCancelled,
                std::size_t maxDepth = anyDepth);

    DeletionResult remove(const std::string& name);

private:
    /// A folder that has been entered.
    struct Level {
        std::string name;
        std::vector<std::string> entries;
        std::size_t next = 0;
        std::optional<DeletionResult> problem; ///< the first entry that stayed
    };

    /// The result, or nothing for a folder that has been entered.
    std::optional<DeletionResult> begin(const std::string& name);
    std::optional<DeletionResult> enter(const std::string& name, const mac::EntryStatus& status);
    DeletionResult finishFolder();

    FolderStack folders_;
    const std::function<bool()>& isCancelled_;
    std::size_t maxDepth_;
    std::uint64_t device_ = 0;
    std::vector<Level> levels_;
    bool isLost_ = false; ///< a folder above was moved away: nothing more can be done
};

} // namespace norvale
