#include "UserRights.h"

#include <Files/Attributes.h>

#include <algorithm>
#include <array>
#include <grp.h>
#include <pwd.h>

namespace mac {
namespace {

bool isInGroup(uid_t user, gid_t group) {
    passwd entry{}, *found = nullptr;
    std::array<char, 16384> buffer;
    if (getpwuid_r(user, &entry, buffer.data(), buffer.size(), &found) != 0 || !found) return false;
    std::array<gid_t, 1024> groups;
    int count = groups.size();
    if (getgrouplist(found->pw_name, found->pw_gid, groups.data(), &count) < 0) return false;
    return std::find(groups.begin(), groups.begin() + count, group) != groups.begin() + count;
}

template <class Status>
bool allowsWriting(uid_t user, const std::expected<Status, int>& folder) {
    if (!folder || !folder->isFolder()) return false;
    if (folder->owner == user) return (folder->permissions & 0200) != 0;
    return (folder->permissions & (isInGroup(user, folder->group) ? 0020 : 0002)) != 0;
}

} // namespace

bool mayWrite(uid_t user, const std::string& folder) { return allowsWriting(user, fileStatus(folder)); }
bool mayWrite(uid_t user, const OpenedFolder& folder) { return allowsWriting(user, folder.status()); }

bool isAdministrator(uid_t user) {
    group entry{}, *found = nullptr;
    std::array<char, 16384> buffer;
    if (getgrnam_r("admin", &entry, buffer.data(), buffer.size(), &found) != 0 || !found) return false;
    return isInGroup(user, found->gr_gid);
}

} // namespace mac
