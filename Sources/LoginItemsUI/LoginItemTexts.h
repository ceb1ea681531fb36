#pragma once

#include "LoginItemRow.h"

#include <CommonUI/ModuleDialogs.h>
#include <LoginItemsKit/LaunchAgentSwitching.h>
#include <LoginItemsKit/LoginItemsScan.h>

/// What the list tells the user beside its rows.
namespace norvale::LoginItemTexts {

/// "12 items · 9 on · 4 running"
std::string summary(const std::optional<LoginItemsScan>& scan);

/// What a switch came to, unless it simply worked.
std::optional<std::string> switchNotice(const LoginItem& item, bool on, LoginItemSwitchResult result);
std::optional<ModuleNoticeText> switchProblem(const LoginItem& item, bool on, LoginItemSwitchResult result);

ConfirmationTexts removal(const LoginItem& item);

} // namespace norvale::LoginItemTexts
