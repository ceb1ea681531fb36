/*
 * Turns SIGTERM and SIGINT into an ordinary call from the event loop. The signal handler only adds
 * to an eventfd; a socket notifier sees it become readable and calls the given function outside
 * signal context.
 */
#include "EndSignals.h"

#include <array>
#include <csignal>

#include <sys/eventfd.h>
#include <unistd.h>

#include <QSocketNotifier>

#include <Files/Descriptor.h>

namespace mac {
namespace {

// File-wide, as a signal handler is given nothing but the signal's number.
int wakeUp = -1;

/// Nothing but a system call is allowed here.
void note(int) {
    // The interrupted code may be about to read `errno`, which `write` can change.
    int error = errno;
    std::uint64_t one = 1;
    [[maybe_unused]] auto written = ::write(wakeUp, &one, sizeof one);
    errno = error;
}

struct Watch {
    static constexpr std::array kinds{SIGTERM, SIGINT};

    std::function<void()> handler;
    // Must stand before `notifier`, which is built from its descriptor and destroyed first.
    Descriptor events{::eventfd(0, EFD_CLOEXEC | EFD_NONBLOCK)};
    QSocketNotifier notifier{events.get(), QSocketNotifier::Read};
    std::array<struct sigaction, kinds.size()> before{};

    explicit Watch(std::function<void()> given) : handler(std::move(given)) {
        wakeUp = events.get();
        QObject::connect(&notifier, &QSocketNotifier::activated, &notifier, [this] {
            std::uint64_t count = 0;
            // Reading resets the counter, so two signals before this point give a count of 2 but
            // one call.
            if (::read(events.get(), &count, sizeof count) > 0) handler();
        });
        struct sigaction action{};
        action.sa_handler = note;
        action.sa_flags = SA_RESTART;
        for (std::size_t i = 0; i < kinds.size(); ++i) {
            ::sigaction(kinds[i], nullptr, &before[i]);
            // A program that was started to outlive its terminal does.
            if (before[i].sa_handler != SIG_IGN) ::sigaction(kinds[i], &action, nullptr);
        }
    }
    ~Watch() {
        // The former actions return before `wakeUp` is cleared.
        for (std::size_t i = 0; i < kinds.size(); ++i)
            ::sigaction(kinds[i], &before[i], nullptr);
        wakeUp = -1;
    }
};

} // namespace

std::shared_ptr<void> onEndSignal(std::function<void()> handler) { return std::make_shared<Watch>(std::move(handler)); }

} // namespace mac
