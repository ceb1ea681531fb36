#include "RunningApplications.h"

#include "Bundle.h"
#include "Process.h"

#include <Files/Path.h>

#include <map>
#include <unistd.h>

namespace mac {

namespace {

/// "/Applications/Mail.app" for "/Applications/Mail.app/Contents/MacOS/Mail".
std::optional<std::string> bundleOf(const std::string& executable) {
    std::string programs = parent(executable), contents = parent(programs), bundle = parent(contents);
    bool isApp =
        lastComponent(programs) == "MacOS" && lastComponent(contents) == "Contents" && extension(bundle) == "app";
    return isApp ? std::optional(bundle) : std::nullopt;
}

bool isOn(const Bundle& bundle, std::string_view key) {
    const PropertyList* value = bundle.info().find(key);
    return value && (value->boolean() == true || value->integer() == 1 || (value->string() && *value->string() == "1"));
}

RunningApplication application(pid_t pid, const std::string& executable, const std::string& path) {
    Bundle bundle(path);
    auto name = bundle.localizedInfoText("CFBundleDisplayName");
    if (!name) name = bundle.localizedInfoText("CFBundleName");
    return {.pid = pid,
            .bundleIdentifier = bundle.identifier(),
            .localizedName = name.value_or(withoutExtension(lastComponent(path))),
            .bundlePath = path,
            .executablePath = executable,
            .isRegular = !isOn(bundle, "LSUIElement") && !isOn(bundle, "LSBackgroundOnly")};
}

} // namespace

std::vector<RunningApplication> runningApplications() {
    struct Program {
        std::string executable, bundle;
    };
    std::map<pid_t, Program> programs;
    for (pid_t pid : ProcessList::allPIDs()) {
        if (ProcessList::userID(pid) != ::getuid()) continue;
        auto executable = ProcessList::executablePath(pid);
        if (auto bundle = executable ? bundleOf(*executable) : std::nullopt) programs[pid] = {*executable, *bundle};
    }

    std::vector<RunningApplication> applications;
    for (const auto& [pid, program] : programs) {
        auto starter = programs.find(ProcessList::parentPID(pid).value_or(0));
        bool isPartOfAnother = starter != programs.end() && starter->second.bundle == program.bundle;
        if (!isPartOfAnother) applications.push_back(application(pid, program.executable, program.bundle));
    }
    return applications;
}

} // namespace mac
