#pragma once

#include "AppFindings.h"

#include <AccessKit/AccessStore.h>
#include <Tasks/Observed.h>
#include <Tasks/Task.h>
#include <UninstallerKit/AppWhereabouts.h>

#include <chrono>
#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <unordered_map>
#include <vector>

namespace norvale {

/// Finds the installed apps, their files, and what removed apps have left behind. The findings grow step by step and
/// can be shown all the time. Main thread only.
class AppScan {
public:
    /// What it does now. From `sizing` on, the apps are listed.
    enum class Step : std::uint8_t { idle, listing, sizing, analyzing, measuringLeftovers, finished };
    /// How many items are measured in this step. Of 0 while it still looks for them.
    struct Progress {
        int done = 0, total = 0;
        bool operator==(const Progress&) const = default;
    };
    /// How the apps on the disk differ from those listed.
    struct Difference {
        int added = 0, removed = 0;
        bool isNone() const { return added == 0 && removed == 0; }
    };

    using Whereabouts = std::shared_ptr<const AppWhereabouts>;

    explicit AppScan(AccessStore& access) : access_(access) {}

    /// Tests look at fewer places than all disks, and wait less.
    AppWhereabouts::Find findKnownApps = mac::KnownApplications::find;
    std::chrono::nanoseconds patience = std::chrono::minutes(1);
    /// For what others keep about the findings: called when a scan begins, and when what it found replaces the apps,
    /// and the leftovers, of the one before.
    std::function<void()> onStart = [] {}, onNewApps = [] {}, onNewLeftovers = [] {};

    /// In place of one that still runs.
    void start();
    /// Back to `idle`. The findings stay.
    void stop();

    Step step() const { return step_; }
    const Progress& progress() const { return progress_; }
    const AppFindings& findings() const { return findings_; }
    bool appsReady() const { return step() >= Step::sizing; }
    /// Those of the installed apps.
    bool filesReady() const { return step() >= Step::measuringLeftovers; }
    bool leftoversReady() const { return step() == Step::finished; }
    /// Whether it began without access to the home folder, which is there by now.
    bool lacksHome() const;

    /// Looks which apps there are now.
    mac::Task<Difference> difference() const;
    /// The same, and tells `then`. Ignored while it does so already.
    void compareWithDisk(std::function<void(const Difference&)> then);
    bool isComparing() const { return isComparing_; }
    /// Looks through all disks.
    mac::Task<Whereabouts> findWhereabouts() const;
    /// The same, but doesn't wait for ever: null when a disk doesn't answer.
    mac::Task<Whereabouts> findWhereaboutsInTime() const;

private:
    using Sizes = std::unordered_map<std::string, MeasuredSize>;

    mac::Task<> run();
    mac::Task<> measureApps();
    mac::Task<> findRelatedFiles();
    mac::Task<> measureLeftovers();
    mac::Task<Sizes> measure(std::vector<std::string> paths);

    AccessStore& access_;
    bool beganWithHome_ = false;
    mac::Observed<Step> step_ = Step::idle;
    mac::Observed<Progress> progress_;
    mac::Observed<AppFindings> findings_;
    mac::Observed<bool> isComparing_ = false;
    mac::TaskHandle<> task_;
    mac::TaskHandle<Whereabouts> whereaboutsTask_;
};

} // namespace norvale
