/*
 * Exports the section's tables. Each method has a table built from the current state and time,
 * then hands it to the exporter with the chosen format and a dated, localized file name. Nothing
 * in the session changes.
 */
#include "UninstallerTables.h"

#include <SectionKit/TableExporter.h>
#include <Text/Localized.h>

namespace norvale {

using mac::localized;

void UninstallerSession::exportApps(ExportFormat format, const Paths& paths) const {
    TableExporter::exportTable(UninstallerTables::apps(*this, paths, mac::now()), format,
                               TableExporter::datedName(localized("Uninstaller") + " " + localized("Applications")));
}

void UninstallerSession::exportLeftovers(ExportFormat format, const Paths& ids) const {
    TableExporter::exportTable(UninstallerTables::leftovers(*this, ids, mac::now()), format,
                               TableExporter::datedName(localized("Uninstaller") + " " + localized("Leftovers")));
}

// The file is named after the app, so that exports for different apps can be told apart: an app
// "Sample" gives "Sample Files", in the user's language.
void UninstallerSession::exportRelatedFiles(const InstalledApp& app, ExportFormat format) const {
    TableExporter::exportTable(UninstallerTables::relatedFiles(*this, app, mac::now()), format,
                               TableExporter::datedName(app.name + " " + localized("Files")));
}

// The table is built from the history alone, whereas the others are given the whole session.
void UninstallerSession::exportHistory(ExportFormat format) const {
    TableExporter::exportTable(UninstallerTables::history(history(), mac::now()), format,
                               TableExporter::datedName(localized("Recently Uninstalled")));
}

} // namespace norvale
