/*
 * Sends requests to a service and hands replies to the handlers that wait for them. `resume`
 * starts `serve` in the background, which connects, runs the handshake, sends what has queued up
 * and then reads replies until the connection ends. Replies are matched to requests by id in
 * `pending`, under one mutex that is released before handlers are called. The state goes from
 * opening to open to ended, or straight to ended, and doesn't return.
 */
#include "MessageConnection.h"

#include "Background.h"
#include "Handshake.h"
#include "ServiceSocket.h"

#include <deque>
#include <future>
#include <map>
#include <sys/socket.h>

namespace mac {
namespace {

constexpr size_t largestReply = 512 << 20;

struct Pending {
    MessageConnection::ReplyHandler reply;
    MessageConnection::ErrorHandler error;
};

} // namespace

ServiceAddress ServiceAddress::system(std::string name) {
    std::string socket = "/private/var/run/services/system/" + name;
    return {.name = std::move(name), .socket = std::move(socket), .isSystem = true};
}

// Shared, so that `serve` can finish its work in the background after the `MessageConnection` is
// gone.
struct MessageConnection::State : std::enable_shared_from_this<State> {
    enum class Phase { opening, open, ended };

    State(ServiceAddress address, std::string text) : service(std::move(address)), requirement(text) {}

    const ServiceAddress service;
    const CodeRequirement requirement;
    std::function<void()> interrupted, invalidated;

    std::mutex mutex;
    Phase phase = Phase::opening;
    MessageError whyClosed; ///< for messages that come later: why it never opened
    std::shared_ptr<Channel> channel;
    std::deque<std::string> unsent;
    std::map<std::uint64_t, Pending> pending;
    std::uint64_t lastID = 0;

    void serve() {
        auto opened = std::make_shared<Channel>(connectToSocket(service.socket, SOCK_STREAM));
        {
            std::lock_guard lock(mutex);
            // `invalidate` may have come while connecting. Storing the channel under the same lock
            // lets a later `end` shut it down and wake the reader.
            if (phase == Phase::ended) return;
            channel = opened;
        }
        switch (handshake::greet(*opened, requirement, service.isSystem)) {
        case handshake::Greeting::refused: return end({.code = MessageError::requirementNotMet}, invalidated);
        case handshake::Greeting::none: return end({.code = MessageError::invalid}, invalidated);
        case handshake::Greeting::accepted: break;
        }
        sendUnsent(*opened);
        while (auto received = opened->receive(largestReply)) {
            auto message = Message::decode(received->bytes);
            if (!message || message->kind != Message::Kind::reply) break;
            if (auto request = take(message->id); request.reply) request.reply(std::move(message->values));
        }
        end({.code = MessageError::interrupted}, interrupted);
    }

    void sendUnsent(Channel& opened) {
        std::unique_lock lock(mutex);
        while (!unsent.empty()) {
            auto bytes = std::move(unsent.front());
            unsent.pop_front();
            // Unlocked during sending, as that can block for long. The phase is still opening, so
            // messages that come meanwhile join the end of the queue and can't overtake those
            // before them.
            lock.unlock();
            opened.send(bytes);
            lock.lock();
        }
        if (phase == Phase::opening) phase = Phase::open;
    }

    void send(Message message, Pending handlers) {
        std::unique_lock lock(mutex);
        if (phase == Phase::ended) {
            lock.unlock();
            if (handlers.error) handlers.error(whyClosed);
            return;
        }
        if (handlers.reply) {
            // IDs start at 1, since 0 means that no reply is wanted. The handlers are stored
            // before sending, or a quick reply could find none.
            message.id = ++lastID;
            pending.emplace(message.id, std::move(handlers));
        }
        if (phase == Phase::opening) return unsent.push_back(message.encode());
        auto opened = channel;
        lock.unlock();
        // When this fails the connection has ended, and whoever reads from it tells those who wait.
        opened->send(message.encode());
    }

    Pending take(std::uint64_t id) {
        std::lock_guard lock(mutex);
        // An entry leaves the map either here or in `end`, both under the lock, so its handlers
        // can't be called from both.
        auto found = pending.extract(id);
        return found ? std::move(found.mapped()) : Pending();
    }

    void end(const MessageError& error, const std::function<void()>& handler) {
        std::unique_lock lock(mutex);
        if (phase == Phase::ended) return;
        // Only a connection that didn't open keeps its reason; after one that was open, later
        // messages get the default code 4099.
        if (phase == Phase::opening) whyClosed = error;
        phase = Phase::ended;
        // Moved out under the lock and called without it, so that a handler may send again without
        // blocking on the mutex.
        auto unanswered = std::exchange(pending, {});
        unsent.clear();
        if (channel) channel->close();
        lock.unlock();
        for (auto& [id, request] : unanswered)
            request.error(error);
        if (handler) handler();
    }
};

MessageConnection::MessageConnection(ServiceAddress service, std::string requirement) :
    state_(std::make_shared<State>(std::move(service), std::move(requirement))) {}

MessageConnection::~MessageConnection() { invalidate(); }

void MessageConnection::setInterruptionHandler(std::function<void()> handler) {
    state_->interrupted = std::move(handler);
}
void MessageConnection::setInvalidationHandler(std::function<void()> handler) {
    state_->invalidated = std::move(handler);
}

void MessageConnection::resume() {
    inBackground([state = state_] { state->serve(); });
}

void MessageConnection::send(std::string selector, MessageValues values, ReplyHandler reply, ErrorHandler error) {
    state_->send({.selector = std::move(selector), .values = std::move(values)}, {std::move(reply), std::move(error)});
}

void MessageConnection::send(std::string selector, MessageValues values, ErrorHandler error) {
    state_->send({.selector = std::move(selector), .values = std::move(values)}, {{}, std::move(error)});
}

std::expected<MessageValues, MessageError> MessageConnection::sendAndWait(std::string selector, MessageValues values) {
    using Outcome = std::expected<MessageValues, MessageError>;
    // A std::function must be copyable and a promise isn't, so both handlers share one. A reply
    // handler must not wait here on its own connection: it runs on the thread that reads the
    // replies.
    auto outcome = std::make_shared<std::promise<Outcome>>();
    auto future = outcome->get_future();
    send(
        std::move(selector), std::move(values),
        [outcome](MessageValues reply) { outcome->set_value(std::move(reply)); },
        [outcome](const MessageError& error) { outcome->set_value(std::unexpected(error)); });
    return future.get();
}

void MessageConnection::invalidate() { state_->end({}, {}); }

} // namespace mac
