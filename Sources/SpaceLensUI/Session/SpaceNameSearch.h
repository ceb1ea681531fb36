#pragma once

#include <FileScanKit/DiskTree.h>
#include <SpaceLensKit/SpaceSearch.h>
#include <Tasks/Observed.h>
#include <Tasks/Task.h>

#include <memory>
#include <optional>
#include <string>

namespace norvale {

/// Looks for items by name while the user types. Only the search for the latest text and tree delivers a result; until
/// then the previous one stays. Main thread only.
class SpaceNameSearch {
public:
    const std::string& text() const { return text_; }
    void setText(std::string text);
    /// Where to search from now on; null for nowhere.
    void setTree(std::shared_ptr<const DiskTree> tree);

    /// Whether there is anything to look for. Blanks alone are not.
    bool isActive() const;
    bool isRunning() const { return isRunning_; }
    const std::optional<SpaceSearchResult>& result() const { return result_; }

private:
    void refresh();
    mac::Task<> run();

    std::shared_ptr<const DiskTree> tree_;
    mac::Observed<std::string> text_;
    mac::Observed<std::optional<SpaceSearchResult>> result_;
    mac::Observed<bool> isRunning_ = false;
    mac::TaskHandle<> task_;
};

} // namespace norvale
