#pragma once

#include <Files/OpenedFolder.h>
#include <string>
#include <sys/types.h>

namespace mac {

/// Whether a user may make new entries in a folder, as its owner, as a member of its group or as anyone.
bool mayWrite(uid_t user, const std::string& folder);
bool mayWrite(uid_t user, const OpenedFolder& folder);
/// The same for opening what lies in it.
bool mayEnter(uid_t user, const OpenedFolder& folder);

/// Whether a user may change what belongs to all: the members of the group "admin".
bool isAdministrator(uid_t user);

} // namespace mac
