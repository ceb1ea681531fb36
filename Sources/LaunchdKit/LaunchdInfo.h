#pragma once

#include <Data/PropertyList.h>

#include <optional>
#include <string>
#include <vector>

namespace norvale {

/// Whose a launchd job is, as its file says.
struct LaunchdInfo {
    /// What the job runs: a full path, the bare name of a tool, or a path inside the app that carries the job.
    std::optional<std::string> program;
    /// The apps that the job belongs to.
    std::vector<std::string> associatedIdentifiers;

    static LaunchdInfo of(const mac::PropertyList& job);
    /// Empty for a file that is no job's property list.
    static LaunchdInfo read(const std::string& file);

    bool operator==(const LaunchdInfo&) const = default;
};

} // namespace norvale
