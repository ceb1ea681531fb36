/*
 * Lets two programs check each other before messages flow: `admit` runs on the side that accepted
 * the connection, `greet` on the side that opened it. `admit` checks the opener's program and
 * sends a random number together with its own program file; `greet` checks whoever sent that
 * number and returns it unchanged. `admit` then requires the same number from the same process.
 */
#include "Handshake.h"

#include <fcntl.h>
#include <sys/random.h>

namespace mac::handshake {
namespace {

constexpr size_t numberSize = 32;
constexpr std::chrono::seconds longestAnswer{5};

std::string randomNumber() {
    std::string number(numberSize, '\0');
    // When no random bytes can be had the text is empty, and `admit` refuses the caller.
    return getentropy(number.data(), number.size()) == 0 ? number : std::string();
}

} // namespace

std::optional<Caller> admit(Channel& channel, const CodeRequirement& requirement) {
    auto opener = channel.opener();
    if (!opener) return std::nullopt;
    PeerProcess process(opener->process);
    Descriptor program = process.openProgram();
    if (!program.isOpen() || !requirement.isMetBy(program.get())) return std::nullopt;

    std::string number = randomNumber();
    Descriptor own(open("/proc/self/exe", O_RDONLY | O_CLOEXEC));
    if (number.empty() || !channel.send(number, own.get())) return std::nullopt;
    auto answer = channel.receive(numberSize, std::chrono::steady_clock::now() + longestAnswer);
    // Asked after the answer, `isRunning` also notices a process that changed its program since
    // the first look.
    if (!answer || answer->bytes != number || answer->sender != *opener || !process.isRunning(program))
        return std::nullopt;
    return Caller{*opener, std::move(process), std::move(program)};
}

Greeting greet(Channel& channel, const CodeRequirement& requirement, bool isSystemService) {
    auto number = channel.receive(numberSize);
    if (!number) return Greeting::none;
    if (isSystemService && number->sender.user != 0) return Greeting::refused;
    Descriptor program = PeerProcess(number->sender.process).openProgram();
    if (!program.isOpen() && number->sender.user == 0) program = std::move(number->file);
    if (!program.isOpen() || !requirement.isMetBy(program.get())) return Greeting::refused;
    return channel.send(number->bytes) ? Greeting::accepted : Greeting::none;
}

} // namespace mac::handshake
