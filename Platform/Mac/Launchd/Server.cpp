/*
 * Runs launchd's single loop, which sleeps in one poll() on signals, on the request socket and on
 * the sockets of jobs at rest. Each round lets the job table do what is due and say when it wants
 * to be called next. Whatever wakes the loop then marks jobs as wanted, collects ended processes
 * or answers one client, and the next round acts on it.
 */
#include "Server.h"

#include "RequestSocket.h"

#include <Data/Json.h>

#include <algorithm>
#include <climits>
#include <poll.h>
#include <signal.h>
#include <sys/signalfd.h>
#include <sys/socket.h>
#include <sys/time.h>
#include <unistd.h>

namespace mac::launchd {
namespace {

std::string programOf(pid_t process) {
    char path[PATH_MAX];
    ssize_t size = readlink(("/proc/" + std::to_string(process) + "/exe").c_str(), path, sizeof(path));
    // readlink() writes no zero at the end, so its size bounds the string. A process that has
    // ended gives an empty one.
    return size > 0 ? std::string(path, static_cast<size_t>(size)) : std::string();
}

/// Closed when the last copy of the answer function is gone.
struct Client {
    int descriptor;
    explicit Client(int accepted) : descriptor(accepted) {}
    Client(const Client&) = delete;
    ~Client() { close(descriptor); }
};

// Rounded up, so that poll() doesn't wake just before the time and spin: 0.4 ms left becomes 1. A
// time that has passed gives 0, a distant one at most an hour, after which the loop simply asks
// again; -1 waits without end.
int millisecondsUntil(Clock::time_point time) {
    if (time == Clock::time_point::max()) return -1;
    auto left = std::chrono::ceil<std::chrono::milliseconds>(time - Clock::now()).count();
    return static_cast<int>(std::clamp<int64_t>(left, 0, 3'600'000));
}

} // namespace

Server::Server() {
    sigset_t handled;
    sigemptyset(&handled);
    sigaddset(&handled, SIGCHLD);
    sigaddset(&handled, SIGTERM);
    // Signals must be blocked to be read from a signalfd; otherwise their usual action would
    // happen.
    sigprocmask(SIG_BLOCK, &handled, nullptr);
    signals_ = signalfd(-1, &handled, SFD_CLOEXEC | SFD_NONBLOCK);
    requests_ = listenForRequests();
    jobs_.loadFolders();
    registrations_.emplace(jobs_);
    commands_.emplace(jobs_, *registrations_);
}

void Server::run() {
    while (true) {
        Clock::time_point next = jobs_.attend();
        std::vector<pollfd> waiting{{signals_, POLLIN, 0}, {requests_, POLLIN, 0}};
        // Runs parallel to `waiting`; the two empty places stand for the signals and the requests.
        std::vector<const Job*> jobs{nullptr, nullptr};
        for (const auto& [key, job] : jobs_.all()) {
            // A message stays readable until the job takes it, so polling the sockets of a running
            // or wanted job would wake the loop again and again.
            if (job->isRunning() || job->isWanted) continue;
            for (const Job::Listener& listener : job->listeners) {
                waiting.push_back({listener.descriptor, POLLIN, 0});
                jobs.push_back(job.get());
            }
        }
        if (poll(waiting.data(), waiting.size(), millisecondsUntil(next)) <= 0) continue;

        // This comes before the steps below, as they can change the table into which these
        // pointers lead.
        for (size_t i = 2; i < waiting.size(); ++i)
            if (waiting[i].revents) jobs_.find(jobs[i]->domain, jobs[i]->file.label)->isWanted = true;
        if (waiting[0].revents) {
            signalfd_siginfo signal{};
            // Several children that end close together may raise just one SIGCHLD, so the signals
            // are only drained here and collectEnded() looks for the processes itself.
            while (read(signals_, &signal, sizeof(signal)) == sizeof(signal)) {
                if (signal.ssi_signo != SIGTERM) continue;
                for (const auto& [key, job] : jobs_.all())
                    job->askToEnd();
                _exit(0);
            }
            jobs_.collectEnded();
        }
        if (waiting[1].revents) answerClient();
    }
}

void Server::answerClient() {
    auto client = std::make_shared<Client>(accept4(requests_, nullptr, nullptr, SOCK_CLOEXEC));
    ucred peer{};
    socklen_t size = sizeof(peer);
    if (client->descriptor < 0 || getsockopt(client->descriptor, SOL_SOCKET, SO_PEERCRED, &peer, &size) != 0) return;
    // Whoever connects has his request ready; a silent one must not hold up the others.
    timeval patience{.tv_sec = 1, .tv_usec = 0};
    setsockopt(client->descriptor, SOL_SOCKET, SO_RCVTIMEO, &patience, sizeof(patience));
    auto json = receiveJson(client->descriptor);
    auto arguments = json && json->is_object() && json->contains("arguments")
                         ? fromJson<std::vector<std::string>>(json->at("arguments"))
                         : std::unexpected(std::string());
    if (!arguments) return;
    // The answer may come later; until then the captured pointer keeps the connection open.
    commands_->perform({std::move(*arguments), peer.uid, programOf(peer.pid)}, [client](Reply reply) {
        sendJson(client->descriptor, {{"status", reply.status}, {"output", reply.output}, {"error", reply.error}});
    });
}

} // namespace mac::launchd
