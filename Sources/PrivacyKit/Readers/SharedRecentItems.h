#pragma once

#include "PrivacySource.h"

#include <expected>
#include <string>
#include <vector>

/// The recent items of the Apple menu, and the "Open Recent" menus of apps. Blocks: for workers.
namespace norvale::SharedRecentItems {

inline constexpr std::string_view sourceID = "recentItems";

PrivacySource source(const std::string& home);

/// Of a list of the Apple menu.
TraceReading reading(PrivacyTraceKind kind);
/// Empties a list of the Apple menu. Answers whether it is empty now.
bool clear(PrivacyTraceKind kind);

/// The folder with a list for each app: "com.apple.TextEdit.sfl3".
std::string appListFolder(const std::string& home);
/// The lists in it, or an error code.
std::expected<std::vector<std::string>, int> appRecentDocumentFiles(const std::string& home);

} // namespace norvale::SharedRecentItems
