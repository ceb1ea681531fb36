#include "BrokenPlists.h"

#include <Data/PropertyList.h>
#include <Files/AtomicWrite.h>
#include <Files/Attributes.h>

#include <algorithm>

namespace norvale::BrokenPlists {
namespace {

constexpr std::string_view allowedRoots[] = {"~/Library/Preferences", "~/Library/Preferences/ByHost"};

} // namespace

bool isAllowedRoot(std::string_view root) { return std::ranges::count(allowedRoots, root) > 0; }

State check(const std::string& path) {
    if (!path.ends_with(".plist")) return {State::Kind::skipped};
    const auto status = mac::fileStatus(path);
    if (!status) return {State::Kind::unreadable, status.error()};
    if (!status->isFile() || (status->flags & mac::FileFlags::dataless)) return {State::Kind::skipped};

    const auto bytes = mac::readFile(path);
    if (!bytes) return {State::Kind::unreadable, bytes.error()};
    const auto list = mac::PropertyList::parse(*bytes);
    if (!list && list.error() == mac::PropertyList::tooLarge) return {State::Kind::valid};
    return {list && list->dictionary() ? State::Kind::valid : State::Kind::broken};
}

Recheck recheck(const std::vector<DeletionRequest>& requests) {
    Recheck result;
    for (const DeletionRequest& request : requests) {
        const bool isBroken = check(request.url).kind == State::Kind::broken;
        (isBroken ? result.broken : result.others).push_back(request);
    }
    return result;
}

} // namespace norvale::BrokenPlists
