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

} // namespace

bool mayWrite(uid_t user, const std::string& folder) {
    auto status = fileStatus(folder);
    if (!status || !status->isFolder()) return false;
    if (status->owner == user) return (status->permissions & 0200) != 0;
    return (status->permissions & (isInGroup(user, status->group) ? 0020 : 0002)) != 0;
}

} // namespace mac
