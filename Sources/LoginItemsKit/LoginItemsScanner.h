#pragma once

#include "BackgroundRecord.h"
#include "LaunchdJob.h"
#include "RemovedLoginItem.h"

namespace norvale {

/// Finds everything that starts by itself. Changes nothing. A source that can't be read is noted, and the others still
/// count.
///
///     auto scan = co_await mac::onWorker([&] { return LoginItemsScanner(home).scan(false); });
struct LoginItemsScanner {
    explicit LoginItemsScanner(const std::string& home);

    std::vector<LaunchdFolder> folders;
    BackgroundRecordStore recordStore;
    std::vector<RemovedLoginItem> removed; ///< what the app took off the list "Open at Login"
    bool canSwitchAgents = false;
    bool canAddToOpenAtLogin = false;

    /// Blocks: for workers. Logs a summary, and each item if asked to.
    LoginItemsScan scan(bool logsItems) const;

    /// In the order of their kinds, then of their names.
    static std::vector<LoginItem> sortedItems(std::vector<LoginItem> items);
};

} // namespace norvale
