#pragma once

#include "Message.h"

#include <expected>
#include <functional>
#include <memory>

namespace mac {

/// Where a service is reached. launchd starts it when the first connection arrives.
struct ServiceAddress {
    std::string name;
    std::string socket;
    /// A service of the system: nobody but user 0 may answer for it.
    bool isSystem = false;

    static ServiceAddress system(std::string name);
};

/// Why a message got no answer.
struct MessageError {
    static constexpr int interrupted = 4097;
    static constexpr int invalid = 4099;
    static constexpr int requirementNotMet = 4102;

    std::string domain = "NSCocoaErrorDomain";
    int code = invalid;
    std::string description = "Couldn’t communicate with a helper application.";
};

/// A connection to a service. Any thread; handlers run on threads of the connection, one at a time.
///
///     MessageConnection connection(ServiceAddress::system("org.example.helper"), requirement);
///     connection.resume();
///     auto answer = connection.sendAndWait("ping");
///     connection.invalidate();
class MessageConnection {
public:
    using ReplyHandler = std::function<void(MessageValues)>;
    using ErrorHandler = std::function<void(const MessageError&)>;

    /// The service must be a program that meets the requirement (see CodeRequirement); nothing is sent to another one.
    MessageConnection(ServiceAddress service, std::string requirement);
    /// Invalidates the connection.
    ~MessageConnection();
    MessageConnection(const MessageConnection&) = delete;
    MessageConnection& operator=(const MessageConnection&) = delete;

    // Both are set before `resume`. `invalidate` calls neither.
    /// The service ended or closed the connection after it had answered.
    void setInterruptionHandler(std::function<void()> handler);
    /// The service can't be reached, or the two refuse each other.
    void setInvalidationHandler(std::function<void()> handler);

    /// Opens the connection. What was sent earlier goes out once the service has been checked.
    void resume();

    /// Exactly one of the handlers is called, once.
    void send(std::string selector, MessageValues values, ReplyHandler reply, ErrorHandler error);
    /// Wants no reply.
    void send(std::string selector, MessageValues values, ErrorHandler error);
    /// Blocks until the reply is there or the connection has ended.
    std::expected<MessageValues, MessageError> sendAndWait(std::string selector, MessageValues values = {});

    /// Ends the connection. Whoever waits for a reply gets an error.
    void invalidate();

private:
    struct State;
    std::shared_ptr<State> state_;
};

} // namespace mac
