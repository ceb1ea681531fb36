/*
 * Runs launchctl and turns its exit status and output into answers about jobs. The other calls go
 * through run, which repairs the text, shortens the error and logs failures unless told not to.
 * query tells its three answers apart by the status, while bootout and bootstrap turn any status
 * but 0 into a text.
 */
#include "Launchctl.h"

#include <Data/Utf8.h>
#include <Services/Process.h>
#include <Text/Characters.h>

#include <fmt/format.h>
#include <fmt/ranges.h>

namespace norvale {

namespace {

/// What launchctl answers when no such job is loaded.
constexpr int noSuchJob = 113;

// Skips leading line breaks and cuts at the next one, so "\n\nBusy\nmore" gives "Busy". Without a
// next one, the length is large enough to take the rest.
std::string firstLine(std::string_view text) {
    auto start = text.find_first_not_of('\n');
    if (start == std::string_view::npos) return {};
    return mac::trimmed(text.substr(start, text.find('\n', start) - start));
}

std::string service(const std::string& label, LaunchdDomain domain) { return domain.target() + "/" + label; }

// Status 5 with the error "busy" gives "launchctl exit 5: busy"; without an error, the colon goes
// too.
std::optional<std::string> failure(const Launchctl::Run& run) {
    if (run.status == 0) return {};
    return fmt::format("launchctl exit {}{}{}", run.status, run.error.empty() ? "" : ": ", run.error);
}

} // namespace

Launchctl::Run Launchctl::run(const std::vector<std::string>& arguments, bool logsFailure) const {
    auto ended = mac::runProgram("/bin/launchctl", arguments);
    if (!ended) {
        log_.error("launchctl could not start: " + ended.error());
        return {.status = -1, .output = {}, .error = ended.error()};
    }
    Run run{ended->status, mac::repairText(ended->output), firstLine(mac::repairText(ended->error))};
    if (run.status != 0 && logsFailure)
        log_.error(fmt::format("launchctl {} exit={} {}", fmt::join(arguments, " "), run.status, run.error));
    return run;
}

LaunchdQuery Launchctl::query(const std::string& label, LaunchdDomain domain) {
    // A job that isn't loaded also ends with a failure status, so run stays silent and the other
    // failures are logged below.
    auto run = this->run({"print", service(label, domain)}, false);
    if (run.status == 0) return LaunchdQuery::loaded(LaunchdJobStatus::parsePrint(run.output));
    if (run.status == noSuchJob) return LaunchdQuery::notLoaded();
    log_.error(fmt::format("launchctl print {} exit={} {}", service(label, domain), run.status, run.error));
    // Covers -1 as well: a question that failed must not pass for a job that isn't loaded.
    return LaunchdQuery::unknown(fmt::format("launchctl exit {}", run.status));
}

std::optional<std::string> Launchctl::bootout(const std::string& label, LaunchdDomain domain) {
    return failure(run({"bootout", service(label, domain)}));
}

std::optional<std::string> Launchctl::bootstrap(const std::string& plist, LaunchdDomain domain) {
    return failure(run({"bootstrap", domain.target(), plist}));
}

} // namespace norvale
