#include "RootMaintenance.h"

#include <CoreKit/LogFormat.h>
#include <Files/ErrorCodes.h>
#include <HelperProtocol/Log.h>
#include <MaintenanceKit/CommandLineTool.h>
#include <MaintenanceKit/LocalSnapshots.h>
#include <MaintenanceKit/SpotlightVolume.h>
#include <SafeDelete/SafeDeleter.h>
#include <Services/Process.h>
#include <Tasks/ContinuousClock.h>
#include <Text/Lists.h>

#include <algorithm>
#include <charconv>
#include <csignal>
#include <fmt/format.h>

namespace norvale {
namespace {

using Problem = std::optional<std::string>;
constexpr const char* dataVolume = "/System/Volumes/Data";

std::string asOneLine(const std::string& output) { return mac::joinedTexts(mac::filledLines(output), " | "); }

Problem runTool(const std::string& path, const std::vector<std::string>& arguments) {
    auto output = CommandLineTool::run(path, arguments);
    if (!output) return output.error();
    if (output->status == 0) return std::nullopt;
    return output->text.empty() ? fmt::format("exit status {}", output->status) : output->text;
}

Problem signalProcesses(int signal, const std::string& program) {
    std::vector<std::string> pids, errors;
    for (pid_t pid : mac::ProcessList::allPIDs()) {
        if (mac::ProcessList::executablePath(pid) != program) continue;
        pids.push_back(std::to_string(pid));
        if (kill(pid, signal) != 0 && errno != ESRCH)
            errors.push_back(fmt::format("pid {}: {}", pid, mac::errorText(mac::errorCode())));
    }
    if (pids.empty()) return "not running";
    Log::helper.info(fmt::format("Maintenance signal {}: {} pids=[{}] errors={}", signal, program,
                                 mac::joinedTexts(pids, ", "), errors.size()));
    return errors.empty() ? std::nullopt : Problem(mac::joinedTexts(errors, ", "));
}

Problem verifyVolume(const std::string& path) {
    auto start = mac::ContinuousClock::now();
    auto output = CommandLineTool::run("/usr/sbin/diskutil", {"verifyVolume", path});
    if (!output) return "The check could not start: " + output.error();
    std::chrono::duration<double> elapsed = mac::ContinuousClock::now() - start;
    Log::helper.info(fmt::format("verifyVolume {}: status={} duration={} seconds output={}", path, output->status,
                                 elapsed.count(), asOneLine(output->text)));
    return RootMaintenance::verifyVolumeProblem(output->status, output->text);
}

Problem reindexSpotlight(const std::string& path) {
    auto output = CommandLineTool::run("/usr/bin/mdutil", {"-E", path});
    if (!output) return output.error();
    Log::helper.info(fmt::format("mdutil -E {}: status={} output={}", path, output->status, asOneLine(output->text)));
    if (output->status == 0 && !output->text.contains("Error")) return std::nullopt;
    return asOneLine(output->text);
}

std::vector<MaintenanceStep> rebuildSpotlight(const Problem& volumePath) {
    auto volumes = SpotlightVolume::list();
    if (!volumes || !volumePath || std::ranges::find(*volumes, SpotlightVolume{*volumePath}) == volumes->end())
        return {{"Spotlight", "This disk is not connected or Spotlight is off for it."}};
    std::vector<MaintenanceStep> steps;
    for (const std::string& path : SpotlightVolume::indexPaths(*volumePath))
        steps.push_back({path, reindexSpotlight(path)});
    return steps;
}

std::string datesText(const std::vector<mac::Date>& dates) {
    std::vector<std::string> texts;
    for (mac::Date date : dates)
        texts.push_back(LogTimestamp::string(date));
    return "[" + mac::joinedTexts(texts, ", ") + "]";
}

Problem deleteLocalSnapshots() {
    auto isBackingUp = LocalSnapshots::isBackingUp();
    if (!isBackingUp) return "Could not check whether Time Machine is backing up. Nothing was deleted.";
    if (*isBackingUp) return "Time Machine is backing up. Try again when the backup is finished.";

    auto before = LocalSnapshots::list();
    if (!before) return before.error();
    auto freeBefore = SafeDeleter::freeBytes(dataVolume);
    auto output = CommandLineTool::run("/usr/bin/tmutil", {"deletelocalsnapshots", "/"});
    if (!output) return output.error();
    auto after = LocalSnapshots::list();
    if (!after) return after.error();
    Log::helper.info(
        fmt::format("deletelocalsnapshots: status={} before={} after={} freeBefore={} freeAfter={} output={}",
                    output->status, datesText(*before), datesText(*after), freeBefore.value_or(-1),
                    SafeDeleter::freeBytes(dataVolume).value_or(-1), asOneLine(output->text)));
    if (after->empty()) return std::nullopt;
    return fmt::format("{} of {} snapshots could not be deleted.", after->size(), before->size());
}

std::vector<MaintenanceStep> stepsOf(const MaintenanceRequest& request) {
    switch (request.task) {
    case MaintenanceTask::flushDNS:
        return {{"Flush directory cache", runTool("/usr/bin/dscacheutil", {"-flushcache"})},
                {"Flush DNS cache", signalProcesses(SIGHUP, "/usr/sbin/mDNSResponder")}};
    case MaintenanceTask::checkStartupDisk:
        return {{"System volume", verifyVolume("/")}, {"Data volume", verifyVolume(dataVolume)}};
    case MaintenanceTask::rebuildSpotlight: return rebuildSpotlight(request.volumePath);
    case MaintenanceTask::deleteSnapshots: return {{"Local snapshots", deleteLocalSnapshots()}};
    case MaintenanceTask::refreshIcons: break;
    }
    return {{"Helper", "this task does not need the helper"}};
}

} // namespace

std::optional<std::string> RootMaintenance::verifyVolumeProblem(int status, const std::string& output) {
    constexpr std::string_view mark = "File system check exit code is ";
    for (auto at = output.find(mark); at != output.npos; at = output.find(mark, at + mark.size())) {
        long long code = 0;
        std::from_chars(output.data() + at + mark.size(), output.data() + output.size(), code);
        if (code > 0)
            return fmt::format("Problems were found (code {}). Start your Mac in macOS Recovery and run First Aid in "
                               "Disk Utility.",
                               code);
    }
    if (status == 0) return std::nullopt;
    auto lines = mac::filledLines(output);
    return "The check could not be completed: " +
           (lines.empty() ? fmt::format("exit status {}", status) : lines.back());
}

MaintenanceReport RootMaintenance::run(const MaintenanceRequest& request) {
    auto description = request.logDescription();
    Log::helper.info("Maintenance start: " + description);
    MaintenanceReport report{stepsOf(request)};
    if (report.succeeded())
        Log::helper.info(fmt::format("Maintenance done: {} ({})", description, report.summary()));
    else
        Log::helper.error(fmt::format("Maintenance failed: {} ({})", description, report.summary()));
    return report;
}

} // namespace norvale
