#pragma once

#include "LoginItemsScan.h"

#include <Data/PropertyList.h>

#include <expected>
#include <string>
#include <string_view>
#include <vector>

namespace norvale {

/// A program that launchd starts, as its job file describes it.
struct LaunchdJob {
    std::string file, label;
    std::optional<std::string> program; ///< its path, where the file tells it
    std::set<LaunchTrigger> triggers;
    std::vector<std::string> associatedBundleIdentifiers; ///< of the apps that the job belongs to

    /// Why a file gives no job: it describes none, or it isn't a property list at all.
    enum class Fault { placeholder, invalid };
    /// The bundle is the app that carries the file, if one does.
    static std::expected<LaunchdJob, Fault> parse(std::string_view bytes, const std::string& file,
                                                  const std::optional<std::string>& bundle = std::nullopt);

    /// The same for a file, which anyone may have made. One that can't be read is invalid.
    static std::expected<LaunchdJob, Fault> read(const std::string& file,
                                                 const std::optional<std::string>& bundle = std::nullopt);

    bool operator==(const LaunchdJob&) const = default;
};

/// One of the folders from which launchd takes its jobs.
struct LaunchdFolder {
    LoginItemKind kind;
    std::string url;

    struct Contents {
        std::vector<LaunchdJob> jobs; ///< in the order of their paths
        std::size_t placeholders = 0;
        std::vector<std::string> invalidFiles;
        LoginSourceStatus status;
    };
    /// A missing folder counts as an empty one.
    Contents read() const;
};

/// The labels of the jobs that launchd was told not to start.
struct DisabledJobs {
    std::set<std::string> agents, daemons; ///< for the current user, for the whole Mac

    static DisabledJobs read();
    bool operator==(const DisabledJobs&) const = default;
};

} // namespace norvale
