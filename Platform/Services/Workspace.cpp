#include "Workspace.h"

#include "Bundle.h"
#include "Process.h"
#include "RunningApplications.h"
#include "Spawn.h"

#include <Files/Covers.h>
#include <Files/Descriptor.h>
#include <Files/ErrorCodes.h>
#include <Files/Path.h>

#include <algorithm>
#include <fcntl.h>
#include <sys/wait.h>
#include <thread>

namespace mac {

namespace {

struct NoWorkspace : Workspace {
    bool reveal(const std::vector<std::string>&) override { return false; }
    bool openURL(const std::string&) override { return false; }
    bool openFile(const std::string&) override { return false; }
};

NoWorkspace none;
// Never null, so shared() can always give a reference. The workspace isn't owned here: whoever
// sets one has to keep it alive until it is replaced.
Workspace* current = &none;

/// The app lives on by itself; somebody has to hear of its end, or it stays in the list of processes.
int startApart(const std::string& program, const std::vector<std::string>& arguments) {
    if (hasCovers()) { // or it would be in this program's sandbox
        std::vector<std::string> words{"open", program};
        words.insert(words.end(), arguments.begin(), arguments.end());
        auto started = runProgram("/bin/launchctl", words);
        // The tool's status is passed on as if it were an errno, with 0 for success; ENOENT stands
        // for a tool that couldn't be run.
        return started ? started->status : ENOENT;
    }
    Descriptor nowhere(::open("/dev/null", O_WRONLY | O_CLOEXEC));
    pid_t pid = 0;
    int failure =
        spawn(pid, program, arguments, {.output = nowhere.get(), .error = nowhere.get(), .hasOwnSession = true});
    // The thread sleeps until the app ends, which may be long after this function has returned, so
    // it holds a copy of the process number.
    if (failure == 0) std::thread([pid] { ::waitpid(pid, nullptr, 0); }).detach();
    return failure;
}

} // namespace

std::expected<void, std::string> Workspace::startApplication(const std::string& bundlePath,
                                                             const std::vector<std::string>& arguments) {
    auto cannotOpen = [&](const std::string& reason) {
        auto name = withoutExtension(lastComponent(bundlePath));
        return std::unexpected("The application “" + name + "” can’t be opened: " + reason);
    };
    auto program = Bundle(uncovered(bundlePath)).executablePath();
    if (!program) return cannotOpen(errorText(ErrorCode::noSuchFile));
    // The bundle is read at its uncovered path, but the program is started by its covered one.
    if (int failure = startApart(covered(*program), arguments)) return cannotOpen(errorText(errorCode(failure)));
    return {};
}

std::expected<void, std::string> Workspace::openApplication(const std::string& bundlePath) {
    // Where people look for Safari there is a link.
    if (std::ranges::count(runningApplications(), realCoveredPath(bundlePath), &RunningApplication::bundlePath) > 0)
        return {};
    return startApplication(bundlePath);
}

std::expected<void, std::string> Workspace::openPage(const std::string&, const std::string& bundlePath) {
    return openApplication(bundlePath); // without windows there is nothing to show the page in
}

Workspace& Workspace::shared() { return *current; }
void Workspace::setShared(Workspace* workspace) { current = workspace ? workspace : &none; }

void openLoginItemsSettings() {
    Workspace::shared().openURL("x-apple.systempreferences:com.apple.LoginItems-Settings.extension");
}

} // namespace mac
