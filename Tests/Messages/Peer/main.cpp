// A program that talks to the service of the tests.
//   ask SOCKET REQUIREMENT SELECTOR     prints the reply's first value, or the error's code
//   disguise SOCKET PROGRAM             connects, leaves the socket to a child and becomes PROGRAM; the child prints
//                                       "ready", then what came of its message
//   wait                                does nothing for a while

#include <Messages/Channel.h>
#include <Messages/MessageConnection.h>

#include <cstdio>
#include <cstring>
#include <sys/socket.h>
#include <sys/un.h>
#include <unistd.h>

namespace {

int ask(char** words) {
    mac::MessageConnection connection({.name = "test", .socket = words[0]}, words[1]);
    connection.resume();
    auto answer = connection.sendAndWait(words[2]);
    if (answer)
        std::printf("%s", answer->empty() ? "" : answer->front().value_or("").c_str());
    else
        std::printf("%d", answer.error().code);
    return 0;
}

int disguise(char** words) {
    sockaddr_un address{.sun_family = AF_UNIX, .sun_path = {}};
    std::strncpy(address.sun_path, words[0], sizeof(address.sun_path) - 1);
    int socket = ::socket(AF_UNIX, SOCK_STREAM, 0);
    if (connect(socket, reinterpret_cast<sockaddr*>(&address), sizeof(address)) != 0) return 1;
    if (fork() != 0) return execl(words[1], words[1], "wait", nullptr);

    std::string parent = "/proc/" + std::to_string(getppid()) + "/exe";
    char program[4096] = {};
    // In the middle of the change the link can't be read.
    for (int tries = 0; std::strcmp(program, words[1]) != 0; ++tries) {
        if (tries == 5000) return 1;
        usleep(1000);
        if (readlink(parent.c_str(), program, sizeof(program) - 1) < 0) program[0] = 0;
    }
    std::puts("ready");
    std::fflush(stdout);

    mac::Channel channel{mac::Descriptor(socket)};
    auto number = channel.receive(1000);
    if (!number) return std::puts("turned away"), 0;
    channel.send(number->bytes);
    channel.send(mac::Message{.id = 1, .selector = "ping"}.encode());
    auto reply = channel.receive(1000);
    std::puts(reply ? "answered" : "refused");
    return 0;
}

} // namespace

int main(int count, char** words) {
    std::string mode = count > 1 ? words[1] : "";
    if (mode == "ask" && count == 5) return ask(words + 2);
    if (mode == "disguise" && count == 4) return disguise(words + 2);
    if (mode == "wait") sleep(2);
    return 0;
}
