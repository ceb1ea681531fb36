#pragma once

#include "PerformancePresentation.h"

#include <LoginItemsUI/LoginItemsSession.h>
#include <PerformanceKit/PerformanceScanner.h>
#include <Tasks/Derived.h>

#include <functional>

namespace norvale {

enum class PerformanceTab : std::uint8_t { overview, loginItems };

/// Measures the Mac, says what slows it down, and quits apps. Measures only when it is asked to, and after quitting an
/// app. Main thread only.
class PerformanceSession {
public:
    using Measuring = std::function<mac::Task<std::optional<PerformanceSnapshot>>()>;

    /// An app that the user wants to quit, or to quit and open again.
    struct QuitRequest {
        OpenApp app;
        bool reopens = false;
        bool operator==(const QuitRequest&) const = default;
    };

    /// Something that starts by itself.
    struct StartupEntry {
        LoginItem item;
        std::optional<Load> load; ///< of its app, while it runs
        bool isNew = false;
    };

    explicit PerformanceSession(AccessStore& access, std::shared_ptr<LaunchAgentSwitching> agentSwitch = nullptr,
                                Measuring measuring = PerformanceScanner::measure);

    LoginItemsSession loginItems;
    mac::Observed<PerformanceTab> tab = PerformanceTab::overview;

    // The measurement
    /// Nothing happens while one runs.
    void startMeasuring();
    bool isMeasuring() const { return isMeasuring_; }
    /// The latest one that was finished.
    const std::optional<PerformanceSnapshot>& snapshot() const { return snapshot_; }
    /// Brings up to date what a look tells: how full the disk is, who keeps the Mac awake, and which of the listed
    /// apps still run. Measures no process.
    mac::Task<> catchUp();

    // What follows from it
    const mac::Derived<std::vector<HeavyApp>> heavyApps{[this] { return findHeavyApps(); }};
    std::vector<PerformanceWarning> warnings() const;
    /// What is turned on, and what was turned off since the app was opened: new ones first, then by memory.
    const mac::Derived<std::vector<StartupEntry>> startupEntries{[this] { return findStartupEntries(); }};

    // Quitting apps, one at a time
    /// What the user is being asked about.
    mac::Observed<std::optional<QuitRequest>> pendingQuit;
    void confirmQuit(const QuitRequest& request);
    const std::optional<QuitRequest>& activeQuit() const { return activeQuit_; }
    void stopWaiting() { quitTask_.cancel(); }
    /// What came of the last one.
    const std::optional<std::string>& notice() const { return notice_; }
    mac::Observed<std::optional<ModuleNoticeText>> problemNotice;

    /// Opens the page of System Settings that belongs to the feature.
    static void openSettings(SystemFeature feature);

private:
    mac::Task<bool> measure();
    mac::Task<> runQuit(QuitRequest request, std::optional<std::int64_t> memoryBefore);
    mac::Task<PerformancePresentation::QuitReport> quit(QuitRequest request, std::optional<std::int64_t> memoryBefore);
    std::optional<std::int64_t> memoryOf(const OpenApp& app) const;

    std::vector<HeavyApp> findHeavyApps() const;
    std::vector<StartupEntry> findStartupEntries() const;

    const Measuring measuring_;
    mac::Observed<std::optional<PerformanceSnapshot>> snapshot_;
    mac::Observed<bool> isMeasuring_ = false;
    mac::Observed<std::optional<QuitRequest>> activeQuit_;
    mac::Observed<std::optional<std::string>> notice_;
    mac::TaskHandle<bool> measureTask_;
    mac::TaskHandle<> quitTask_;
};

} // namespace norvale
