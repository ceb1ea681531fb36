#pragma once

#include "CleanReport.h"

#include <CommonUI/ModuleDialogs.h>

/// What the user is told before and after a clean.
namespace norvale::CleanTexts {

ConfirmationTexts confirmation(std::size_t itemCount, std::int64_t bytes, bool selectsTrash,
                               const std::vector<std::string>& criticalTitles);

/// How the user can clean what open apps kept: after the done screen only a new scan lists it.
enum class Retry { scanAgain, pressClean };

struct Notice {
    std::string symbol;
    std::string text;
    std::vector<ModuleNoticeRow> rows;
};

/// Why not everything was cleaned.
std::vector<Notice> notices(const CleanReport& report, Retry retry);

/// The same as one dialog.
ModuleNoticeText reviewNotice(const CleanReport& report, Retry retry);

/// "1.2 MB freed · Parlour is open, 12 MB skipped"
std::string summary(const CleanReport& report);

} // namespace norvale::CleanTexts
