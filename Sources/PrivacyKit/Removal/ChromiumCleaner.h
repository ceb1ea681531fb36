#pragma once

#include "AppsSeenOpen.h"
#include "DatabaseEditor.h"
#include "PrivacyRemovalResult.h"

#include <SafeDelete/SafeDeleter.h>

#include <span>
#include <string>
#include <string_view>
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
    using Names = std::span<const std::string_view>;

    PrivacyRemovalResult clearHistory(const DatabaseEditor::TableChooser& chooser, Names fileNames) const;
    PrivacyRemovalResult clearTables(
        const std::string& name, const DatabaseEditor::TableChooser& chooser,
        const std::function<void()>& beforehand = [] {}) const;
    PrivacyRemovalResult removeFiles(Names names) const;
    PrivacyRemovalResult removeTabs() const;
    AppsSeenOpen::List openBrowser() const;
    /// The name leads from the profile's folder, and may begin with "../".
    DeletionRequest request(std::string_view name) const;
    PrivacyRemovalResult deleteExisting(std::vector<DeletionRequest> requests) const;
};

} // namespace norvale
