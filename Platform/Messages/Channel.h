#pragma once

#include <Files/Descriptor.h>

#include <chrono>
#include <mutex>
#include <optional>
#include <string>
#include <string_view>
#include <sys/types.h>

namespace mac {

/// The process that sent something or opened a connection, as the kernel tells it.
struct Sender {
    pid_t process = 0;
    uid_t user = 0;
    bool operator==(const Sender&) const = default;
};

/// One end of a connection between two programs. Carries pieces of bytes whole and in order.
class Channel {
public:
    struct Received {
        std::string bytes;
        Sender sender;
        /// An open file that came along.
        Descriptor file = Descriptor();
    };

    using Deadline = std::chrono::steady_clock::time_point;

    explicit Channel(Descriptor socket);

    /// Who opened the connection, on the side that accepted it.
    std::optional<Sender> opener() const;

    /// From any thread. False when the other side has gone or reads nothing for 30 seconds.
    bool send(std::string_view bytes, int file = -1);

    /// Blocks until a piece is there. Nothing when the connection has ended, when the piece is larger than `limit` or
    /// isn't whole at the deadline, and when two processes wrote parts of it. Takes room only for what has really
    /// arrived.
    std::optional<Received> receive(size_t limit, Deadline deadline = Deadline::max());

    /// Ends the connection; whoever waits in `receive` comes back. From any thread.
    void close();

private:
    struct Part {
        size_t size = 0;
        Sender sender;
        Descriptor file = Descriptor();
    };
    std::optional<Part> receivePart(char* bytes, size_t size, Deadline deadline);
    bool hasMoreBefore(Deadline deadline) const;

    Descriptor socket_;
    std::mutex sending_;
};

} // namespace mac
