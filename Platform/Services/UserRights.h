#pragma once

#include <string>
#include <sys/types.h>

namespace mac {

/// Whether a user may make new entries in a folder, as its owner, as a member of its group or as anyone.
bool mayWrite(uid_t user, const std::string& folder);

} // namespace mac
