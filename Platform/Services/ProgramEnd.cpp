/*
 * Turns two events of the system into calls of a handler, each awaited by a detached thread that
 * owns its copy of the handler. The one for SIGTERM goes on waiting after each call, the one for a
 * file calls once and ends.
 */
#include "ProgramEnd.h"

#include <Files/Attributes.h>
#include <Files/ErrorCodes.h>

#include <array>
#include <csignal>
#include <sys/inotify.h>
#include <thread>

namespace mac {

void onTerminationRequest(std::function<void()> handler) {
    sigset_t termination;
    sigemptyset(&termination);
    sigaddset(&termination, SIGTERM);
    // Threads inherit this mask. One started earlier would still take the signal in the default
    // way and end the program.
    pthread_sigmask(SIG_BLOCK, &termination, nullptr);
    std::thread([termination, handler = std::move(handler)] {
        int signal = 0;
        while (sigwait(&termination, &signal) == 0)
            handler();
    }).detach();
}

std::expected<void, int> onFileGone(const std::string& path, std::function<void()> handler) {
    auto file = fileStatus(path);
    if (!file) return std::unexpected(file.error());
    Descriptor events(inotify_init1(IN_CLOEXEC));
    // A file that is still in use only loses its name, which counts as a change of its attributes.
    if (inotify_add_watch(events.get(), path.c_str(), IN_ATTRIB | IN_MOVE_SELF | IN_DELETE_SELF) < 0)
        return std::unexpected(errorCode());
    std::thread([path, file = *file, events = std::move(events), handler = std::move(handler)] {
        auto isThere = [&] {
            auto now = fileStatus(path);
            return now && now->device == file.device && now->fileID == file.fileID;
        };
        std::array<char, 4096> buffer;
        // Looked at before the first read: a file replaced before the watch was in place would
        // cause no event.
        while (isThere())
            if (read(events.get(), buffer.data(), buffer.size()) < 0 && errno != EINTR) return;
        handler();
    }).detach();
    return {};
}

} // namespace mac
