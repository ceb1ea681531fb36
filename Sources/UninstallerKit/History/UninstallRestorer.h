#pragma once

#include "RestoreReport.h"
#include "UninstallHelper.h"

#include <SafeDelete/ApplicationRoots.h>
#include <Tasks/Task.h>

#include <expected>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace norvale {

/// Puts an uninstall back from the user's Trash: all of it or, when one item can't return, nothing. An app comes back
/// only after its files. Lives until its task has ended.
struct UninstallRestorer {
    std::string home;
    std::vector<ApplicationRoot> applicationRoots;
    PathList systemItemRoots;
    std::shared_ptr<UninstallHelperOperations> helper; ///< may be missing
    std::function<void(std::string_view)> note;        ///< receives one line for each move; any thread
    mac::Date asked = mac::Date::max();                ///< what was made later stays: nobody knows whose it is

    /// A file that was made at an item's place after `uninstalled` goes to the Trash to make room. Without that date,
    /// nothing does.
    mac::Task<RestoreReport> putBack(std::vector<RestoreEntry> entries, std::optional<mac::Date> uninstalled) const;

    /// What stands against it, in the order of the entries.
    std::vector<RestoreBlock> blocks(const std::vector<RestoreEntry>& entries,
                                     std::optional<mac::Date> uninstalled) const;
    bool isAllowedDestination(const std::string& path, bool isBundle) const;

    /// The newest app in the Trash that is this one.
    static std::optional<std::string> findTrashedApp(const UninstalledApp& app, const std::string& home);

private:
    PutBack::DestinationRule ruleFor(const RestoreEntry& entry) const;
    PutBackItem wayBack(const RestoreEntry& entry) const;
    bool isReplaceable(const RestoreEntry& entry, std::optional<mac::Date> uninstalled) const;
    /// Puts a file back where a newer one lies, which returns if the old one can't.
    mac::Task<std::optional<std::string>> replaceNewer(RestoreEntry entry, std::size_t& replaced) const;
    /// Where it lies then, or why it stays.
    std::expected<std::string, std::string> moveExistingToTrash(const std::string& path) const;
    std::expected<void, int> moveBack(const RestoreEntry& entry) const;
    mac::Task<std::optional<std::string>> putBackItem(RestoreEntry entry) const;
};

} // namespace norvale
