#pragma once

#include "Channel.h"
#include "Message.h"

#include <functional>
#include <memory>
#include <optional>
#include <string>

namespace mac {

/// Answers one message. From any thread, at once or later; only the first call counts. Returns when the reply is on its
/// way or the connection has ended.
using MessageReply = std::function<void(MessageValues)>;

/// What a service keeps for one connection.
class MessageHandler {
public:
    virtual ~MessageHandler() = default;

    /// Called for one message after another; the next one waits until this returns. False when there is no such
    /// selector: the connection is then closed.
    virtual bool receive(const std::string& selector, MessageValues values, MessageReply reply) = 0;

    /// The caller has gone. Comes after the message that is being handled.
    virtual void connectionClosed() {}
};

/// The side of a service. Every caller must be a program that meets the requirement (see CodeRequirement); others are
/// turned away before a single byte of theirs is read.
class MessageListener {
public:
    /// Makes the handler of a new connection. The process and the user come from the kernel.
    using Accept = std::function<std::shared_ptr<MessageHandler>(const Sender& caller)>;

    /// The listening socket that launchd hands over for a service of this program's job.
    static std::optional<Descriptor> handedOver(const std::string& service);

    MessageListener(Descriptor socket, std::string requirement, Accept accept);
    /// Closes every connection and waits until their handlers have returned.
    ~MessageListener();
    MessageListener(const MessageListener&) = delete;
    MessageListener& operator=(const MessageListener&) = delete;

    void resume();

private:
    struct State;
    std::shared_ptr<State> state_;
};

} // namespace mac
