/*
 * Builds the section's tables as rows of text and hands them to the exporter. The four table
 * functions take the time as a parameter and only read the session or the records; the export
 * functions below them supply the current time, the format and a file name. Cells are matched to
 * columns by position alone, so a column added, dropped or moved needs the same change in each
 * push_back of that table. Small helpers turn optional values and locks into cells, so that the
 * same state reads alike in every table that shows it.
 */
#include "UninstallerTables.h"

#include "UninstallerTexts.h"

#include <Files/Path.h>
#include <SectionKit/TableExporter.h>
#include <TableExport/TableText.h>
#include <Text/Bytes.h>
#include <Text/Lists.h>
#include <Text/Localized.h>

namespace norvale::UninstallerTables {
namespace {

using mac::localized;
using Row = std::vector<std::string>;

std::string titleOf(const std::string& part, mac::Date now) {
    return localized("Uninstaller") + " · " + part + " · " + dateTimeCell(now);
}

// Sizes fill two columns, one to read and one with the plain number of bytes, such as 1536, to
// sort or add up. An unknown size gives an empty cell in both, so that it isn't mistaken for 0
// bytes.
std::string sizeCell(std::optional<std::int64_t> bytes) { return bytes ? mac::byteCount(*bytes) : ""; }
std::string bytesCell(std::optional<std::int64_t> bytes) { return bytes ? std::to_string(*bytes) : ""; }
std::string optionalDateCell(std::optional<mac::Date> date) { return date ? dateCell(*date) : ""; }

std::optional<std::int64_t> sizeOf(const AppFindings& findings, const RelatedItem& item) {
    const auto size = findings.itemSize(item);
    return size ? std::optional(size->bytes) : std::nullopt;
}

// Gives both notes if both apply, parted by "; ".
std::string noteOf(const LeftoverGroup& group, mac::Date now) {
    Row parts;
    if (group.relatedApp) parts.push_back(localized("Maybe in use") + ": " + *group.relatedApp);
    if (group.isRecent(now)) parts.push_back(localized("Used recently"));
    return mac::joinedTexts(parts, "; ");
}

std::string no(const std::string& explanation) { return yesNoCell(false) + ": " + explanation; }

// Three answers: without a lock yes, with a lock that still lets the files go "In Finder" and the
// reason, else no and the reason.
std::string removableCell(const std::optional<AppLock>& lock) {
    if (!lock) return yesNoCell(true);
    return allowsFileRemoval(*lock) ? localized("In Finder") + ": " + explanation(*lock) : no(explanation(*lock));
}

// The app's lock is asked first: if it doesn't let files go, none of them can, whatever the rules
// say about the single file. Next come files left for Finder, before the general lock that would
// otherwise turn them into a plain no.
std::string removableCell(const AppChoices& choices, const RelatedItem& item, const std::optional<AppLock>& appLock) {
    if (appLock && !allowsFileRemoval(*appLock)) return no(explanation(*appLock));
    if (choices.isLeftForFinder(item)) return localized("In Finder") + ": " + UninstallerTexts::finderStep();
    const auto lock = choices.lock(item);
    return lock ? no(lock->explanation()) : yesNoCell(true);
}

} // namespace

ExportTable apps(const UninstallerSession& session, const Keys& paths, mac::Date now) {
    ExportTable table{.title = titleOf(localized("Applications"), now),
                      .columns = {localized("Name"), localized("Version"), localized("Source"),
                                  localized("Last Opened"), localized("Size"), bytesColumn(localized("Size")),
                                  localized("Path"), localized("Bundle ID")}};
    // Reads the rows as the section lists them, so its filters and order carry over. Keys only
    // narrow them: a key whose row isn't listed adds nothing.
    for (const AppRow& row : *session.lists.apps)
        if (paths.empty() || paths.contains(row.id()))
            table.rows.push_back({row.app.name, row.app.version.value_or(""), displayName(row.app.source),
                                  optionalDateCell(row.app.lastUsed), sizeCell(row.size), bytesCell(row.size),
                                  row.app.path(), row.app.bundleIdentifier.value_or("")});
    return table;
}

// Writes one row per file, not per leftover. A group of three files gives three rows with the same
// first cell, date and note; a group without files gives none.
ExportTable leftovers(const UninstallerSession& session, const Keys& ids, mac::Date now) {
    ExportTable table{.title = titleOf(localized("Leftovers"), now),
                      .columns = {localized("Leftover"), localized("Category"), localized("Name"), localized("Path"),
                                  localized("Size"), bytesColumn(localized("Size")), localized("Leftover Modified"),
                                  localized("Note")}};
    for (const LeftoverRow& row : *session.lists.leftovers) {
        if (!ids.empty() && !ids.contains(row.id())) continue;
        // Worked out once per group, as they are the same for all its files.
        const std::string modified = optionalDateCell(row.group.lastModified), note = noteOf(row.group, now);
        for (const RelatedItem& item : row.group.items) {
            const auto size = sizeOf(session.scan.findings(), item);
            table.rows.push_back({row.id(), displayName(item.category), mac::lastComponent(item.path()), item.path(),
                                  sizeCell(size), bytesCell(size), modified, note});
        }
    }
    return table;
}

// The first row is the app itself, the others are its files. Unlike the tables above it takes its
// data from the scan's findings, not from the listed rows.
ExportTable relatedFiles(const UninstallerSession& session, const InstalledApp& app, mac::Date now) {
    ExportTable table{.title = titleOf(app.name, now),
                      .columns = {localized("Category"), localized("Name"), localized("Path"), localized("Size"),
                                  bytesColumn(localized("Size")), localized("Can Be Removed"), localized("Checked"),
                                  localized("Shared With"), localized("Matched By")}};
    const AppFindings& findings = session.scan.findings();
    const AppChoices& choices = session.appChoices;
    const auto lock = choices.lock(app);
    const bool isMarked = choices.isMarked(app);
    const auto appSize = findings.appBytes(app);
    // The two empty cells keep the row as long as the others: an app has neither sharers nor a
    // match reason.
    table.rows.push_back({localized("Application"), app.name, app.path(), sizeCell(appSize), bytesCell(appSize),
                          removableCell(lock), yesNoCell(isMarked), "", ""});
    for (const RelatedItem& item : findings.relatedItems(app)) {
        const auto itemSize = sizeOf(findings, item);
        // A file's own choice can be on while its app isn't marked. It shows as checked only if
        // both are, since an unmarked app's files stay.
        table.rows.push_back({displayName(item.category), mac::lastComponent(item.path()), item.path(),
                              sizeCell(itemSize), bytesCell(itemSize), removableCell(choices, item, lock),
                              yesNoCell(isMarked && choices.isChosen(item)), mac::joinedTexts(item.sharedWith, ", "),
                              item.reason});
    }
    return table;
}

// Writes one row per entry of each record. Date, title and total size belong to the whole record
// and repeat on its rows: a record with four entries shows its total four times, so that column
// must not be added up.
ExportTable history(const std::vector<UninstallRecord>& records, mac::Date now) {
    ExportTable table{.title = titleOf(localized("Recently Uninstalled"), now),
                      .columns = {localized("Date"), localized("Uninstalled"), localized("Total Size"),
                                  localized("Kind"), localized("Original Location"), localized("In Trash")}};
    for (const UninstallRecord& record : records) {
        const std::string title = UninstallerTexts::historyTitle(record);
        for (const RestoreEntry& entry : record.entries)
            table.rows.push_back({dateTimeCell(record.date), title, mac::byteCount(record.bytes),
                                  entry.isBundle ? localized("App") : localized("File"), entry.original,
                                  entry.trashed});
    }
    return table;
}

void exportApps(const UninstallerSession& session, ExportFormat format, const Keys& paths) {
    TableExporter::exportTable(apps(session, paths, mac::now()), format,
                               TableExporter::datedName(localized("Uninstaller") + " " + localized("Applications")));
}

void exportLeftovers(const UninstallerSession& session, ExportFormat format, const Keys& ids) {
    TableExporter::exportTable(leftovers(session, ids, mac::now()), format,
                               TableExporter::datedName(localized("Uninstaller") + " " + localized("Leftovers")));
}

void exportRelatedFiles(const UninstallerSession& session, const InstalledApp& app, ExportFormat format) {
    TableExporter::exportTable(relatedFiles(session, app, mac::now()), format,
                               TableExporter::datedName(app.name + " " + localized("Files")));
}

void exportHistory(const UninstallHistory& history, ExportFormat format) {
    // The parameter hides the function of the same name, so the call needs the namespace in front.
    TableExporter::exportTable(UninstallerTables::history(history.records(), mac::now()), format,
                               TableExporter::datedName(localized("Recently Uninstalled")));
}

} // namespace norvale::UninstallerTables
