// mDNSResponder: answers no names here, but takes the hang-up signal that empties the DNS cache, and writes that down.

#include <csignal>
#include <fcntl.h>
#include <unistd.h>

int main() {
    sigset_t hangUp;
    sigemptyset(&hangUp);
    sigaddset(&hangUp, SIGHUP);
    sigprocmask(SIG_BLOCK, &hangUp, nullptr);
    while (true) {
        int signal = 0;
        if (sigwait(&hangUp, &signal) != 0) continue;
        constexpr char line[] = "mDNSResponder: SIGHUP: Purge cache\n";
        int log = open("/private/var/log/mDNSResponder.log", O_WRONLY | O_CREAT | O_APPEND | O_CLOEXEC, 0644);
        if (log < 0 || write(log, line, sizeof(line) - 1) < 0) return 1;
        close(log);
    }
}
