#pragma once

#include "SummaryLines.h"

#include <CommonUI/Theme.h>
#include <CommonUI/Views.h>
#include <UninstallerKit/LaunchdService.h>
#include <UninstallerKit/RestoreReport.h>

#include <string>
#include <vector>

/// What the Uninstaller's sheets say besides their lists. Each shows nothing when there is nothing to say.
namespace norvale {

/// What the user still has to do, or should know before he goes on: an orange that can be read in small letters.
inline constexpr Color attentionColor = Theme::caution;

/// A remark in small letters, as high as it needs.
struct Footnote {
    std::string text;
    bool needsAttention = false;
    View body(Context&) const;
};

/// A line with a symbol in front.
struct SymbolNote {
    std::string symbol, text;
    bool needsAttention = false;
    View body(Context&) const;
};

struct SummaryText {
    SummaryLines lines;
    View body(Context&) const;
};

/// Services that an uninstall stopped, or couldn't.
struct ServiceStopSummary {
    const std::vector<ServiceStopOutcome>& outcomes;
    View body(Context&) const { return SummaryText{serviceLines(outcomes)}; }
};

struct DockSummary {
    std::vector<std::string> removed, left;
    View body(Context&) const { return SummaryText{dockLines(removed, left)}; }
};

/// What is left for the user to do after a put back.
struct PutBackRequests {
    const RestoreReport& report;
    View body(Context&) const;
};

/// How a put back went.
struct RestoreResultText {
    const RestoreReport& report;
    bool showsRequests;
    View body(Context&) const;
};

/// Files that the user moves to the Trash himself, until the others are put back.
struct FinderStepNotice {
    std::vector<std::string> urls;
    const RestoreReport* restored; ///< null before a put back
    View body(Context&) const;
};

} // namespace norvale
