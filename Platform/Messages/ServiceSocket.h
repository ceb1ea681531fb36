#pragma once

#include <Files/Descriptor.h>

#include <string>

namespace mac {

/// Connects to a Unix socket. Not open when nobody listens there; `errno` then says why.
Descriptor connectToSocket(const std::string& path, int type);

} // namespace mac
