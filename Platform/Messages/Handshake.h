#pragma once

#include "Channel.h"
#include "CodeSignature.h"
#include "PeerProcess.h"

#include <optional>

/// What both sides do before the first message.
///
/// The service looks at the process that opened the connection: does it run a program that meets the requirement? That
/// alone proves little, as a process can open a connection, leave it to a child and then become the right program. So
/// the service now sends a random number, and the kernel must name the checked process as the sender of the answer.
/// A caller that doesn't answer within seconds is turned away: it would take the place of another.
namespace mac::handshake {

/// A caller that may speak to the service. Only what this process sends counts.
struct Caller {
    Sender sender;
    PeerProcess process;
    Descriptor program;

    /// A process can become another program and keep its connections.
    bool stillRunsWhatWasChecked() const { return process.isRunning(program); }
};

/// The service's side. Nothing when the caller is refused.
std::optional<Caller> admit(Channel& channel, const CodeRequirement& requirement);

enum class Greeting { accepted, refused, none };

/// The caller's side. A service of the system must run as user 0; what it runs, an ordinary user may not ask the
/// kernel, so the service shows its program itself: whoever is root needs no disguise.
Greeting greet(Channel& channel, const CodeRequirement& requirement, bool isSystemService);

} // namespace mac::handshake
