#include "VolumeChanges.h"

#include <Files/Descriptor.h>
#include <Tasks/MainQueue.h>

#include <cerrno>
#include <fcntl.h>
#include <poll.h>
#include <thread>
#include <vector>

namespace mac {

namespace {

using Handler = std::function<void()>;

std::vector<std::weak_ptr<Handler>>& handlers() {
    static std::vector<std::weak_ptr<Handler>> all;
    return all;
}

void tellAll() {
    std::erase_if(handlers(), [](auto& handler) { return handler.expired(); });
    for (const auto& weak : std::vector(handlers()))
        if (auto handler = weak.lock()) (*handler)();
}

/// The kernel marks its table of mounts as urgent to read after each change.
void watch(const Descriptor& table) {
    pollfd change{.fd = table.get(), .events = POLLPRI};
    while (table.isOpen() && (::poll(&change, 1, -1) > 0 || errno == EINTR))
        MainQueue::post(tellAll);
}

} // namespace

std::shared_ptr<void> observeVolumes(std::function<void()> changed) {
    // Opened here, as only later changes count.
    static bool isWatching = [] {
        std::thread(watch, Descriptor(::open("/proc/self/mountinfo", O_RDONLY | O_CLOEXEC))).detach();
        return true;
    }();
    (void)isWatching;
    auto handler = std::make_shared<Handler>(std::move(changed));
    handlers().push_back(handler);
    return handler;
}

} // namespace mac
