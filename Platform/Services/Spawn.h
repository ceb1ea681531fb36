#pragma once

#include <string>
#include <sys/types.h>
#include <vector>

namespace mac {

struct SpawnOptions {
    int output = -1; ///< the program's standard output and error; it gets no other open file but its input
    int error = -1;
    bool hasOwnSession = false; ///< what is sent to this program's group doesn't reach it
};

/// Starts a program with the signals as a new program expects them, and answers an errno. The caller waits for its end.
int spawn(pid_t& pid, const std::string& path, const std::vector<std::string>& arguments, const SpawnOptions& options);

} // namespace mac
