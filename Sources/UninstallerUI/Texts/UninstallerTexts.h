#pragma once

#include <UninstallerKit/LeftoverReport.h>
#include <UninstallerKit/RelatedItem.h>
#include <UninstallerKit/UninstallPlan.h>
#include <UninstallerKit/UninstallRecord.h>
#include <UninstallerKit/UninstallReport.h>

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

namespace norvale {

class AppChoices;
class UninstallerSession;

/// What became of one app, in a line.
std::string outcomeLine(const AppUninstallOutcome& outcome, bool dryRun);
/// "a.plist, b, c and 2 more"
std::string fileNameList(const std::vector<std::string>& paths);
/// "~/Library" within the home folder, elsewhere the whole path.
std::string abbreviatedPath(const std::string& path, const std::string& home);

/// The sentences of the Uninstaller that depend on what it found or did.
namespace UninstallerTexts {

/// The line below the section's name.
std::string status(const UninstallerSession& session);
/// Why a file stays for the Finder.
std::string finderStep();
/// What the checkbox of an app's file does, or why it is locked.
std::string choiceHelp(const RelatedItem& item, const AppChoices& choices);
/// Why a file counts as an app's: "Matched by bundle ID com.example.app".
std::string matchReason(std::string_view reason);
/// "Version 2.0 · App Store"
std::string appSubtitle(const InstalledApp& app);

std::string confirmationTitle(const UninstallPlan& plan);
/// What goes with one app of the plan, and its size.
std::string jobDetail(const UninstallJob& job);
std::int64_t jobBytes(const UninstallJob& job);

std::string resultTitle(const UninstallReport& report);
std::string resultTitle(const LeftoverReport& report);
/// What an entry of the history took away: "Leftovers: com.example.app".
std::string historyTitle(const UninstallRecord& record);

} // namespace UninstallerTexts

} // namespace norvale
