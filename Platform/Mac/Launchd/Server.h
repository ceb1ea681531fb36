#pragma once

#include "Commands.h"

namespace mac::launchd {

/// Waits for messages to services, for requests and for the end of processes; see README.md for the protocol.
class Server {
public:
    /// Listens at once, so that whoever asks from now on is answered, and loads all jobs.
    Server();

    [[noreturn]] void run();

private:
    void answerClient();

    int signals_ = -1, requests_ = -1;
    JobTable jobs_;
    std::optional<Registrations> registrations_;
    std::optional<Commands> commands_;
};

} // namespace mac::launchd
