#pragma once

#include "AppFindings.h"
#include "UninstallStage.h"
#include "UninstallerMode.h"
#include "UninstallerRows.h"

#include <AccessKit/AccessStore.h>
#include <CommonUI/ModuleNotice.h>
#include <SectionKit/RunningWork.h>
#include <TableExport/ExportTable.h>
#include <Tasks/Derived.h>
#include <Tasks/Observed.h>
#include <Tasks/Task.h>
#include <UninstallerKit/AppWhereabouts.h>
#include <UninstallerKit/LeftoverReport.h>
#include <UninstallerKit/RestoreReport.h>
#include <UninstallerKit/UninstallContext.h>
#include <UninstallerKit/UninstallHelper.h>
#include <UninstallerKit/UninstallHistoryStore.h>
#include <UninstallerKit/UninstallLocks.h>
#include <UninstallerKit/UninstallPlan.h>
#include <UninstallerKit/UninstallRecorder.h>
#include <UninstallerKit/UninstallReport.h>
#include <UninstallerKit/UninstallRules.h>
#include <UninstallerKit/UninstallServiceStopper.h>
#include <Views/TableColumns.h>

#include <map>
#include <memory>
#include <optional>
#include <set>
#include <string>
#include <unordered_map>
#include <utility>
#include <vector>

namespace norvale {

/// The Uninstaller section: what it shows, and the flows behind it. One lives as long as the app. Apps and files are
/// known by their paths, leftovers by the id of their group. Main thread only.
class UninstallerSession final : public RunningWork {
public:
    enum class Phase { idle, loading, loaded };
    /// How many of the items of a step are measured.
    struct Progress {
        int done = 0, total = 0;
        bool operator==(const Progress&) const = default;
    };
    using Paths = std::set<std::string>;

    /// The App Store edition has no helper.
    explicit UninstallerSession(AccessStore& access, UninstallHelperProvider* helper = nullptr);
    ~UninstallerSession() override;

    AccessStore& access;
    UninstallHelperProvider* const helper;
    /// Tests look at fewer places than all disks.
    AppWhereabouts::Find findKnownApps = mac::KnownApplications::find;

    // What the views change
    mac::Observed<UninstallerMode> mode = UninstallerMode::apps;
    mac::Observed<std::string> searchText;
    mac::Observed<SourceFilter> sourceFilter = SourceFilter::all;
    mac::Observed<mac::SortOrder> sortOrder = mac::SortOrder{{AppRow::byName, true}};
    mac::Observed<mac::SortOrder> leftoverSortOrder = mac::SortOrder{{LeftoverRow::bySize, false}};
    mac::Observed<Paths> selection;         ///< selected rows of the app table
    mac::Observed<Paths> leftoverSelection; ///< and of the leftovers table
    mac::Observed<bool> isHistoryPresented = false;
    mac::Observed<std::optional<ModuleNoticeText>> attentionNotice;

    // The scan
    void scan();
    /// Back to the start screen.
    void stopScan();
    void grantHomeAccessAndScan();
    /// Scans again when apps have come or gone. Call it each time the app becomes active.
    void checkAppListFreshness();

    Phase phase() const { return phase_; }
    const AppFindings& findings() const { return findings_; }
    const std::vector<InstalledApp>& apps() const { return findings().apps; }
    const std::vector<LeftoverGroup>& leftovers() const { return findings().leftovers; }
    bool isSizing() const { return isSizing_; }
    Progress sizingProgress() const { return sizingProgress_; }
    /// Related files are looked for (0 of 0), then measured.
    bool isAnalyzing() const { return isAnalyzing_; }
    Progress analysisProgress() const { return analysisProgress_; }
    bool isMeasuringLeftovers() const { return isMeasuringLeftovers_; }
    Progress leftoverProgress() const { return leftoverProgress_; }
    bool leftoversReady() const { return leftoversReady_; }

    // The app table. These answer fast enough for every redraw.
    const std::vector<AppRow>& appRows() const { return appRows_; }
    int appCount(SourceFilter filter) const;
    std::int64_t totalAppBytes() const { return totalAppBytes_; }
    /// The one selected app.
    const InstalledApp* selectedApp() const;
    const std::vector<RelatedItem>& relatedItems(const InstalledApp& app) const { return findings().relatedItems(app); }
    std::int64_t relatedBytes(const InstalledApp& app) const { return findings().relatedBytes(app); }
    static void showInFinder(const std::vector<std::string>& paths);

