#pragma once

#include <Data/CaseNames.h>

#include <cstdint>
#include <optional>
#include <string>

namespace norvale {

/// The one-shot repairs, in the order of the screen.
enum class MaintenanceTask : std::uint8_t {
    refreshIcons,
    flushDNS,
    checkStartupDisk,
    rebuildSpotlight,
    deleteSnapshots
};

/// Whether the task runs in the privileged helper.
constexpr bool needsHelper(MaintenanceTask task) { return task != MaintenanceTask::refreshIcons; }

/// What the user reads about a task.
struct MaintenanceTexts {
    std::string title;
    std::string symptom;
    /// A task that has a warning runs only when the user confirms it.
    std::optional<std::string> warning;
    std::string successText;
    /// Of the button that confirms.
    std::string buttonTitle;

    static MaintenanceTexts of(MaintenanceTask task);
};

} // namespace norvale
