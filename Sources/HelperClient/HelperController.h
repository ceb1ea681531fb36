#pragma once

#include "HelperCalls.h"

#include <CleanupEngine/SystemCleaner.h>
#include <HelperProtocol/HelperIdentity.h>
#include <MaintenanceKit/MaintenanceHelper.h>
#include <Messages/ServiceRegistration.h>
#include <Tasks/Observed.h>
#include <UninstallerKit/UninstallHelper.h>

#include <cstdint>
#include <optional>
#include <string>

namespace norvale {

/// The app's one door to its privileged helper: registers it, knows whether it can be used, and hands it work. One for
/// as long as the app runs; main thread.
class HelperController final : public SystemCleaner, public UninstallHelperProvider, public MaintenanceHelper {
public:
    enum class Status : std::uint8_t {
        notInstalled,
        waitingForApproval, ///< registered; the user must allow it in the system's settings
        enabled,
        notFound, ///< the app's bundle lacks it
        unknown,
    };

    HelperController();

    Status status() const { return status_; }
    const std::string& helperIdentifier() const { return helperIdentifier_; }
    /// What came of the last installation or ping, for the user.
    const std::optional<std::string>& lastResult() const { return lastResult_; }
    bool isPinging() const { return isPinging_; }

    void logStatus() const;
    /// Asks the system anew.
    void refresh();
    /// Finds out whether a helper that is enabled really answers.
    void checkStart();

    void install();
    void uninstall();
    /// Where the user allows the helper.
    static void openLoginItemsSettings();
    void ping();

    HelperAccess helperAccess() override;
    bool isHelperReady() const override { return status_ == Status::enabled && !isHelperNotStarted_; }
    bool isHelperNotStarted() const override { return isHelperNotStarted_; }
    void installHelper() override { install(); }

    mac::Task<DeletionReport> cleanSystemItems(std::vector<DeletionRequest> requests,
                                               std::vector<RunningAppInfo> runningApps) override;
    mac::Task<DeletionReport> emptyTrashItems(std::vector<DeletionRequest> requests) override;
    mac::Task<MaintenanceReport> runMaintenance(MaintenanceRequest request) override;
    std::shared_ptr<UninstallHelperOperations> makeOperations() override;

private:
    /// Nothing, after telling why, when this build may not use the helper: it isn't signed with a team.
    std::optional<HelperAddress> addressFor(std::string_view action);
    Status readStatus() const;
    void finishStartCheck(const std::optional<HelperCallError>& error, mac::ContinuousClock::time_point start);
    void finishPing(const HelperCallOutcome<std::string>& answer);

    mac::Observed<Status> status_ = Status::unknown;
    mac::Observed<std::optional<std::string>> lastResult_;
    mac::Observed<bool> isPinging_ = false;
    mac::Observed<bool> isHelperNotStarted_ = false;
    bool isCheckingStart_ = false;

    std::optional<HelperIdentity::Signing> signing_;
    std::string helperIdentifier_;
    mac::ServiceRegistration service_;
};

} // namespace norvale