    // What an uninstall would take
    UninstallContext uninstallContext() const;
    std::optional<AppLock> appLock(const InstalledApp& app) const;
    std::optional<ItemLock> itemLock(const RelatedItem& item) const;
    bool isAppMarked(const InstalledApp& app) const;
    /// Ignored for an app that can't be uninstalled.
    void setAppMarked(const InstalledApp& app, bool isMarked);
    bool isItemChoosable(const RelatedItem& item) const;
    bool isItemChosen(const RelatedItem& item) const;
    void setItemChosen(const RelatedItem& item, bool isChosen);
    /// The user moves it to the Trash in the Finder.
    bool isLeftForFinder(const RelatedItem& item) const;
    std::string itemChoiceHelp(const RelatedItem& item) const;
    /// Why a file stays for the Finder.
    static std::string finderStepText();
    std::vector<InstalledApp> appsToUninstall() const;
    std::int64_t selectedUninstallBytes() const;
    /// Files of these apps that can't be removed now.
    int stayingItemCount() const;

    // The uninstall: each of these is ignored where it doesn't apply.
    void beginUninstall();
    void confirmUninstall(bool dryRun = false);
    void cancelUninstall();
    void continueWithoutQuitting();
    void dismissUninstallResult();

    const UninstallStage& uninstallStage() const { return uninstallStage_; }
    const std::optional<UninstallPlan>& pendingPlan() const { return pendingPlan_; }
    const std::vector<std::string>& pendingRunningNames() const { return pendingRunningNames_; }
    const std::vector<std::string>& pendingDockNames() const { return pendingDockNames_; }
    const std::optional<UninstallReport>& uninstallReport() const { return uninstallReport_; }
    /// Compares the list of apps with the disk.
    bool isCheckingFreshness() const { return isCheckingFreshness_; }
    /// Whether the last Uninstall found that the list had changed.
    bool listChangedNotice() const { return listChangedNotice_; }
    /// What the last uninstall can put back, and how that went.
    const UninstallRecord* lastRecord() const { return record(lastRecordID_); }
    const RestoreReport* lastRestoreReport() const { return restoreReport(lastRecordID_); }

    // Recently Uninstalled
    const std::vector<UninstallRecord>& history() const { return history_; }
    /// Forgets what is no longer in the Trash, and not with the helper either.
    void pruneHistory();
    void putBack(const UninstallRecord& record);
    void openTrash() const;
    bool isRestoring() const { return restoringRecordID_.get().has_value(); }
    const std::optional<mac::Uuid>& restoringRecordID() const { return restoringRecordID_; }
    const RestoreReport* restoreReport(const std::optional<mac::Uuid>& record) const;
    // Of the last put back
    const std::optional<std::string>& historyNotice() const { return historyNotice_; }
    const std::vector<std::string>& openAtLoginToAdd() const { return openAtLoginToAdd_; }
    const std::vector<FinderPutBack>& finderPutBack() const { return finderPutBack_; }

    // Leftovers
    const std::vector<LeftoverRow>& leftoverRows() const { return leftoverRows_; }
    const LeftoverGroup* selectedLeftoverGroup() const;
    std::optional<ItemLock> leftoverItemLock(const RelatedItem& item) const;
    bool isLeftoverItemRemovable(const RelatedItem& item) const;
    bool canRemoveLeftoverGroup(const LeftoverGroup& group) const;
    bool isLeftoverMarked(const LeftoverGroup& group) const;
    void setLeftoverMarked(const LeftoverGroup& group, bool isMarked);
    std::int64_t leftoverGroupBytes(const LeftoverGroup& group) const { return findings().groupBytes(group); }
    std::vector<LeftoverGroup> markedLeftoverGroups() const;
    std::int64_t markedLeftoverBytes() const;
    int finderLeftoverItemCount() const;
    int stayingLeftoverItemCount() const;

    /// Checks first whether an app has come back; `isCheckingLeftovers` meanwhile.
    void beginLeftoverRemoval();
    void dismissLeftoverConfirmation();
    void confirmLeftoverRemoval(bool dryRun = false);
    void dismissLeftoverResult();
    bool isCheckingLeftovers() const { return isCheckingLeftovers_; }
    LeftoverStage leftoverStage() const { return leftoverStage_; }
    const std::optional<LeftoverReport>& leftoverReport() const { return leftoverReport_; }
    const std::optional<std::string>& leftoverNotice() const { return leftoverNotice_; }
    const UninstallRecord* lastLeftoverRecord() const { return record(lastLeftoverRecordID_); }
    const RestoreReport* lastLeftoverRestoreReport() const { return restoreReport(lastLeftoverRecordID_); }

    // Export. No ids: all rows of the table.
    void exportApps(ExportFormat format, const Paths& paths = {}) const;
    void exportLeftovers(ExportFormat format, const Paths& ids = {}) const;
    void exportRelatedFiles(const InstalledApp& app, ExportFormat format) const;
    void exportHistory(ExportFormat format) const;

    bool mustFinish() const override;
    void stopEarly() override;

private:
    using Sizes = std::unordered_map<std::string, MeasuredSize>;
    /// How the apps on the disk differ from the list.
    struct AppListDifference {
        int added = 0, removed = 0;
        bool isUnchanged() const { return added == 0 && removed == 0; }
    };

