#pragma once

#include "Registrations.h"

namespace mac::launchd {

/// What launchctl prints, and its exit status.
struct Reply {
    int status = 0;
    std::string output, error;
};

struct Request {
    std::vector<std::string> arguments; ///< the verb first
    uid_t user = 0;                     ///< who asks, as the kernel says
    std::string program;                ///< the program that asks
};

/// Carries out what launchctl and apps ask for. Lives as long as answers may be outstanding.
class Commands {
public:
    using Answer = std::function<void(Reply)>;

    Commands(JobTable& jobs, Registrations& registrations) : jobs_(jobs), registrations_(registrations) {}

    /// Answers at once, or when a process has ended.
    void perform(const Request& request, Answer answer);

private:
    void print(const Request& request, const Answer& answer);
    void bootstrap(const Request& request, const Answer& answer);
    void bootout(const Request& request, const Answer& answer);
    void kickstart(const Request& request, const Answer& answer);
    void override(const Request& request, const Answer& answer);
    void registration(const Request& request, const Answer& answer);
    void fileStatus(const Request& request, const Answer& answer);
    void open(const Request& request, const Answer& answer);
    void trash(const Request& request, const Answer& answer);
    void listBackground(const Request& request, const Answer& answer);
    void allow(const Request& request, const Answer& answer);

    JobTable& jobs_;
    Registrations& registrations_;
};

} // namespace mac::launchd
