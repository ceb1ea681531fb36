#pragma once

#include "UninstallerSession.h"

#include <Data/Dates.h>

/// The tables that the section exports.
namespace norvale::UninstallerTables {

/// The rows that the table shows; only those in `paths` if there are any.
ExportTable apps(const UninstallerSession& session, const UninstallerSession::Paths& paths, mac::Date now);
ExportTable leftovers(const UninstallerSession& session, const UninstallerSession::Paths& ids, mac::Date now);
ExportTable relatedFiles(const UninstallerSession& session, const InstalledApp& app, mac::Date now);
ExportTable history(const std::vector<UninstallRecord>& records, mac::Date now);

} // namespace norvale::UninstallerTables
