/*
 * Keeps one property list per domain, which maps a job's label to whether it is switched off. Both
 * functions read it anew from disk, and a change writes it back whole, so nothing is cached
 * between calls.
 */
#include "Overrides.h"

#include <Data/PropertyList.h>
#include <Files/AtomicWrite.h>

namespace mac::launchd {
namespace {

// User 501 gets "disabled.501.plist", the system "disabled.plist".
std::string path(const Domain& domain) {
    std::string user = domain.kind == Domain::Kind::system ? "" : "." + std::to_string(domain.user);
    return "/private/var/db/com.apple.xpc.launchd/disabled" + user + ".plist";
}

PropertyList::Dictionary read(const Domain& domain) {
    auto bytes = readFile(path(domain));
    auto list = bytes ? PropertyList::parse(*bytes) : PropertyList();
    // A missing or unreadable list counts as empty, so no job in it is disabled.
    return list && list->dictionary() ? *list->dictionary() : PropertyList::Dictionary();
}

} // namespace

bool isDisabled(const Domain& domain, const std::string& label) {
    auto overrides = read(domain);
    auto found = overrides.find(label);
    return found != overrides.end() && found->second.boolean().value_or(false);
}

bool setDisabled(const Domain& domain, const std::string& label, bool isDisabled) {
    auto overrides = read(domain);
    overrides.insert_or_assign(label, PropertyList(isDisabled));
    return replaceFile(path(domain), PropertyList(std::move(overrides)).xml()).has_value();
}

} // namespace mac::launchd
