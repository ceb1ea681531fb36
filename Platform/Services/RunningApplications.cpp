/*
 * Finds the open apps by going through the processes and keeping those of this user whose
 * executable lies in an app bundle. Both public functions first collect all these programs, since
 * only the whole map shows whether one was started by another of the same bundle. What is left is
 * described from the bundle's information. The list of processes is the uncovered one, so a
 * sandbox doesn't shorten it.
 */
#include "RunningApplications.h"

#include "Bundle.h"
#include "Process.h"

#include <Files/Path.h>
#include <Text/Compare.h>

#include <map>
#include <unistd.h>

namespace mac {

namespace {

/// "/Applications/Mail.app" for "/Applications/Mail.app/Contents/MacOS/Mail".
std::optional<std::string> bundleOf(const std::string& executable) {
    // Only the innermost bundle counts: for
    // "/Applications/A.app/Contents/Library/B.app/Contents/MacOS/B" it is B.app. A tool such as
    // "/usr/bin/tool" belongs to none.
    std::string programs = parent(executable), contents = parent(programs), bundle = parent(contents);
    bool isApp = lastComponent(programs) == "MacOS" && lastComponent(contents) == "Contents" &&
                 equalIgnoringCase(extension(bundle), "app");
    return isApp ? std::optional(bundle) : std::nullopt;
}

bool isOn(const Bundle& bundle, std::string_view key) {
    const PropertyList* value = bundle.info().find(key);
    // The value may be written as true, as the number 1 or as the text "1". A missing key counts
    // as off.
    return value && (value->boolean() == true || value->integer() == 1 || (value->string() && *value->string() == "1"));
}

struct Program {
    std::string executable, bundle;
    std::chrono::milliseconds startTime;
};

/// The user's programs that lie in an app.
std::map<pid_t, Program> programsOfApps() {
    std::map<pid_t, Program> programs;
    for (pid_t pid : ProcessList::uncoveredPIDs()) {
        // A process that has gone in the meantime has no user, which differs from this one too, so
        // it is skipped.
        if (ProcessList::userID(pid) != ::getuid()) continue;
        // Asked first: should the number go to another program now, the two don't fit, and nobody quits the wrong one.
        auto startTime = ProcessList::startTime(pid);
        auto executable = ProcessList::executablePath(pid);
        if (auto bundle = startTime && executable ? bundleOf(*executable) : std::nullopt)
            programs[pid] = {*executable, *bundle, *startTime};
    }
    return programs;
}

// The pid must be a key of the map. If process 50 has started 51 from the same bundle, 51 is left
// out. An unknown parent becomes 0, which is never in the map, so such a program counts as an app
// of its own.
bool isPartOfAnother(pid_t pid, const std::map<pid_t, Program>& programs) {
    auto starter = programs.find(ProcessList::parentPID(pid).value_or(0));
    return starter != programs.end() && starter->second.bundle == programs.at(pid).bundle;
}

RunningApplication application(pid_t pid, const Program& program) {
    Bundle bundle(program.bundle);
    // The name for display goes first, then the short one, and at last the folder's name: "Mail"
    // for "Mail.app".
    auto name = bundle.localizedInfoText("CFBundleDisplayName");
    if (!name) name = bundle.localizedInfoText("CFBundleName");
    return {.pid = pid,
            .bundleIdentifier = bundle.identifier(),
            .localizedName = name.value_or(withoutExtension(lastComponent(program.bundle))),
            .bundlePath = program.bundle,
            .executablePath = program.executable,
            .isRegular = !isOn(bundle, "LSUIElement") && !isOn(bundle, "LSBackgroundOnly"),
            .startTime = program.startTime};
}

} // namespace

std::vector<RunningApplication> runningApplications() {
    auto programs = programsOfApps();
    std::vector<RunningApplication> applications;
    for (const auto& [pid, program] : programs)
        if (!isPartOfAnother(pid, programs)) applications.push_back(application(pid, program));
    return applications;
}

std::optional<RunningApplication> runningApplication(pid_t pid) {
    auto programs = programsOfApps();
    auto found = programs.find(pid);
    if (found == programs.end() || isPartOfAnother(pid, programs)) return {};
    return application(pid, found->second);
}

} // namespace mac
