#pragma once

#include <string>

namespace mac {

/// The home folder of the user who runs the program, from the password database: neither `$HOME` nor the sandbox
/// changes it. Links are resolved; without a "/" at its end.
std::string homeFolder();

/// Puts another home folder in its place until the next call, and with it what lies in it, such as the settings: for
/// tests. An empty path brings the real one back.
void setHomeFolder(std::string path);

/// Where the program keeps its own files: `~/Library`, in the sandbox the Library folder of the program's container.
std::string libraryFolder();

/// Whether the program runs in the app sandbox. Looks anew on each call.
bool isSandboxed();

} // namespace mac
