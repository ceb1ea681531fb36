/*
 * Holds what the user reads about the tasks. rowOf picks the English texts for a task, and
 * MaintenanceTexts::of passes them through mac::localized, so a wording changed here is also a
 * changed argument to that lookup.
 */
#include "MaintenanceTask.h"

#include <Text/Localized.h>

#include <string_view>

namespace norvale {
namespace {

struct Row {
    // The rows below fill these by position, and as they share one type, two swapped texts would
    // still compile. The views point to string literals, which last as long as the program, so a
    // row can be returned by value.
    std::string_view title, symptom, warning, successText, buttonTitle;
};

/// In English.
Row rowOf(MaintenanceTask task) {
    // There is no default, so a compiler can warn when a new task has no case. The last task
    // leaves the switch and gets the row after it, which gives the function a return on every
    // path.
    switch (task) {
    case MaintenanceTask::refreshIcons:
        // The empty third text means that there is no warning, and so nothing for the user to
        // confirm.
        return {"Refresh App Icons", "The Dock or Finder shows an old or wrong app icon.", "",
                "macOS cleared its icon cache. Icons are drawn again as they are needed.", "Start"};
    case MaintenanceTask::flushDNS:
        return {"Flush DNS Cache", "A website opens on other devices but not on this Mac.", "",
                "The DNS cache was cleared. Try the website again.", "Start"};
    case MaintenanceTask::checkStartupDisk:
        return {"Check Startup Disk", "Files cannot be opened or saved, or your Mac restarts by itself.",
                "Save your work first. Your Mac may stop responding during the check, which can take several minutes "
                "and cannot be cancelled. Nothing on the disk is changed.",
                "No problems found.", "Start"};
    case MaintenanceTask::rebuildSpotlight:
        return {"Rebuild Spotlight Index", "Search does not find files that are on your disk.",
                "Your files are not changed. Until Spotlight has read the whole disk again, search results are "
                "incomplete and your Mac may be slower. This can take hours.",
                "Spotlight is building a new index. This can take hours.", "Rebuild"};
    case MaintenanceTask::deleteSnapshots: break;
    }
    return {"Delete Local Snapshots",
            "You deleted files, but the free space did not grow. Time Machine still keeps them on this disk.",
            "All local snapshots on your startup disk are deleted. You can no longer restore files from them, and this "
            "cannot be undone. Backups on your Time Machine disk are not affected.",
            "The local snapshots were deleted.", "Delete"};
}

} // namespace

MaintenanceTexts MaintenanceTexts::of(MaintenanceTask task) {
    const Row row = rowOf(task);
    // An empty warning has to become nullopt here: an optional that holds an empty string would
    // still count as a warning.
    return {.title = mac::localized(row.title),
            .symptom = mac::localized(row.symptom),
            .warning = row.warning.empty() ? std::nullopt : std::optional(mac::localized(row.warning)),
            .successText = mac::localized(row.successText),
            .buttonTitle = mac::localized(row.buttonTitle)};
}

} // namespace norvale
