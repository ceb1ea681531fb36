#pragma once

#include "LaunchdControlling.h"

#include <CoreKit/Log.h>

#include <string>
#include <vector>

namespace norvale {

/// launchd, through the system's tool /bin/launchctl. Any thread; the calls block until the tool has ended.
class Launchctl : public LaunchdControlling {
public:
    struct Run {
        /// -1 when the tool could not be started.
        int status = -1;
        std::string output;
        /// The first line of what the tool complained about.
        std::string error;
    };

    /// Failures are reported on the caller's channel.
    explicit Launchctl(LogChannel log) : log_(log) {}

    /// One run, for what has no function of its own: `run({"enable", "gui/501/org.example.agent"})`.
    Run run(const std::vector<std::string>& arguments, bool logsFailure = true) const;

    LaunchdQuery query(const std::string& label, LaunchdDomain domain) override;
    std::optional<std::string> bootout(const std::string& label, LaunchdDomain domain) override;
    std::optional<std::string> bootstrap(const std::string& plist, LaunchdDomain domain) override;

private:
    LogChannel log_;
};

} // namespace norvale
