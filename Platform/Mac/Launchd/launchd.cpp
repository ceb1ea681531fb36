// launchd: starts and watches the private Mac's services. Returns when they can be reached; the work goes on behind.

#include "Server.h"

#include <cstdio>
#include <fcntl.h>
#include <unistd.h>

int main() {
    int ready[2];
    if (pipe2(ready, O_CLOEXEC) != 0) return 1;
    if (fork() != 0) {
        close(ready[1]);
        char byte = 0;
        if (read(ready[0], &byte, 1) == 1) return 0;
        fputs("launchd could not start\n", stderr);
        return 1;
    }
    setsid();
    for (int descriptor : {0, 1, 2}) {
        int nothing = open("/dev/null", O_RDWR);
        if (nothing != descriptor) dup2(nothing, descriptor), close(nothing);
    }
    mac::launchd::Server server;
    if (write(ready[1], "", 1) != 1) return 1;
    close(ready[1]);
    server.run();
}
