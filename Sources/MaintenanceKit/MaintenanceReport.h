#pragma once

#include "MaintenanceTask.h"

#include <Data/JsonForward.h>

#include <expected>
#include <optional>
#include <string>
#include <vector>

namespace norvale {

/// Asks the helper to run a task.
struct MaintenanceRequest {
    MaintenanceTask task = MaintenanceTask::refreshIcons;
    /// The volume whose Spotlight index is rebuilt.
    std::optional<std::string> volumePath;

    bool operator==(const MaintenanceRequest&) const = default;

    /// "rebuildSpotlight /"
    std::string logDescription() const;

    mac::Json toJson() const;
    static std::expected<MaintenanceRequest, std::string> fromJson(const mac::Json& json);
};

/// One thing that was done, and why it failed. An empty error is still one.
struct MaintenanceStep {
    std::string name;
    std::optional<std::string> error;

    bool operator==(const MaintenanceStep&) const = default;

    mac::Json toJson() const;
    static std::expected<MaintenanceStep, std::string> fromJson(const mac::Json& json);
};

struct MaintenanceReport {
    std::vector<MaintenanceStep> steps;

    bool operator==(const MaintenanceReport&) const = default;

    /// For a helper that can't be used.
    static MaintenanceReport helperFailure(std::string message);

    /// A report without steps is no success.
    bool succeeded() const;
    /// "Flush directory cache: ok; Flush DNS cache: not running"
    std::string summary() const;

    mac::Json toJson() const;
    static std::expected<MaintenanceReport, std::string> fromJson(const mac::Json& json);
};

} // namespace norvale
