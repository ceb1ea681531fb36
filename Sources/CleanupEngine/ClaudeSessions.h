#pragma once

#include <Data/Dates.h>

#include <map>
#include <optional>
#include <set>
#include <string>
#include <string_view>
#include <vector>

/// Knows which temporary folders belong to Claude Code sessions that the user archived.
namespace norvale::ClaudeSessions {

/// The sessions' record files below the home folder; nothing when their folder can't be listed.
std::optional<std::vector<std::string>> recordFiles(const std::string& home);

/// Of the given folder names, those that belong to sessions archived and idle for an hour, and to no other session,
/// with the sessions' titles. One record that can't be read is enough to answer none.
std::map<std::string, std::string> archivedFolders(const std::string& home, const std::set<std::string>& folderNames,
                                                   mac::Date now);

/// The name of a session's temporary folder: twelve digits made from its id.
std::string folderKey(std::string_view sessionID);

} // namespace norvale::ClaudeSessions
