#pragma once

#include "AppsSeenOpen.h"
#include "DatabaseEditor.h"
#include "PrivacyRemovalResult.h"

#include <SafeDelete/SafeDeleter.h>

#include <string>
#include <vector>

namespace norvale {

/// Removes traces from one profile of Chrome, while Chrome isn't open. Blocks: for workers.
struct ChromiumCleaner {
    std::string profile; ///< its folder
    std::string bundleID;
    const SafeDeleter& deleter;
    AppsSeenOpen& openApps;
    const DatabaseEditor& editor;

    PrivacyRemovalResult remove(PrivacyTraceKind kind) const;

private:
    PrivacyRemovalResult removeHistory() const;
    PrivacyRemovalResult clearTables(
        const std::string& name, const DatabaseEditor::TableChooser& chooser,
        const std::function<void()>& beforehand = [] {}) const;
    PrivacyRemovalResult removeHistoryFiles() const;
    PrivacyRemovalResult removeTabs() const;
    AppsSeenOpen::List openBrowser() const;
    DeletionRequest request(const std::string& name) const;
    PrivacyRemovalResult deleteExisting(std::vector<DeletionRequest> requests) const;
};

} // namespace norvale
