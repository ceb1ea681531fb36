/*
 * Builds the list of Library folders to search for apps' files, from one table for the user's
 * Library and one for the system's. Each entry pairs a folder with a category and with the kinds
 * of evidence accepted there, which allows() tests. all() turns the tables' relative paths into
 * full ones, then adds the plug-in folders and the receipts folder named by SystemItemRoots. No
 * step looks at the disk, so a listed folder need not exist.
 */
#include "RelatedLocation.h"

#include <Files/Path.h>
#include <SafeDelete/SystemItemRoots.h>

#include <algorithm>

namespace norvale {
namespace {

using enum RelatedCategory;
using enum MatchKind;

struct Row {
    std::string_view folder; ///< below a Library folder
    RelatedCategory category;
    std::vector<MatchKind> kinds;
};

// Rows may nest: Logs takes an identifier or a name, while Logs/DiagnosticReports below it takes
// crash reports alone. Only rows for application support, caches and logs accept a bare name. For
// most other categories isSystemEntry has no list and answers false, so a name accepted there
// could match one of macOS's own entries.
const std::vector<Row>& userRows() {
    static const std::vector<Row> rows = {
        {"Application Support", applicationSupport, {bundleID, name}},
        {"Caches", caches, {bundleID, name}},
        {"Preferences", preferences, {bundleID}},
        {"Preferences/ByHost", preferences, {bundleID}},
        {"Containers", containers, {bundleID}},
        {"Group Containers", groupContainers, {appGroup}},
        {"Saved Application State", savedState, {bundleID}},
        {"HTTPStorages", webData, {bundleID}},
        {"WebKit", webData, {bundleID}},
        {"Cookies", webData, {bundleID}},
        {"Logs", logs, {bundleID, name}},
        {"Logs/DiagnosticReports", crashReports, {crashReport}},
        {"Application Support/CrashReporter", crashReports, {crashReport}},
        {"LaunchAgents", launchItems, {launchd}},
        {"Application Scripts", applicationScripts, {bundleID, appGroup}},
        {"Application Support/com.apple.sharedfilelist/com.apple.LSSharedFileList.ApplicationRecentDocuments",
         recentDocuments,
         {bundleID}},
    };
    return rows;
}

const std::vector<Row>& systemRows() {
    static const std::vector<Row> rows = {
        {"Application Support", applicationSupport, {bundleID, name}},
        {"Caches", caches, {bundleID, name}},
        {"Preferences", preferences, {bundleID}},
        {"Logs", logs, {bundleID, name}},
        {"Logs/DiagnosticReports", crashReports, {crashReport}},
        {"LaunchAgents", launchItems, {launchd}},
        {"LaunchDaemons", launchItems, {launchd}},
        {"PrivilegedHelperTools", privilegedHelpers, {bundleID}},
    };
    return rows;
}

} // namespace

bool RelatedLocation::allows(MatchKind kind) const { return std::ranges::find(kinds, kind) != kinds.end(); }

std::vector<RelatedLocation> RelatedLocations::all(const std::string& home, const std::string& root) {
    const std::string user = mac::joined(home, "Library"), system = mac::joined(root, "Library");
    std::vector<RelatedLocation> locations;
    for (const Row& row : userRows())
        locations.push_back({row.category, mac::joined(user, row.folder), row.kinds, false});
    // With the home /Users/me, the row Caches has become /Users/me/Library/Caches above; here the
    // same name gives a second location below root, marked as system.
    for (const Row& row : systemRows())
        locations.push_back({row.category, mac::joined(system, row.folder), row.kinds, true});
    for (const std::string& folder : SystemItemRoots::libraryFolderNames()) {
        locations.push_back({plugins, mac::joined(user, folder), {pluginBundle, name}, false});
        locations.push_back({plugins, mac::joined(system, folder), {pluginBundle, name}, true});
    }
    // Dropping the first character of the path lets the rest be joined below root, also when root
    // isn't "/".
    locations.push_back(
        {receipts, mac::joined(root, SystemItemRoots::receiptsPath.substr(1)), {bundleID, receipt}, true});
    return locations;
}

} // namespace norvale
