// bus-relay LISTEN ADDRESS UID: lets programs whose user is mapped reach the desktop's D-Bus.
//
// A bus accepts a client only if the user it names is the one that the kernel sees. In the private Mac a program
// believes to be user 501, so the relay puts UID, the user outside, into the greeting. After that it only copies.

#include <array>
#include <cerrno>
#include <cstdio>
#include <cstring>
#include <fcntl.h>
#include <poll.h>
#include <regex>
#include <signal.h>
#include <string>
#include <string_view>
#include <sys/socket.h>
#include <sys/stat.h>
#include <sys/un.h>
#include <unistd.h>

namespace {

struct Address {
    sockaddr_un value{.sun_family = AF_UNIX, .sun_path = {}};
    socklen_t length = 0;

    const sockaddr* get() const { return reinterpret_cast<const sockaddr*>(&value); }
};

Address addressOf(std::string_view path, bool isAbstract) {
    Address address;
    size_t start = isAbstract ? 1 : 0;
    path = path.substr(0, sizeof(address.value.sun_path) - 1 - start);
    path.copy(address.value.sun_path + start, path.size());
    address.length =
        static_cast<socklen_t>(offsetof(sockaddr_un, sun_path) + start + path.size() + (isAbstract ? 0 : 1));
    return address;
}

/// From a D-Bus address such as "unix:path=/run/user/1000/bus,guid=…".
Address busAddress(const std::string& text) {
    std::smatch match;
    if (!std::regex_search(text, match, std::regex("unix:(?:.*,)?(path|abstract)=([^,;]+)"))) return {};
    return addressOf(match[2].str(), match[1] == "abstract");
}

bool writeAll(int descriptor, std::string_view bytes) {
    while (!bytes.empty()) {
        ssize_t written = send(descriptor, bytes.data(), bytes.size(), MSG_NOSIGNAL);
        if (written < 0 && errno == EINTR) continue;
        if (written <= 0) return false;
        bytes.remove_prefix(static_cast<size_t>(written));
    }
    return true;
}

std::string hexadecimal(std::string_view text) {
    std::string result;
    for (unsigned char byte : text) {
        std::array<char, 3> digits{};
        snprintf(digits.data(), digits.size(), "%02x", byte);
        result += digits.data();
    }
    return result;
}

void relay(int client, int bus, const std::string& user) {
    const std::regex greeting("AUTH EXTERNAL [0-9a-f]+");
    const std::string ownGreeting = "AUTH EXTERNAL " + hexadecimal(user);
    bool hasBegun = false;
    std::array<pollfd, 2> ends{pollfd{client, POLLIN, 0}, pollfd{bus, POLLIN, 0}};
    std::array<char, 65536> buffer;
    while (poll(ends.data(), ends.size(), -1) >= 0 || errno == EINTR) {
        for (size_t from = 0; from < ends.size(); ++from) {
            if (!ends[from].revents) continue;
            ssize_t count = read(ends[from].fd, buffer.data(), buffer.size());
            if (count <= 0) return;
            std::string text(buffer.data(), static_cast<size_t>(count));
            if (!hasBegun) {
                bool begins = from == 0 && text.find("BEGIN\r\n") != std::string::npos;
                text = std::regex_replace(text, greeting, ownGreeting);
                // Descriptors are not passed on, so neither side may believe that they are.
                text = std::regex_replace(text, std::regex("AGREE_UNIX_FD"), "ERROR");
                hasBegun = begins;
            }
            if (!writeAll(ends[1 - from].fd, text)) return;
        }
    }
}

} // namespace

int main(int count, char** arguments) {
    if (count != 4) {
        fprintf(stderr, "usage: bus-relay LISTEN ADDRESS UID\n");
        return 64;
    }
    signal(SIGCHLD, SIG_IGN);
    Address own = addressOf(arguments[1], false);
    Address target = busAddress(arguments[2]);
    unlink(arguments[1]);
    int listener = socket(AF_UNIX, SOCK_STREAM | SOCK_CLOEXEC, 0);
    if (bind(listener, own.get(), own.length) != 0 || chmod(arguments[1], 0666) != 0 || listen(listener, 16) != 0) {
        perror("bus-relay");
        return 1;
    }
    if (fork() != 0) return 0; // the caller goes on as soon as the relay can be reached
    if (int nothing = open("/dev/null", 2); nothing >= 0) dup2(nothing, 0), dup2(nothing, 1), dup2(nothing, 2);
    while (true) {
        int client = accept(listener, nullptr, nullptr);
        if (client < 0) continue;
        if (fork() == 0) {
            int bus = socket(AF_UNIX, SOCK_STREAM, 0);
            if (connect(bus, target.get(), target.length) == 0) relay(client, bus, arguments[3]);
            _exit(0);
        }
        close(client);
    }
}
