#pragma once

#include "UninstallHistory.h"

#include <CommonUI/Views.h>

#include <functional>

namespace norvale {

/// The sheet Recently Uninstalled.
struct HistoryView {
    UninstallHistory& history;
    std::function<void()> close;
    View body(Context&) const;
};

} // namespace norvale
