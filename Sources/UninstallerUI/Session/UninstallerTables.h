#pragma once

#include "UninstallerSession.h"

#include <Data/Dates.h>
#include <TableExport/ExportTable.h>

/// The tables that the section exports. Those of apps and leftovers have the rows that the section lists now; without
/// keys all, else only these.
namespace norvale::UninstallerTables {

using Keys = UninstallerLists::Keys;

ExportTable apps(const UninstallerSession& session, const Keys& paths, mac::Date now);
ExportTable leftovers(const UninstallerSession& session, const Keys& ids, mac::Date now);
ExportTable relatedFiles(const UninstallerSession& session, const InstalledApp& app, mac::Date now);
ExportTable history(const std::vector<UninstallRecord>& records, mac::Date now);

// Each asks the user where to save its table.
void exportApps(const UninstallerSession& session, ExportFormat format, const Keys& paths = {});
void exportLeftovers(const UninstallerSession& session, ExportFormat format, const Keys& ids = {});
void exportRelatedFiles(const UninstallerSession& session, const InstalledApp& app, ExportFormat format);
void exportHistory(const UninstallHistory& history, ExportFormat format);

} // namespace norvale::UninstallerTables
