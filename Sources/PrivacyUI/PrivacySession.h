#pragma once

#include <AccessKit/AccessStore.h>
#include <CommonUI/ModuleNotice.h>
#include <PerformanceKit/OpenApp.h>
#include <PrivacyKit/PrivacyRemovalResult.h>
#include <SectionKit/RunningWork.h>
#include <Services/KnownApplications.h>
#include <Tasks/Observed.h>
#include <Tasks/Task.h>

#include <functional>
#include <map>
#include <optional>
#include <set>
#include <string>
#include <vector>

namespace norvale {

/// Finds the traces that browsers and menus keep, and removes the checked ones once their browsers have quit. Lives as
/// long as the app. Main thread only.
class PrivacySession final : public RunningWork {
public:
    /// What a removal is doing.
    struct Activity {
        std::optional<OpenApp> waitsFor; ///< the browser whose end it waits for; else it is removing
        bool operator==(const Activity&) const = default;
    };

    explicit PrivacySession(AccessStore& access);

    AccessStore& access;
    /// Tests look in folders of their own.
    std::function<mac::KnownApplications()> findKnownApps = mac::KnownApplications::find;

    // The traces
    const std::optional<PrivacyScan>& scan() const { return scan_; }
    bool isScanning() const { return isScanning_; }
    /// Ignored during a scan or a removal. `logs`: also when it isn't the first one.
    void startScan(bool logs = false);
    mac::Observed<std::string> selectedSourceID;
    /// The first one unless another was chosen; null before the first scan.
    const PrivacySource* selectedSource() const;
    /// The browser's app; nothing when there is none, or until it is found.
    std::optional<std::string> applicationPath(const PrivacySource& source) const;

    // The checked ones
    mac::Observed<std::set<PrivacyTraceID>> marked;
    void setMarked(const PrivacyTraceID& trace, bool isOn);

    // The removal
    mac::Observed<bool> isConfirming = false;
    std::string confirmationMessage() const;
    void remove();
    const std::optional<Activity>& activity() const { return activity_; }
    /// Ends the wait for a browser, and with it the removal. One that has begun goes on to its end.
    void cancelWaiting();
    /// Of the last removal.
    const std::vector<PrivacyRemovalOutcome>& outcomes() const { return outcomes_; }
    mac::Observed<std::optional<ModuleNoticeText>> removalNotice;

    // What only the browser itself can clear
    void clearInBrowser(const PrivacySource& source);
    mac::Observed<std::optional<PrivacySource>> cleanupGuideSource;
    void openBrowser(const PrivacySource& source);

    bool mustFinish() const override { return activity_->has_value(); }
    void stopEarly() override { cancelWaiting(); }

private:
    mac::Task<> runScan(bool logs);
    mac::Task<> findBrowsers();
    mac::Task<> runRemoval(std::set<PrivacyTraceID> traces);
    mac::Task<bool> browsersHaveQuit(std::set<PrivacyTraceID> traces);
    mac::Task<> open(PrivacySource source);

    std::vector<OpenApp> runningBrowsers(const std::set<PrivacyTraceID>& traces) const;
    bool opensBrowserDirectly(const PrivacySource& source) const;

    mac::Observed<std::optional<PrivacyScan>> scan_;
    mac::Observed<bool> isScanning_ = false;
    mac::Observed<std::map<std::string, std::string>> browserPaths_; ///< by bundle identifier
    mac::Observed<std::optional<Activity>> activity_;
    mac::Observed<std::vector<PrivacyRemovalOutcome>> outcomes_;
    bool hasBegunRemoving_ = false;
    mac::TaskHandle<> scanTask_, removalTask_;
};

} // namespace norvale
