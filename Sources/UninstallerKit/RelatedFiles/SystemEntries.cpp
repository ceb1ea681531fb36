#include "SystemEntries.h"

#include <Text/Compare.h>

#include <algorithm>
#include <span>

namespace norvale {
namespace {

constexpr std::string_view applicationSupport[] = {
    // People's data: backups of phones, contacts, calls, files on their way to iCloud.
    "MobileSync", "AddressBook", "CallHistoryDB", "CallHistoryTransactions", "CloudDocs", "FaceTime", "FileProvider",
    "Knowledge",
    // Settings and accounts
    "accountsd", "Apple", "ApplePushService", "Automator", "dmd", "Dock", "iCloud", "syncdefaultsd", "SyncServices",
    "transparencyd", "TrustedPeersHelper", "Ubiquity", "videosubscriptionsd",
    // What its services make again
    "App Store", "CoreParsec", "CrashReporter", "DifferentialPrivacy", "DiskImages", "icdd", "iLifeMediaBrowser",
    "NotificationCenter", "Quick Look", "System Preferences"};
constexpr std::string_view caches[] = {"CloudKit", "FamilyCircle", "familycircled"};
constexpr std::string_view logs[] = {"CrashReporter", "DiagnosticReports", "DiscRecording.log", "fsck_hfs.log"};
constexpr std::string_view plugins[] = {"Default Browser.plugin", "Disabled Plug-Ins", "Quartz Composer.webplugin"};

std::span<const std::string_view> entriesOf(RelatedCategory category) {
    switch (category) {
    case RelatedCategory::applicationSupport: return applicationSupport;
    case RelatedCategory::caches: return caches;
    case RelatedCategory::logs: return logs;
    case RelatedCategory::plugins: return plugins;
    default: return {}; // there, no file is an app's by its name alone
    }
}

} // namespace

bool isSystemEntry(RelatedCategory category, std::string_view name) {
    return std::ranges::any_of(entriesOf(category),
                               [&](std::string_view own) { return mac::equalIgnoringCase(own, name); });
}

} // namespace norvale
