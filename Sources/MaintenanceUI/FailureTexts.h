#pragma once

#include <CommonUI/ModuleNotice.h>
#include <MaintenanceKit/MaintenanceReport.h>

#include <optional>

/// How a task that failed is told of.
namespace norvale::FailureTexts {

/// Nothing after a success.
std::optional<ModuleNoticeText> notice(MaintenanceTask task, const MaintenanceReport& report);

/// A line for each step that failed.
std::vector<std::string> lines(const MaintenanceReport& report);

/// What the helper and the tasks say in English, in the user's language. Other texts stay as they are, but for the code
/// before a description of the system's.
std::string displayText(const std::string& text);

} // namespace norvale::FailureTexts
