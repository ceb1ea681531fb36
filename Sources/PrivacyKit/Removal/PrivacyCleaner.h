#pragma once

#include "PrivacyRemovalResult.h"
#include "PrivacyScanner.h"
#include "SharedRecentItems.h"

#include <SafeDelete/SafeDeleter.h>

#include <functional>
#include <memory>
#include <set>
#include <string>
#include <vector>

namespace norvale {

/// One removal of traces: looks at what is on the disk now, and removes what is checked and may be removed.
struct PrivacyCleaner {
    PrivacyScanner scanner;
    SafeDeleter deleter;
    /// The open apps, asked again and again: a browser may be opened in the middle.
    std::function<std::vector<RunningAppInfo>()> runningApps;
    /// For whole histories. Empty where there is no private place for it; then no database is changed.
    std::string backupFolder = privateBackupFolder();
    std::shared_ptr<const RecentItemsHandling> lists = std::make_shared<SharedRecentItems>();

    /// An answer for each checked trace that is still there. `openAtFirst`: the apps that are open now. Blocks: for
    /// workers; to be run once at a time and not beside a scan.
    std::vector<PrivacyRemovalOutcome> remove(const std::set<PrivacyTraceID>& marked,
                                              const std::vector<RunningAppInfo>& openAtFirst) const;

    /// What a removal left behind that was cut off. Not while one runs.
    static void removeLeftoverBackups();
    static std::string privateBackupFolder();
};

} // namespace norvale
