/*
 * Sets up deletion and restoring the same way for all callers, and lists the running apps and the
 * app's own folders. Every deleter comes from makeDeleter, so the protected folders and the
 * journal are fixed in one place, whatever the scope. The journal lies in the folder of the log
 * file.
 */
#include "DeletionServices.h"

#include <CoreKit/FileLogSink.h>
#include <Files/Path.h>
#include <SafeDelete/UserFileRules.h>
#include <Services/Bundle.h>
#include <Services/RunningApplications.h>
#include <Text/Characters.h>

#include <algorithm>

namespace norvale {

namespace {

std::string logFolder() { return mac::parent(FileLogSink::shared().fileURL()); }

// Collects the names an app may go by: the displayed one, stripped of blanks and control
// characters, and that of its bundle. If both are "Notes", the list holds it once.
RunningAppInfo info(const mac::RunningApplication& app) {
    RunningAppInfo result{.bundleID = app.bundleIdentifier};
    auto name = mac::trimmed(app.localizedName.value_or(""), mac::Blanks::controlCharacters);
    if (!name.empty()) result.names.push_back(name);
    auto fileName = mac::withoutExtension(mac::lastComponent(app.bundlePath));
    if (std::ranges::count(result.names, fileName) == 0) result.names.push_back(fileName);
    return result;
}

} // namespace

SafeDeleter DeletionServices::makeDeleter(DeletionScope scope) {
    return {std::move(scope), {mac::Bundle::main().path(), logFolder()}, mac::joined(logFolder(), "deletions.log")};
}

SafeDeleter DeletionServices::userFileDeleter(const std::string& root, const std::string& home) {
    return makeDeleter(DeletionScope::UserFiles{{root}, home});
}

TrashRestorer DeletionServices::userFileRestorer(AccessStore& access, const TrashRecord& record, LogChannel log) {
    // Asked for its effect on the store; the answer itself isn't needed.
    for (const auto& disk : record.disks())
        (void)access.hasVolumeAccess(disk); // the user may have let the app in before
    return {.home = access.homeDirectory,
            .isAllowedDestination = UserFileRules::canRemove,
            .log = log,
            .note = [deleter = makeDeleter(DeletionScope::UserFiles{{}, access.homeDirectory})](std::string_view line) {
                deleter.writeJournal(line);
            }};
}

std::vector<RunningAppInfo> DeletionServices::runningApps() {
    std::vector<RunningAppInfo> apps;
    std::ranges::transform(mac::runningApplications(), std::back_inserter(apps), info);
    return apps;
}

std::vector<std::string> DeletionServices::ownFolders(const std::string& home) {
    std::vector<std::string> folders{logFolder(), FileLogSink::systemLogDirectory()};
    // Without a bundle identifier just the two log folders are returned. With "a.b" and home
    // "/Users/me", the first one added is "/Users/me/Library/Caches/a.b".
    if (auto identifier = mac::Bundle::main().identifier()) {
        folders.push_back(mac::joined(home, "Library/Caches/" + *identifier));
        // Of the App Store edition, whichever this is.
        for (const char* folder : {"Caches", "Logs"})
            folders.push_back(mac::joined(home, "Library/Containers/" + *identifier + "/Data/Library/" + folder));
        folders.push_back(mac::joined(home, "Library/Application Support/" + *identifier));
    }
    return folders;
}

} // namespace norvale
