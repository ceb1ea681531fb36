/*
 * Accepts connections on a listening socket and serves each one in the background, handing its
 * requests to a handler one at a time. `resume` starts the accept loop. Each accepted connection
 * then learns its peer, is counted against that user, passes the handshake and reads requests
 * until one is refused or the peer goes. The loop and the connections share one State, whose mutex
 * guards the stop flag, the counts and the set of open channels. The destructor wakes the loop
 * through an eventfd, closes the channels and waits until the count of running work is zero.
 */
#include "MessageListener.h"

#include "Background.h"
#include "Handshake.h"

#include <atomic>
#include <condition_variable>
#include <cstdlib>
#include <fcntl.h>
#include <map>
#include <poll.h>
#include <set>
#include <sstream>
#include <sys/eventfd.h>
#include <sys/socket.h>
#include <thread>

namespace mac {
namespace {

/// Room for a request with a hundred thousand items.
constexpr size_t largestRequest = 100'000'000;
/// One user can't take up all of the service.
constexpr int mostConnectionsOfUser = 16;

std::optional<int> numberIn(const char* variable) {
    const char* text = std::getenv(variable);
    return text ? std::optional(std::atoi(text)) : std::nullopt;
}

} // namespace

struct MessageListener::State : std::enable_shared_from_this<State> {
    State(Descriptor listening, std::string text, Accept handler) :
        socket(std::move(listening)), requirement(text), accept(std::move(handler)) {}

    const Descriptor socket;
    const Descriptor stop{eventfd(0, EFD_CLOEXEC)};
    const CodeRequirement requirement;
    const Accept accept;

    std::mutex mutex;
    std::condition_variable hasEnded;
    bool isStopped = false;
    int threads = 0;
    std::set<std::shared_ptr<Channel>> channels;
    std::map<uid_t, int> connectionsOfUser;

    template <class Work>
    void run(Work work) {
        std::lock_guard lock(mutex);
        ++threads;
        // The work holds the State itself. Once the count is zero the destructor may return and
        // drop its share, while this thread still has to notify and unlock the mutex.
        inBackground([state = shared_from_this(), work = std::move(work)] {
            work();
            std::lock_guard end(state->mutex);
            --state->threads;
            state->hasEnded.notify_all();
        });
    }

    void acceptAll() {
        for (;;) {
            pollfd waiting[2] = {{socket.get(), POLLIN, 0}, {stop.get(), POLLIN, 0}};
            if (poll(waiting, 2, -1) < 0) continue;
            // Nobody reads the eventfd, so it stays readable once written, and a stop can't be
            // missed. It goes before a connection that waits at the same time.
            if (waiting[1].revents) return;
            Descriptor accepted(accept4(socket.get(), nullptr, nullptr, SOCK_CLOEXEC));
            if (!accepted.isOpen()) {
                // The connection that couldn't be accepted may still be queued, and poll would
                // then return at once. The pause keeps the loop from spinning.
                std::this_thread::sleep_for(std::chrono::milliseconds(50)); // out of descriptors, most likely
                continue;
            }
            run([this, channel = std::make_shared<Channel>(std::move(accepted))] {
                auto opener = channel->opener();
                if (!opener || !add(channel, opener->user)) return;
                serve(channel);
                remove(channel, opener->user);
            });
        }
    }

    bool add(const std::shared_ptr<Channel>& channel, uid_t user) {
        std::lock_guard lock(mutex);
        // The destructor sets the flag and closes the channels under the same lock: a channel is
        // either in the set by then or turned away here. A user with 16 connections gets no 17th.
        if (isStopped || connectionsOfUser[user] >= mostConnectionsOfUser) return false;
        ++connectionsOfUser[user];
        channels.insert(channel);
        return true;
    }

    void remove(const std::shared_ptr<Channel>& channel, uid_t user) {
        std::lock_guard lock(mutex);
        channels.erase(channel);
        if (--connectionsOfUser[user] == 0) connectionsOfUser.erase(user);
    }

    void serve(const std::shared_ptr<Channel>& channel) const {
        auto caller = handshake::admit(*channel, requirement);
        if (!caller) return;
        auto handler = accept(caller->sender);
        while (auto received = channel->receive(largestRequest)) {
            // A process can start another program after the handshake, or pass its socket on, so
            // both are checked again for each message.
            if (received->sender != caller->sender || !caller->stillRunsWhatWasChecked()) break;
            auto message = Message::decode(received->bytes);
            received.reset();
            if (!message || message->kind != Message::Kind::request) break;
            // Copies of the reply share the flag, so the first call through any copy wins. A
            // message with id 0 gets no reply at all.
            auto reply = [channel, id = message->id,
                          isFirst = std::make_shared<std::atomic<bool>>(true)](MessageValues values) {
                if (id == 0 || !isFirst->exchange(false)) return;
                channel->send(Message{.kind = Message::Kind::reply, .id = id, .values = std::move(values)}.encode());
            };
            if (!handler->receive(message->selector, std::move(message->values), std::move(reply))) break;
        }
        channel->close();
        handler->connectionClosed();
    }
};

// Follows systemd's convention: descriptors count up from 3, and their names stand in the same
// order, parted by colons. With the names "a:b" and a count of 2, service "b" gets descriptor 4.
// Without a LISTEN_PID that is this process, the variables are meant for another one.
std::optional<Descriptor> MessageListener::handedOver(const std::string& service) {
    constexpr int first = 3;
    if (numberIn("LISTEN_PID") != getpid()) return std::nullopt;
    std::istringstream names(std::getenv("LISTEN_FDNAMES") ? std::getenv("LISTEN_FDNAMES") : "");
    int count = numberIn("LISTEN_FDS").value_or(0);
    std::string name;
    for (int i = 0; i < count && std::getline(names, name, ':'); ++i) {
        if (name != service) continue;
        fcntl(first + i, F_SETFD, FD_CLOEXEC);
        return Descriptor(first + i);
    }
    return std::nullopt;
}

MessageListener::MessageListener(Descriptor socket, std::string requirement, Accept accept) :
    state_(std::make_shared<State>(std::move(socket), std::move(requirement), std::move(accept))) {}

MessageListener::~MessageListener() {
    eventfd_write(state_->stop.get(), 1);
    std::unique_lock lock(state_->mutex);
    state_->isStopped = true;
    for (const auto& channel : state_->channels)
        channel->close();
    // Waiting releases the mutex, which the connections need to remove themselves and to count
    // down. The accept loop counts as well, so zero also means that no new work can start.
    state_->hasEnded.wait(lock, [&] { return state_->threads == 0; });
}

void MessageListener::resume() {
    state_->run([state = state_.get()] { state->acceptAll(); });
}

} // namespace mac
