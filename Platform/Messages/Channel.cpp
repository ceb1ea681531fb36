/*
 * Carries pieces of bytes over a socket, each as a four-byte length followed by that many bytes,
 * and optionally an open file. Sending holds a lock for the whole piece, so threads can share a
 * channel without mixing their bytes. Receiving takes the length first, checks it against the
 * caller's limit and then collects the rest part by part, comparing the sender of each part with
 * that of the length.
 */
#include "Channel.h"

#include <cstdint>
#include <cstring>
#include <poll.h>
#include <sys/socket.h>
#include <sys/time.h>

namespace mac {
namespace {

constexpr size_t largestPart = 1 << 20;

} // namespace

Channel::Channel(Descriptor socket) : socket_(std::move(socket)) {
    int yes = 1;
    // With SO_PASSCRED the kernel attaches the writer's credentials to what is read here. Without
    // it `receivePart` would find no SCM_CREDENTIALS and report process 0.
    setsockopt(socket_.get(), SOL_SOCKET, SO_PASSCRED, &yes, sizeof(yes));
    timeval limit{.tv_sec = 30, .tv_usec = 0};
    setsockopt(socket_.get(), SOL_SOCKET, SO_SNDTIMEO, &limit, sizeof(limit));
}

std::optional<Sender> Channel::opener() const {
    ucred peer;
    socklen_t size = sizeof(peer);
    // SO_PEERCRED names the process as it was when the connection was made, even if another one
    // holds the other end now.
    if (getsockopt(socket_.get(), SOL_SOCKET, SO_PEERCRED, &peer, &size) != 0 || peer.pid <= 0) return std::nullopt;
    return Sender{peer.pid, peer.uid};
}

bool Channel::send(std::string_view bytes, int file) {
    std::lock_guard lock(sending_);
    auto length = static_cast<std::uint32_t>(bytes.size());
    iovec parts[2] = {{&length, sizeof(length)}, {const_cast<char*>(bytes.data()), bytes.size()}};
    alignas(cmsghdr) char control[CMSG_SPACE(sizeof(int))] = {};
    msghdr message{.msg_iov = parts, .msg_iovlen = 2};
    if (file >= 0) {
        message.msg_control = control;
        message.msg_controllen = sizeof(control);
        cmsghdr* header = CMSG_FIRSTHDR(&message);
        header->cmsg_level = SOL_SOCKET;
        header->cmsg_type = SCM_RIGHTS;
        header->cmsg_len = CMSG_LEN(sizeof(int));
        std::memcpy(CMSG_DATA(header), &file, sizeof(file));
    }
    while (parts[0].iov_len + parts[1].iov_len > 0) {
        ssize_t count = sendmsg(socket_.get(), &message, MSG_NOSIGNAL);
        if (count < 0 && errno == EINTR) continue;
        if (count <= 0) {
            close(); // half a piece was sent, perhaps: nothing that follows could be understood
            return false;
        }
        // The file went along with the first bytes; left in place, the control data would send it
        // again with each remainder.
        message.msg_control = nullptr;
        message.msg_controllen = 0;
        auto sent = static_cast<size_t>(count);
        // With ten bytes to send and seven taken, the length gives up its four, the bytes lose
        // three, and the next round offers the remaining seven.
        for (iovec& part : parts) {
            size_t taken = std::min(sent, part.iov_len);
            part.iov_base = static_cast<char*>(part.iov_base) + taken;
            part.iov_len -= taken;
            sent -= taken;
        }
    }
    return true;
}

bool Channel::hasMoreBefore(Deadline deadline) const {
    if (deadline == Deadline::max()) return true; // the call that reads waits by itself
    pollfd waiting{socket_.get(), POLLIN, 0};
    for (;;) {
        // Rounding up keeps a rest of 0.4 ms from becoming zero and ending the wait early;
        // computing it anew each round keeps signals from extending the deadline.
        auto left = std::chrono::ceil<std::chrono::milliseconds>(deadline - std::chrono::steady_clock::now());
        if (left.count() <= 0) return false;
        int count = poll(&waiting, 1, static_cast<int>(left.count()));
        if (count > 0) return true;
        if (count < 0 && errno != EINTR) return false;
    }
}

std::optional<Channel::Part> Channel::receivePart(char* bytes, size_t size, Deadline deadline) {
    if (!hasMoreBefore(deadline)) return std::nullopt;
    iovec part{bytes, size};
    alignas(cmsghdr) char control[CMSG_SPACE(sizeof(ucred)) + CMSG_SPACE(sizeof(int))];
    msghdr message{.msg_iov = &part, .msg_iovlen = 1, .msg_control = control, .msg_controllen = sizeof(control)};
    ssize_t count;
    do
        count = recvmsg(socket_.get(), &message, MSG_CMSG_CLOEXEC);
    while (count < 0 && errno == EINTR);
    if (count <= 0) return std::nullopt;

    Part received{.size = static_cast<size_t>(count)};
    for (cmsghdr* header = CMSG_FIRSTHDR(&message); header; header = CMSG_NXTHDR(&message, header)) {
        if (header->cmsg_level != SOL_SOCKET) continue;
        if (header->cmsg_type == SCM_CREDENTIALS) {
            ucred sender;
            std::memcpy(&sender, CMSG_DATA(header), sizeof(sender));
            received.sender = {sender.pid, sender.uid};
        } else if (header->cmsg_type == SCM_RIGHTS) {
            // Only the last file is kept, so that nobody can fill this program's table of open files.
            for (size_t at = 0; CMSG_LEN(at + sizeof(int)) <= header->cmsg_len; at += sizeof(int)) {
                int file;
                std::memcpy(&file, CMSG_DATA(header) + at, sizeof(file));
                received.file = Descriptor(file);
            }
        }
    }
    return received;
}

std::optional<Channel::Received> Channel::receive(size_t limit, Deadline deadline) {
    std::uint32_t length = 0;
    Received received;
    // The length is four bytes and comes whole, as both sides write it with what follows.
    auto start = receivePart(reinterpret_cast<char*>(&length), sizeof(length), deadline);
    if (!start || start->size != sizeof(length) || length > limit) return std::nullopt;
    received.sender = start->sender;
    received.file = std::move(start->file);
    for (size_t done = 0; done < length;) {
        // A length of 2.5 MiB grows the buffer to 1, 2 and then 2.5 MiB, each time only once the
        // room before is full.
        if (done == received.bytes.size()) received.bytes.resize(std::min<size_t>(length, done + largestPart));
        auto part = receivePart(received.bytes.data() + done, received.bytes.size() - done, deadline);
        if (!part || part->sender != received.sender) return std::nullopt;
        done += part->size;
    }
    return received;
}

// Shutting down wakes a thread blocked in reading, while the descriptor stays open, so its number
// can't pass to another file under that thread.
void Channel::close() { shutdown(socket_.get(), SHUT_RDWR); }

} // namespace mac
