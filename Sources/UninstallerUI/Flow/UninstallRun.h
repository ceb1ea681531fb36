#pragma once

#include "UninstallHistory.h"
#include "UninstallStage.h"

#include <UninstallerKit/UninstallPlan.h>
#include <UninstallerKit/UninstallReport.h>

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

namespace norvale {

struct UninstallResult {
    UninstallReport report;
    std::optional<mac::Uuid> recordID; ///< what can be put back stands in the history under it
};

/// The work of one uninstall: stops the services of the apps, asks those that are open to quit, and moves all to the
/// Trash. A dry run says what it would do. Lives until its task has ended. Main thread only.
class UninstallRun {
public:
    using ShowStage = std::function<void(const UninstallStage&)>;

    UninstallRun(const UninstallEnvironment& environment, UninstallHistory& history, UninstallPlan plan, bool isDryRun,
                 ShowStage show) :
        environment_(environment),
        history_(history),
        plan_(std::move(plan)),
        isDryRun_(isDryRun),
        show_(std::move(show)) {}

    /// Cancelled before anything has moved, or when the plan no longer holds then, it answers nothing, and the services
    /// run again.
    mac::Task<std::optional<UninstallResult>> run(std::function<mac::Task<bool>()> isPlanValid);
    /// Waits no longer for apps to quit. Those that are still open stay, with their files.
    void stopWaiting() const { quitWait_.cancel(); }

private:
    mac::Task<> stopServices();
    mac::Task<> startServicesAgain();
    mac::Task<> quitOpenApps();
    mac::Task<UninstallResult> removeApps();
    void showProgress(std::size_t done) const;
    mac::Task<UninstallReport> moveToTrash() const;
    mac::Task<std::vector<DockTile>> removeFromDock(std::vector<DockTile> tiles, UninstallReport& report) const;

    const UninstallEnvironment& environment_;
    UninstallHistory& history_;
    const UninstallPlan plan_;
    const bool isDryRun_;
    const ShowStage show_;
    std::shared_ptr<UninstallRecorder> recorder_; ///< null in a dry run
    std::vector<ServiceStopOutcome> stopped_;     ///< services, until they run again or have gone with their app
    mac::TaskHandle<bool> quitWait_;
};

} // namespace norvale
