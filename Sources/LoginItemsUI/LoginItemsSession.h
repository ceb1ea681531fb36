#pragma once

#include "LoginItemRow.h"

#include <AccessKit/AccessStore.h>
#include <CommonUI/ModuleNotice.h>
#include <LoginItemsKit/LoginItemLedger.h>
#include <LoginItemsKit/LoginItemSwitcher.h>
#include <TableExport/ExportTable.h>
#include <Tasks/Derived.h>
#include <Tasks/Task.h>
#include <Views/TableColumns.h>

#include <map>
#include <memory>
#include <set>

namespace norvale {

/// The list of everything that starts by itself: finds it, and turns items on and off. Lives as long as the app, and
/// scans when it is asked to. Main thread only.
class LoginItemsSession {
public:
    using IDs = std::set<std::string>;
    using Rows = std::vector<LoginItemRow>;

    /// Launch agents can't be switched without `agentSwitch`. `openAtLogin` is the list that apps are taken off.
    explicit LoginItemsSession(
        AccessStore& access, std::shared_ptr<LaunchAgentSwitching> agentSwitch = nullptr,
        std::shared_ptr<OpenAtLoginEditing> openAtLogin = std::make_shared<SharedFileListReader>());

    AccessStore& access;

    // The scan
    /// Looks again. The list stays as it is until then.
    void refresh();
    /// Nothing before the first scan has ended.
    const std::optional<LoginItemsScan>& scan() const { return scan_; }
    bool isSearching() const { return isSearching_; }
    bool needsDiskAccess() const { return needsDiskAccess_; }
    void grantHomeAccess();
    void grantDiskAccess();

    // The list
    mac::Observed<std::string> searchText;
    mac::Observed<mac::SortOrder> sortOrder = mac::SortOrder{{"name"}};
    mac::Observed<IDs> selection;
    /// What is shown under "Background", or under "Open at Login".
    const Rows& rows(bool background) const { return background ? *backgroundRows_ : *openAtLoginRows_; }
    bool hasVisibleRows() const { return !rows(false).empty() || !rows(true).empty(); }
    /// Whether there are apps that can only be taken off "Open at Login".
    bool hasRemoveOnlyItems() const;
    /// Whether the item came within the last days.
    bool isNew(const LoginItem& item) const;

    // Switching
    /// Also takes an entry off "Open at Login". Nothing happens while the item is being switched.
    void switchItem(const LoginItem& item, bool on);
    /// What was asked for, until a scan shows what came of it.
    std::optional<bool> pendingState(const std::string& id) const;
    /// Every item that the user has switched since launch.
    const IDs& changedIDs() const { return changedIDs_; }
    /// What the last switch came to, if there is something to say.
    const std::optional<std::string>& switchNotice() const { return switchNotice_; }
    mac::Observed<std::optional<ModuleNoticeText>> switchProblem;
    /// The item that the user is asked about before it is taken off "Open at Login".
    mac::Observed<std::optional<LoginItem>> removalRequest;
    void addBackInSystemSettings(const LoginItem& item) const;
    void openSystemSettings() const;

    // Actions on rows, by their ids. No ids stand for all rows shown where the whole list makes sense, else for none.
    Rows targetRows(const IDs& ids) const;
    void exportAs(const IDs& ids, ExportFormat format) const;
    void copyPaths(const IDs& ids) const;
    void showInFinder(const IDs& ids) const;
    bool canShowProgram(const IDs& ids) const;
    void showProgramInFinder(const IDs& ids) const;
    /// Forgets entries that were taken off "Open at Login".
    bool canRemoveFromList(const IDs& ids) const;
    void removeFromList(const IDs& ids);

private:
    struct PendingSwitch {
        bool isOn = false;
        /// The first scan that can show the outcome. Nothing while the switch runs.
        std::optional<std::uint64_t> shownBy;
        bool operator==(const PendingSwitch&) const = default;
    };

    mac::Task<> runScan(std::uint64_t number);
    mac::Task<> performSwitch(LoginItem item, bool on);
    void forgetRelistedEntries(const LoginItemsScan& scan) const;
    void recordInLedger(const LoginItemsScan& scan);
    Rows allRows() const;
    Rows shownRows(bool background) const;
    IDs programPaths(const IDs& ids) const;
    IDs removedPaths(const IDs& ids) const;

    const RecordStore<RemovedLoginItem> removedStore_;
    const LoginItemSwitcher switcher_;

    mac::Observed<std::optional<LoginItemsScan>> scan_;
    mac::Observed<bool> isSearching_ = false, needsDiskAccess_ = false;
    mac::Observed<std::map<std::string, PendingSwitch>> pendingStates_;
    mac::Observed<IDs> changedIDs_;
    mac::Observed<std::optional<std::string>> switchNotice_;
    mac::Observed<LoginItemLedger> ledger_;
    const mac::Derived<Rows> openAtLoginRows_{[this] { return shownRows(false); }};
    const mac::Derived<Rows> backgroundRows_{[this] { return shownRows(true); }};

    std::uint64_t scanNumber_ = 0;
    mac::TaskHandle<> task_;
};

} // namespace norvale
