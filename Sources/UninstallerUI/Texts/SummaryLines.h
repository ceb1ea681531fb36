#pragma once

#include <UninstallerKit/LaunchdService.h>
#include <UninstallerKit/RestoreReport.h>

#include <string>
#include <vector>

namespace norvale {

/// One line about what an uninstall or a put back did besides.
struct SummaryLine {
    enum class Tone {
        quiet,
        attention, ///< something is left to do, or went wrong
        title
    };

    std::string text;
    Tone tone = Tone::quiet;

    bool operator==(const SummaryLine&) const = default;
};
using SummaryLines = std::vector<SummaryLine>;

/// Background services that stay stopped, and those that couldn't be stopped.
SummaryLines serviceLines(const std::vector<ServiceStopOutcome>& outcomes);
/// Apps taken out of the Dock, and those still in it.
SummaryLines dockLines(const std::vector<std::string>& removed, const std::vector<std::string>& left);
/// Newer files that made room for those that came back.
std::string replacedText(const RestoreReport& report);
/// What came back from the Trash, or why nothing did.
SummaryLines restoreLines(const RestoreReport& report);

} // namespace norvale
