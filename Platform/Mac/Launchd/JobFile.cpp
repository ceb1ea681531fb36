/*
 * Reads a job's property list into a JobFile, or answers nothing if the file can't be read or
 * describes no usable job. The helpers fall back on a default where a value is missing. read()
 * settles the program first, from three possible keys, then what any job may ask for, and last
 * what only a job without a bundle may.
 */
#include "Job.h"

#include <Data/PropertyList.h>
#include <Files/AtomicWrite.h>

namespace mac::launchd {
namespace {

std::string text(const PropertyList& list, std::string_view key) { return list.text(key).value_or(""); }

bool isTrue(const PropertyList* value) { return value && value->boolean().value_or(false); }

std::chrono::seconds seconds(const PropertyList& list, std::string_view key, std::chrono::seconds usual) {
    const PropertyList* value = list.find(key);
    return value ? std::chrono::seconds(value->integer().value_or(usual.count())) : usual;
}

JobFile::KeepAlive keepAlive(const PropertyList& list) {
    const PropertyList* value = list.find("KeepAlive");
    if (!value || !value->dictionary()) return isTrue(value) ? JobFile::KeepAlive::always : JobFile::KeepAlive::no;
    // A dictionary matters only when its "SuccessfulExit" is false, which asks for a new start
    // after a failure; other conditions in it are passed over.
    const PropertyList* wantsSuccess = value->find("SuccessfulExit");
    return wantsSuccess && !isTrue(wantsSuccess) ? JobFile::KeepAlive::afterFailure : JobFile::KeepAlive::no;
}

} // namespace

std::optional<JobFile> JobFile::read(const std::string& path, const std::string& bundle) {
    auto bytes = readFile(path);
    if (!bytes) return std::nullopt;
    auto list = PropertyList::parse(*bytes);
    if (!list) return std::nullopt;

    JobFile job{.label = text(*list, "Label"), .program = text(*list, "Program")};
    if (const PropertyList* arguments = list->find("ProgramArguments"); arguments && arguments->array())
        for (const PropertyList& argument : *arguments->array())
            if (argument.string()) job.arguments.push_back(*argument.string());
    // With a bundle this wins over "Program": "/Applications/Example.app" and
    // "Contents/MacOS/helper" give "/Applications/Example.app/Contents/MacOS/helper".
    if (std::string inBundle = text(*list, "BundleProgram"); !inBundle.empty() && !bundle.empty())
        job.program = bundle + "/" + inBundle;
    // Program and arguments stand in for each other, so that neither is empty in the result.
    if (job.program.empty() && !job.arguments.empty()) job.program = job.arguments.front();
    if (job.label.empty() || job.label.contains('/') || job.program.empty()) return std::nullopt;
    if (job.arguments.empty()) job.arguments = {job.program};

    // Each name becomes the file name of a socket, so one with a slash, or "..", would lead out of
    // the folder.
    if (const PropertyList* services = list->find("MachServices"); services && services->dictionary())
        for (const auto& [name, value] : *services->dictionary())
            if (!name.empty() && !name.contains('/') && !name.starts_with('.')) job.services.push_back(name);
    job.startsAtLoad = isTrue(list->find("RunAtLoad"));
    // Within the class the plain name would mean the member.
    job.keepAlive = launchd::keepAlive(*list);
    job.throttle = seconds(*list, "ThrottleInterval", job.throttle);
    job.exitTime = seconds(*list, "ExitTimeOut", job.exitTime);
    // A bundle's files aren't signed. Whoever may change them must not choose what user 0 loads or where it writes.
    if (!bundle.empty()) return job;

    // For a bundle's job these stay empty, and Job then takes "/" as the folder, "/dev/null" for
    // the output and the domain's user.
    if (const PropertyList* variables = list->find("EnvironmentVariables"); variables && variables->dictionary())
        for (const auto& [name, value] : *variables->dictionary())
            if (value.string()) job.environment[name] = *value.string();
    job.workingFolder = text(*list, "WorkingDirectory");
    job.output = text(*list, "StandardOutPath");
    job.error = text(*list, "StandardErrorPath");
    job.userName = text(*list, "UserName");
    return job;
}

} // namespace mac::launchd
