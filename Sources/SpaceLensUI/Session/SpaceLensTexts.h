#pragma once

#include <SpaceLensKit/SpaceMap.h>

#include <AccessKit/AccessStore.h>
#include <SpaceLensKit/SpaceSearch.h>

#include <cstdint>
#include <optional>
#include <string>

/// What Disk Anatomy tells the user. Pure functions, so that a test can read every sentence.
namespace norvale::SpaceLensTexts {

// The place
std::string mapping(const std::string& place, const std::optional<ScanProgress>& progress);
/// "1,204 files · 12 GB"
std::string measured(const ScanProgress& progress);
/// "128.4 GB in 812345 files · Macintosh HD"
std::string summary(const SpaceLensScan& scan);
/// "12 GB · 1,204 files"
std::string totals(const DiskTree& tree, DiskTree::Directory folder);
std::string firstGrant(const std::string& place);
std::string needsAccess(const ScanLocation* place);
/// About folders that were not measured, if there are any.
std::optional<std::string> notMeasured(const SpaceLensScan& scan, const AccessStore& access);

// The rows
std::string name(const SpaceRow& row, const SpaceMap& map);
/// What is special about an item, behind its name.
std::string status(const SpaceRow& row, const DiskTree& tree);
/// "1,204", "311 items"
std::string files(const SpaceRow& row, const SpaceMap& map);
std::string help(const SpaceRow& row, const DiskTree& tree);
std::string systemAndUnreadable();

// The chart
std::string fileCount(std::int64_t count);
std::string smallerItems(std::int64_t count);
/// "1.2 GB · 4.5%"
std::string share(std::int64_t bytes, std::int64_t total);

// The search
std::string found(const std::optional<SpaceSearchResult>& result, const std::string& place);

// The removal
std::string checked(std::size_t count, std::int64_t bytes);

} // namespace norvale::SpaceLensTexts
