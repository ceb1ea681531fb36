#pragma once

#include "FullDiskAccess.h"
#include "HomeAccessState.h"

#include <CoreKit/Edition.h>
#include <Services/FolderBookmark.h>
#include <Tasks/Observed.h>

#include <map>
#include <optional>
#include <set>
#include <string>
#include <vector>

namespace norvale {

struct FolderGrant;

/// Which folders the app may use: the folders that the user granted, and Full Disk Access.
///
/// Only the App Store edition needs folder grants; in the direct edition they read `notRequired`, volumes are always
/// accessible and no panel opens. One store lives as long as the app. Main thread only.
class AccessStore {
public:
    explicit AccessStore(Edition edition);

    const Edition edition;
    const std::string homeDirectory;
    const std::string applicationsDirectory;
    /// Where the Claude Code tool keeps its session files.
    const std::string claudeTempDirectory;

    HomeAccessState homeAccess() const { return home_.state; }
    HomeAccessState applicationsAccess() const { return applications_.state; }
    HomeAccessState claudeTempAccess() const { return claudeTemp_.state; }
    bool needsFolderGrants() const { return edition == Edition::appStore; }

    /// Takes up the grants of earlier runs. Once, after launch.
    void restore();
    /// Ends the use of every granted folder. At quit.
    void stopAccessing();

    /// Each asks the user for one folder.
    void grantHomeAccess();
    void grantApplicationsAccess();
    void grantClaudeTempAccess();

    void forgetHomeAccess();
    void forgetApplicationsAccess();

    /// For a volume, or a folder on one.
    bool hasVolumeAccess(const std::string& path);
    /// Asks the user; answers whether the volume can be used now.
    bool grantVolumeAccess(const std::string& path);
    void forgetVolumeAccess(const std::string& path);

    FullDiskAccessState fullDiskAccess() const { return fullDiskAccess_; }
    /// Looks again; the user may have changed it in System Settings. Logs the answer when it changed, or if asked to.
    void refreshFullDiskAccess(bool alwaysLogs = false);
    /// The folders that a scan of the user's files must leave out now.
    std::set<std::string> protectedPathsToSkip();
    /// What to tell the user about the folders that a scan has left out, if anything.
    std::optional<std::string> protectedFoldersNotice(const std::vector<std::string>& skippedPaths) const;
    void openFullDiskAccessSettings() const;

    void revealAppInFinder() const;

private:
    struct Access {
        mac::Observed<HomeAccessState> state;
        mac::FolderAccess folder;
    };

    FolderGrant homeGrant() const;
    FolderGrant applicationsGrant() const;
    FolderGrant claudeTempGrant() const;

    static void restore(Access& access, const FolderGrant& grant);
    bool ask(Access& access, const FolderGrant& grant) const;
    bool forget(Access& access, const FolderGrant& grant) const;

    Access home_, applications_, claudeTemp_;
    /// By the canonical path that was asked about.
    std::map<std::string, mac::FolderAccess> volumes_;
    mac::Observed<FullDiskAccessState> fullDiskAccess_ = FullDiskAccessState::unknown;
};

} // namespace norvale
