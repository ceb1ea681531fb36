/*
 * Turns launchd's property lists into jobs, and a folder of them into a sorted list. Each file is
 * read up to a size limit, and parsing tells whether it is a job, a placeholder or invalid; the
 * folder keeps the three apart, so that one bad file doesn't hide the others. The labels that
 * launchd was told not to start come separately, from its own override files.
 */
#include "LaunchdJob.h"

#include "MissingFile.h"

#include <Files/AtomicWrite.h>
#include <Files/ErrorCodes.h>
#include <Files/Listing.h>
#include <Files/Path.h>
#include <Files/PropertyListFile.h>
#include <LaunchdKit/LaunchdInfo.h>

#include <algorithm>
#include <unistd.h>

namespace norvale {

using mac::PropertyList;

namespace {

bool isTrue(const PropertyList* value) { return value && value->boolean().value_or(false); }

std::set<LaunchTrigger> triggersOf(const PropertyList& job) {
    const auto hasAny = [&](std::initializer_list<std::string_view> keys) {
        return std::ranges::any_of(keys, [&](std::string_view key) { return job.find(key); });
    };
    std::set<LaunchTrigger> triggers;
    // These two keys count only as the boolean true; a KeepAlive with a dictionary of conditions
    // adds no trigger here.
    if (isTrue(job.find("RunAtLoad")) || isTrue(job.find("KeepAlive"))) triggers.insert(LaunchTrigger::atLogin);
    if (hasAny({"StartInterval", "StartCalendarInterval"})) triggers.insert(LaunchTrigger::schedule);
    if (hasAny({"WatchPaths", "QueueDirectories", "StartOnMount"})) triggers.insert(LaunchTrigger::fileChange);
    if (hasAny({"MachServices", "Sockets", "LaunchEvents"})) triggers.insert(LaunchTrigger::onDemand);
    return triggers;
}

std::set<std::string> disabledLabels(const std::string& file) {
    std::set<std::string> labels;
    const PropertyList overrides = mac::readPropertyList(file);
    for (const auto& [label, isDisabled] : *overrides.dictionary())
        if (isTrue(&isDisabled)) labels.insert(label);
    return labels;
}

} // namespace

std::expected<LaunchdJob, LaunchdJob::Fault> LaunchdJob::parse(std::string_view bytes, const std::string& file,
                                                               const std::optional<std::string>& bundle) {
    const auto job = PropertyList::parse(bytes);
    if (!job || !job->dictionary()) return std::unexpected(Fault::invalid);
    const std::string label = job->text("Label").value_or("");
    LaunchdInfo info = LaunchdInfo::of(*job);
    // Such a file is a sound property list that describes no job, so it isn't reported as invalid.
    // Past this check the program is certain to be set, which the branch below relies on.
    if (label.empty() || !info.program) return std::unexpected(Fault::placeholder);

    const auto inBundle = job->text("BundleProgram");
    // BundleProgram is relative to the app: "Contents/MacOS/helper" in "/Applications/X.app"
    // becomes "/Applications/X.app/Contents/MacOS/helper". Any other program that isn't an
    // absolute path is dropped, but the job is kept.
    if (bundle && inBundle)
        info.program = mac::joined(*bundle, *inBundle);
    else if (!info.program->starts_with('/'))
        info.program = std::nullopt;
    return LaunchdJob{file, label, std::move(info.program), triggersOf(*job), std::move(info.associatedIdentifiers)};
}

std::expected<LaunchdJob, LaunchdJob::Fault> LaunchdJob::read(const std::string& file,
                                                              const std::optional<std::string>& bundle) {
    // 16 MiB, a bound on what a single file can make the scan load.
    constexpr std::size_t largest = 16 << 20;
    const auto bytes = mac::readFile(file, largest);
    return bytes ? parse(*bytes, file, bundle) : std::unexpected(Fault::invalid);
}

LaunchdFolder::Contents LaunchdFolder::read() const {
    Contents contents;
    auto names = mac::namesInFolder(url);
    if (!names) {
        // Only a certain yes counts as missing; a folder that can't be examined is reported as
        // unavailable. A missing one keeps the default status.
        if (isMissing(url) != true) contents.status = LoginSourceStatus::unavailable(mac::errorText(names.error()));
        return contents;
    }
    // Keeps jobs and invalid files in the same order from scan to scan.
    std::ranges::sort(*names);
    for (const std::string& name : *names) {
        if (mac::extension(name) != "plist") continue;
        const std::string file = mac::joined(url, name);
        auto job = LaunchdJob::read(file);
        if (job)
            contents.jobs.push_back(std::move(*job));
        else if (job.error() == LaunchdJob::Fault::placeholder)
            ++contents.placeholders;
        else
            contents.invalidFiles.push_back(file);
    }
    contents.status = LoginSourceStatus::read(contents.jobs.size());
    return contents;
}

DisabledJobs DisabledJobs::read() {
    // The user's file has the numeric user id in its name, as in "disabled.501.plist"; the one for
    // the whole Mac is "disabled.plist".
    const std::string start = "/private/var/db/com.apple.xpc.launchd/disabled.";
    return {disabledLabels(start + std::to_string(getuid()) + ".plist"), disabledLabels(start + "plist")};
}

} // namespace norvale
