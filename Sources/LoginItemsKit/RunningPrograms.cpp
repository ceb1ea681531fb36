#include "RunningPrograms.h"

#include <Files/Path.h>
#include <Messages/CodeSignature.h>
#include <Services/Process.h>
#include <Services/RunningApplications.h>

namespace norvale {

RunningPrograms RunningPrograms::current() {
    RunningPrograms running;
    for (const pid_t pid : mac::ProcessList::allPIDs())
        if (auto path = mac::ProcessList::shownExecutablePath(pid)) running.paths.insert(std::move(*path));
    for (auto& app : mac::runningApplications())
        if (!app.executablePath.empty()) running.paths.insert(std::move(app.executablePath));
    return running;
}

bool RunningPrograms::isRunning(const std::string& program) const {
    const std::string path = mac::realPath(program).value_or(program);
    if (mac::extension(program) != "app") return paths.contains(path);
    const std::string folder = mac::joined(path, "Contents/MacOS/");
    const auto next = paths.lower_bound(folder);
    return next != paths.end() && next->starts_with(folder);
}

std::optional<std::string> developerName(const std::string& program) {
    const auto signature = mac::CodeSignature::read(program);
    return signature ? developerIn(signature->certificate) : std::nullopt;
}

std::optional<std::string> developerIn(const std::string& certificate) {
    // Developers test with these; they name a person, not who sells the program.
    if (certificate.starts_with("Apple Development") || certificate.starts_with("Mac Developer")) return std::nullopt;
    const std::size_t colon = certificate.find(": "), team = certificate.rfind(" (");
    if (colon == std::string::npos || team == std::string::npos || colon + 2 > team) return std::nullopt;
    return certificate.substr(colon + 2, team - colon - 2);
}

} // namespace norvale
