#pragma once

#include <string>

namespace mac {

/// Names the socket through which a program in a sandbox reaches the service that opens folders to it.
inline constexpr const char* sandboxSocketVariable = "MAC_SANDBOX_SOCKET";

/// Opens a folder that the user chose to this program, until it ends. The path must have no links. Outside of a sandbox
/// every folder is open.
bool openToProgram(const std::string& folder);

} // namespace mac
