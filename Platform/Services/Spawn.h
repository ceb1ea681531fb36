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

/// Goes on as another program in this very process, with the signals as a new program expects them and no open file but
/// the first three. Returns only when that fails, with an errno.
int becomeProgram(const std::string& path, const std::vector<std::string>& arguments = {});

} // namespace mac
