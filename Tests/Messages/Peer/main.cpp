// A program that talks to the service of the tests.
//   ask SOCKET REQUIREMENT SELECTOR     prints the reply's first value, or the error's code
//   disguise SOCKET PROGRAM             connects, leaves the socket to a child and becomes PROGRAM; the child makes the
//                                       file SOCKET.ready, sends a message and prints what came of it
//   become SOCKET REQUIREMENT PROGRAM   is admitted and becomes PROGRAM, which sends the next message
//   continue SOCKET                     that message, over an open socket; prints what came of it
//   dawdle SOCKET REQUIREMENT           is admitted, then connects again without answering the greeting; prints what
//                                       came of that, then what the first connection is still good for
//   wait                                does nothing until it is ended

#include <Messages/Handshake.h>
#include <Messages/MessageConnection.h>

#include <csignal>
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

/// Stays open in the program that this one becomes.
int connectedSocket(const char* path) {
    sockaddr_un address{.sun_family = AF_UNIX, .sun_path = {}};
    std::strncpy(address.sun_path, path, sizeof(address.sun_path) - 1);
    int socket = ::socket(AF_UNIX, SOCK_STREAM, 0);
    return connect(socket, reinterpret_cast<sockaddr*>(&address), sizeof(address)) == 0 ? socket : -1;
}

const char* answerToPing(mac::Channel& channel) {
    channel.send(mac::Message{.id = 1, .selector = "ping"}.encode());
    return channel.receive(1000) ? "answered" : "refused";
}

int become(char** words) {
    int socket = connectedSocket(words[0]);
    mac::Channel channel{mac::Descriptor(socket)};
    if (mac::handshake::greet(channel, mac::CodeRequirement(words[1]), false) != mac::handshake::Greeting::accepted)
        return std::puts("not admitted"), 0;
    return execl(words[2], words[2], "continue", std::to_string(socket).c_str(), nullptr);
}

int dawdle(char** words) {
    mac::Channel first{mac::Descriptor(connectedSocket(words[0]))}, second{mac::Descriptor(connectedSocket(words[0]))};
    mac::handshake::greet(first, mac::CodeRequirement(words[1]), false);
    while (second.receive(1000)) {
    }
    return std::printf("turned away, %s", answerToPing(first)), 0;
}

int disguise(char** words) {
    int socket = connectedSocket(words[0]);
    if (socket < 0) return 1;
    if (fork() != 0) return execl(words[1], words[1], "wait", nullptr);

    std::string parent = "/proc/" + std::to_string(getppid()) + "/exe";
    char program[4096] = {};
    // In the middle of the change the link can't be read.
    for (int tries = 0; std::strcmp(program, words[1]) != 0; ++tries) {
        if (tries == 5000) return 1;
        usleep(1000);
        const auto length = readlink(parent.c_str(), program, sizeof(program) - 1);
        program[length < 0 ? 0 : length] = 0; // the program before may have had a longer path
    }
    std::fclose(std::fopen((std::string(words[0]) + ".ready").c_str(), "w"));

    mac::Channel channel{mac::Descriptor(socket)};
    auto number = channel.receive(10'000);
    if (number) channel.send(number->bytes);
    std::puts(number ? answerToPing(channel) : "turned away");
    std::fflush(stdout);
    return kill(getppid(), SIGTERM);
}

} // namespace

int main(int count, char** words) {
    std::string mode = count > 1 ? words[1] : "";
    if (mode == "ask" && count == 5) return ask(words + 2);
    if (mode == "disguise" && count == 4) return disguise(words + 2);
    if (mode == "become" && count == 5) return become(words + 2);
    if (mode == "dawdle" && count == 4) return dawdle(words + 2);
    if (mode == "continue" && count == 3) {
        mac::Channel channel{mac::Descriptor(std::atoi(words[2]))};
        std::puts(answerToPing(channel));
    }
    if (mode == "wait") sleep(20);
    return 0;
}
