#pragma once

#include "LaunchdDomain.h"

#include <optional>
#include <string>
#include <string_view>
#include <sys/types.h>
#include <utility>

namespace norvale {

/// What is used of launchctl's description of a loaded job.
struct LaunchdJobStatus {
    /// The property list that the job was loaded from.
    std::optional<std::string> path;
    /// The app that registered the job.
    std::optional<std::string> parentBundleIdentifier;
    /// Present while the job runs.
    std::optional<pid_t> pid;

    static LaunchdJobStatus parsePrint(std::string_view text);

    bool operator==(const LaunchdJobStatus&) const = default;
};

/// What a question about a job found.
struct LaunchdQuery {
    enum class Kind { loaded, unknown, notLoaded };

    Kind kind = Kind::notLoaded;
    /// Of a loaded job.
    LaunchdJobStatus status;
    /// Why the state can't be told.
    std::string reason;

    static LaunchdQuery loaded(LaunchdJobStatus status) { return {Kind::loaded, std::move(status), {}}; }
    static LaunchdQuery unknown(std::string reason) { return {Kind::unknown, {}, std::move(reason)}; }
    static LaunchdQuery notLoaded() { return {}; }

    bool operator==(const LaunchdQuery&) const = default;
};

/// Asks launchd about jobs, unloads and loads them. The calls block; an error is a text, absent on success.
class LaunchdControlling {
public:
    virtual ~LaunchdControlling() = default;
    virtual LaunchdQuery query(const std::string& label, LaunchdDomain domain) = 0;
    virtual std::optional<std::string> bootout(const std::string& label, LaunchdDomain domain) = 0;
    virtual std::optional<std::string> bootstrap(const std::string& plist, LaunchdDomain domain) = 0;
};

} // namespace norvale
