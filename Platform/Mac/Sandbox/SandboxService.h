#pragma once

#include "SandboxMounts.h"

namespace mac::sandbox {

/// Starts the program that opens what the user chooses, until the app has ended. Answers the app's end of the socket
/// between the two, or -1. The app sends the path of a folder with a zero at its end, and gets 0 or one of macOS's
/// error numbers.
int startService(SandboxMounts& mounts);

} // namespace mac::sandbox
