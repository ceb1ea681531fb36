#include "QuitRequest.h"

#include "Process.h"
#include "Users.h"

#include <Files/Descriptor.h>

#include <array>
#include <csignal>
#include <poll.h>
#include <sys/eventfd.h>
#include <sys/syscall.h>
#include <unistd.h>

namespace mac {
namespace {

bool hasItsNumber(const RunningApplication& application) {
    return ProcessList::startTime(application.pid) == application.startTime;
}

/// Speaks of this very process, also when its number has gone to another. Closed when the app has gone.
Descriptor processOf(const RunningApplication& application) {
    Descriptor process(static_cast<int>(::syscall(SYS_pidfd_open, application.pid, 0)));
    return hasItsNumber(application) ? std::move(process) : Descriptor();
}

/// Waits until one of the two has something to say, and answers whether the first has.
bool isFirst(const Descriptor& first, const Descriptor& second) {
    std::array events{pollfd{first.get(), POLLIN, 0}, pollfd{second.get(), POLLIN, 0}};
    while (::poll(events.data(), events.size(), -1) < 0 && errno == EINTR) {
    }
    return events[0].revents != 0;
}

bool hasEnded(const Descriptor& process) {
    pollfd end{process.get(), POLLIN, 0};
    return ::poll(&end, 1, 0) > 0;
}

} // namespace

bool isRunning(const RunningApplication& application) {
    auto process = processOf(application);
    return process.isOpen() ? !hasEnded(process) : hasItsNumber(application);
}

bool requestQuit(const RunningApplication& application) { return !isSandboxed() && quitByPerson(application); }

bool quitByPerson(const RunningApplication& application) {
    auto process = processOf(application);
    return process.isOpen() && ::syscall(SYS_pidfd_send_signal, process.get(), SIGTERM, nullptr, 0) == 0;
}

Task<bool> waitForEnd(RunningApplication application) {
    co_return co_await onWorker([&] {
        auto process = processOf(application);
        if (!process.isOpen()) return !hasItsNumber(application);
        Descriptor cancellation(::eventfd(0, EFD_CLOEXEC));
        CancelHandler handler([&] { ::eventfd_write(cancellation.get(), 1); });
        return isFirst(process, cancellation);
    });
}

} // namespace mac
