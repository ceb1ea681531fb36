#pragma once

#include "BackgroundRecord.h"
#include "LaunchdJob.h"
#include "OpenAtLogin.h"
#include "RemovedLoginItem.h"
#include "RunningPrograms.h"

#include <functional>

namespace norvale {

/// Makes login items out of what one scan read. Asks the disk whether programs are still there.
struct LoginItemsBuilder {
    std::vector<BackgroundRecord> records;
    RunningPrograms running;
    /// What System Settings say of a job file.
    std::function<LoginItemState(const std::string& file)> legacyState;
    std::function<std::optional<std::string>(const std::string& bundleIdentifier)> applicationURL;
    std::function<std::optional<std::string>(const std::string& program)> developerName;
    DisabledJobs disabled;
    bool canSwitchAgents = false;
    bool canAddToOpenAtLogin = false;

    /// The apps that open at login: those on the list, those turned off in System Settings, and those that the app took
    /// off the list.
    std::vector<LoginItem> build(const std::vector<OpenAtLoginEntry>& entries,
                                 const std::vector<RemovedLoginItem>& removed) const;

    /// The jobs of a launchd folder, without those of macOS.
    std::vector<LoginItem> jobItems(const std::vector<LaunchdJob>& jobs, LoginItemKind kind) const;

    struct Embedded {
        std::vector<LoginItem> items;
        std::size_t staleRecordCount = 0; ///< of helpers whose app can't be found
    };
    /// The helpers inside apps.
    Embedded embeddedItems() const;

private:
    LoginItem listItem(const std::optional<std::string>& app, const std::string& name) const;
    LoginItem jobItem(const LaunchdJob& job, LoginItemKind kind) const;
    LoginItemControl jobControl(const LaunchdJob& job, LoginItemKind kind, LoginItemState settingsState) const;
    std::optional<std::string> jobApplication(const LaunchdJob& job) const;
    LoginItem embeddedItem(const BackgroundRecord& record, const std::string& app) const;
    const BackgroundRecord* recordNamed(const std::optional<std::string>& identifier, bool isApp) const;
    std::optional<std::string> developerOf(const std::optional<std::string>& program) const;
    bool isRunning(const std::optional<std::string>& program) const;
};

} // namespace norvale
