#pragma once

#include <string>
#include <sys/types.h>
#include <vector>

namespace mac::launchd {

/// Starts a program and its arguments for a user, with the environment that launchd itself got from the desktop. It is
/// no job: nobody starts it again. Answers an errno.
int openProgram(const std::vector<std::string>& command, uid_t user);

} // namespace mac::launchd
