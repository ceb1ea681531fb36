/*
 * Asks a service over an inherited socket to open a folder, sending the path with its closing null
 * character; an answer of 0 means that it is open.
 */
#include "SandboxAccess.h"

#include <Files/Covers.h>

#include <cstdlib>
#include <mutex>
#include <sys/socket.h>

namespace mac {

bool openToProgram(const std::string& folder) {
    static std::mutex oneAfterAnother;
    const char* number = std::getenv(sandboxSocketVariable);
    if (!hasCovers()) return true;
    if (!number) return false;
    // Held until the answer is there, or two threads could receive each other's.
    std::lock_guard lock(oneAfterAnother);
    const int service = std::atoi(number);
    int error = 0;
    return ::send(service, folder.c_str(), folder.size() + 1, MSG_NOSIGNAL) >= 0 &&
           ::recv(service, &error, sizeof error, 0) == sizeof error && error == 0;
}

} // namespace mac