    mac::Task<> runScan();
    mac::Task<> measureApps();
    mac::Task<> findRelatedFiles();
    mac::Task<> measureLeftovers();
    mac::Task<Sizes> measure(std::vector<std::string> paths, mac::Observed<Progress>& progress);
    mac::Task<AppListDifference> appListDifference();
    /// Whether nothing is under way that a new scan would disturb.
    bool isFreshnessCheckDue() const;

    bool isItemChosen(const RelatedItem& item, const UninstallContext& context) const;
    UninstallPlan makeUninstallPlan() const;
    void refreshChangedList(const AppListDifference& difference);
    void askToUninstall();

    mac::Task<> runUninstall(UninstallPlan plan, bool dryRun);
    mac::Task<> stopServices(const UninstallPlan& plan, bool dryRun);
    mac::Task<> quitOpenApps(const std::vector<UninstallJob>& jobs);
    mac::Task<> removeApps(UninstallPlan plan, bool dryRun);
    mac::Task<std::vector<DockTile>> removeFromDock(std::vector<DockTile> tiles, UninstallReport& report);
    mac::Task<> startServicesAfterCancel(mac::TaskHandle<> cancelled);
    std::vector<std::string> identifiersStaying(const UninstallPlan& plan) const;
    UninstallServiceStopper serviceStopper() const;
    std::vector<DockTile> dockTiles(const std::vector<UninstallJob>& jobs) const;

    const UninstallRecord* record(const std::optional<mac::Uuid>& id) const;
    std::shared_ptr<UninstallHelperOperations> enabledHelper() const;
    void dropLostRecords();
    mac::Task<> runPutBack(UninstallRecord record);
    void addBackOpenAtLogin(const std::vector<std::pair<std::string, std::string>>& apps, RestoreReport& report) const;
    mac::Task<> catchUp();

    void deselect(const std::vector<std::string>& installedAgain);
    mac::Task<> removeLeftovers(std::vector<LeftoverGroup> groups, bool dryRun);

    mac::Observed<Phase> phase_ = Phase::idle;
    mac::Observed<AppFindings> findings_;
    mac::Observed<bool> isSizing_ = false, isAnalyzing_ = false, isMeasuringLeftovers_ = false, leftoversReady_ = false;
    mac::Observed<Progress> sizingProgress_, analysisProgress_, leftoverProgress_;
    mac::TaskHandle<> scanTask_;
    mac::TaskHandle<std::shared_ptr<const AppWhereabouts>> whereaboutsTask_;
    mac::Derived<std::vector<AppRow>> appRows_;
    mac::Derived<std::int64_t> totalAppBytes_;

    mac::Observed<UninstallRules::AppPaths> markedApps_;
    mac::Observed<std::map<std::string, bool>> itemChoices_; ///< what the user chose otherwise

    mac::Observed<UninstallStage> uninstallStage_;
    mac::Observed<std::optional<UninstallPlan>> pendingPlan_;
    mac::Observed<std::vector<std::string>> pendingRunningNames_, pendingDockNames_;
    mac::Observed<std::optional<UninstallReport>> uninstallReport_;
    mac::Observed<bool> isCheckingFreshness_ = false, listChangedNotice_ = false;
    mac::Observed<std::optional<mac::Uuid>> lastRecordID_;
    mac::TaskHandle<> uninstallTask_;
    mac::TaskHandle<bool> quitWait_;
    /// Until they run again, or have gone with their app.
    std::vector<ServiceStopOutcome> stoppedServices_;
    std::shared_ptr<UninstallRecorder> recorder_; ///< of the uninstall that stopped them
    mac::TaskHandle<> servicesTask_;
    mac::Observed<int> serviceStarts_ = 0; ///< how many tasks start services after a cancel

    const UninstallHistoryStore historyStore_;
    mac::Observed<std::vector<UninstallRecord>> history_;
    const mac::TaskHandle<> catchingUp_;
    mac::Observed<std::map<mac::Uuid, RestoreReport>> restoreResults_;
    mac::Observed<std::optional<mac::Uuid>> restoringRecordID_;
    mac::Observed<std::optional<std::string>> historyNotice_;
    mac::Observed<std::vector<std::string>> openAtLoginToAdd_;
    mac::Observed<std::vector<FinderPutBack>> finderPutBack_;

    mac::Derived<std::vector<LeftoverRow>> leftoverRows_;
    mac::Observed<Paths> markedLeftovers_;
    mac::Observed<LeftoverStage> leftoverStage_ = LeftoverStage::none;
    mac::Observed<std::optional<LeftoverReport>> leftoverReport_;
    mac::Observed<std::optional<std::string>> leftoverNotice_;
    mac::Observed<std::optional<mac::Uuid>> lastLeftoverRecordID_;
    mac::Observed<bool> isCheckingLeftovers_ = false;
};

} // namespace norvale
