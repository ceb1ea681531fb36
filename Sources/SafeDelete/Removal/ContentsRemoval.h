#pragma once

#include "FolderStack.h"
#include "SafeDeleter.h"

namespace norvale {

/// Removes what is inside a folder and keeps the folder. Every entry is checked like a request of its own; those that
/// stay get a journal line. With `keepsFolders`, the folders inside are emptied and stay, too.
class ContentsRemoval {
public:
    /// `folder` is the opened folder, `realPath` where it really lies. All references must outlive the removal.
    ContentsRemoval(const SafeDeleter& deleter, const DeletionRequest& request, const std::vector<std::string>& mounts,
                    const mac::OpenedFolder& folder, std::string realPath);

    DeletionResult run();

private:
    struct Level {
        std::vector<std::string> entries;
        std::size_t next = 0;
    };

    /// What happened to an entry; nothing for a folder that has been entered.
    std::optional<DeletionResult> handle(const std::string& name);
    std::optional<DeletionResult> enter(const std::string& name, const mac::EntryStatus& status);
    std::optional<DeletionResult> leave();
    void count(const std::string& name, const DeletionResult& result);
    DeletionResult summary() const;

    const SafeDeleter& deleter_;
    const DeletionRequest& request_;
    const std::vector<std::string>& mounts_;
    const std::string realRoot_;

    FolderStack folders_;
    std::vector<Level> levels_;
    std::string path_;     ///< of the current folder, as the request names it
    std::string realPath_; ///< of the current folder
    std::size_t handled_ = 0, failures_ = 0;
};

} // namespace norvale
