#pragma once

#include "PrivacySource.h"
#include "RecentItemsHandling.h"

#include <expected>
#include <string>
#include <string_view>
#include <vector>

namespace norvale {

/// The system's lists of recent items, and the "Open Recent" menus of apps.
struct SharedRecentItems final : RecentItemsHandling {
    static constexpr std::string_view sourceID = "recentItems";

    PrivacySource source(const std::string& home) const;

    TraceReading reading(PrivacyTraceKind kind) const override;
    bool clear(PrivacyTraceKind kind) const override;

    /// The folder with a list for each app: "com.apple.TextEdit.sfl3".
    static std::string appListFolder(const std::string& home);
    /// The lists in it, or an error code.
    static std::expected<std::vector<std::string>, int> appRecentDocumentFiles(const std::string& home);
};

} // namespace norvale
