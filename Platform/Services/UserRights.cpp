/*
 * Works out from a folder's owner, group and permission bits what a user may do there. It doesn't
 * simply try, as the user in question need not be the one who runs the program. The public
 * questions about folders differ only in the bits they pass on, and the one about administrators
 * shares the look-up of group membership.
 */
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
    // The list includes the user's primary group. It fails for more than 1024 groups, and the user
    // then counts as no member.
    if (getgrouplist(found->pw_name, found->pw_gid, groups.data(), &count) < 0) return false;
    return std::find(groups.begin(), groups.begin() + count, group) != groups.begin() + count;
}

constexpr unsigned entering = 0111, writing = 0222;

template <class Status>
bool allows(uid_t user, const std::expected<Status, int>& folder, unsigned rights) {
    if (!folder || !folder->isFolder()) return false;
    // Only one class of bits counts, the owner's first: with 0570 the owner may not write, though
    // the group may.
    if (folder->owner == user) return (folder->permissions & rights & 0700) != 0;
    return (folder->permissions & rights & (isInGroup(user, folder->group) ? 0070 : 0007)) != 0;
}

} // namespace

bool mayWrite(uid_t user, const std::string& folder) { return allows(user, fileStatus(folder), writing); }
bool mayWrite(uid_t user, const OpenedFolder& folder) { return allows(user, folder.status(), writing); }
bool mayEnter(uid_t user, const OpenedFolder& folder) { return allows(user, folder.status(), entering); }

bool isAdministrator(uid_t user) {
    group entry{}, *found = nullptr;
    std::array<char, 16384> buffer;
    if (getgrnam_r("admin", &entry, buffer.data(), buffer.size(), &found) != 0 || !found) return false;
    return isInGroup(user, found->gr_gid);
}

} // namespace mac
