#pragma once

#include "ModuleNotice.h"
#include "Views.h"

namespace norvale {

/// What every confirmation and notice shows.
struct ModuleDialogBody {
    std::string symbol;
    ModuleNoticeText text;
    std::string confirmTitle;
    std::function<void()> onConfirm;
    /// Without it there is no Cancel button, and Escape presses the only one.
    std::function<void()> onCancel = {};
    View body(Context& context) const;
};

} // namespace norvale
