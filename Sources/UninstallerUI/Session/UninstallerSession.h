#pragma once

#include "AppChoices.h"
#include "AppScan.h"
#include "LeftoverFlow.h"
#include "UninstallFlow.h"
#include "UninstallHistory.h"
#include "UninstallerLists.h"

#include <CommonUI/ModuleNotice.h>
#include <SectionKit/RunningWork.h>

#include <optional>

namespace norvale {

/// The Uninstaller section. Each part does its own work and can be asked directly; the session joins them, and alone
/// decides what may begin while another part is busy. One lives as long as the app. Main thread only.
class UninstallerSession final : public RunningWork {
public:
    /// The App Store edition has no helper.
    explicit UninstallerSession(AccessStore& access, UninstallHelperProvider* helper = nullptr);

    const UninstallEnvironment environment;
    AppScan scan{environment.access};
    UninstallerLists lists{scan};
    UninstallHistory history{environment, scan};

    AppChoices appChoices{environment, scan};
    UninstallFlow uninstall{environment, history};
    LeftoverChoices leftoverChoices{environment, scan};
    LeftoverFlow leftoverRemoval{environment, leftoverChoices, scan, history};

    mac::Observed<UninstallerMode> mode = UninstallerMode::apps;
    mac::Observed<bool> isHistoryPresented = false;
    mac::Observed<std::optional<ModuleNoticeText>> attentionNotice;

    void grantHomeAccessAndScan();
    /// Scans again when another section has got the access since the last scan. Call it when the screen appears.
    void scanAgainWithHome();
    /// Scans again when apps have come or gone. Call it each time the app becomes active.
    void checkAppListFreshness();

    /// Opens the question if the list of apps still holds. Else it is made anew, for the user to check.
    void beginUninstall();
    /// Whether the last uninstall wasn't begun, or not carried out, because the list had changed.
    bool listChangedNotice() const { return listChangedNotice_; }
    void closeUninstallResult();

    /// Opens the question for leftovers whose app hasn't come back.
    void beginLeftoverRemoval();
    bool isCheckingLeftovers() const { return isCheckingLeftovers_; }
    void closeLeftoverResult();

    bool mustFinish() const override;
    void stopEarly() override;

private:
    /// Whether apps are listed, and nothing is under way that a new scan would disturb.
    bool isFree() const;
    bool mayUninstall() const;
    bool mayRemoveLeftovers() const;
    void refreshChangedList(const AppScan::Difference& difference);
    mac::Task<bool> isListUnchanged();
    /// Takes leftovers whose app has come back out of the choices. Answers whether any are left.
    bool deselectInstalledLeftovers(const AppWhereabouts& whereabouts);

    mac::Observed<bool> listChangedNotice_ = false, isCheckingLeftovers_ = false;
};

} // namespace norvale
