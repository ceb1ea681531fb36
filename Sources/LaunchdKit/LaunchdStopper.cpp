/*
 * Loads and unloads single launchd jobs. Both directions run the same course: refuse a protected
 * label, ask launchd for the present state, stop early where that state settles the matter, send
 * one command and ask again. The second answer decides the result; the command's own error serves
 * merely as the text of a failure.
 */
#include "LaunchdStopper.h"

#include "LaunchdPlist.h"

namespace norvale {

namespace {

using Query = LaunchdQuery::Kind;
using Result = LaunchdActionResult;

} // namespace

LaunchdActionResult LaunchdStopper::stop(const std::string& label, LaunchdDomain domain,
                                         const LaunchdOwnership& ownership, LaunchdControlling& launchd) {
    if (!LaunchdLabel::isValid(label)) return Result::refused("protected label");
    auto before = launchd.query(label, domain);
    if (before.kind == Query::notLoaded) return Result::unchanged();
    if (before.kind == Query::unknown) return Result::failed(before.reason);
    // The owner is judged by the status of the query just made, so this has to follow the
    // not-loaded and unknown cases and come before bootout.
    if (auto owner = ownership.mismatch(before.status)) return Result::notOurs(*owner);

    auto error = launchd.bootout(label, domain);
    auto after = launchd.query(label, domain);
    if (after.kind == Query::notLoaded) return Result::done();
    // Without an error from the command, the text tells what the second query found.
    return Result::failed(error.value_or(after.kind == Query::loaded ? "still loaded" : after.reason));
}

LaunchdActionResult LaunchdStopper::start(const std::string& label, const std::string& plist, LaunchdDomain domain,
                                          LaunchdControlling& launchd) {
    if (!LaunchdLabel::isValid(label)) return Result::refused("protected label");
    auto before = launchd.query(label, domain);
    if (before.kind == Query::loaded) return Result::unchanged();
    if (before.kind == Query::unknown) return Result::failed(before.reason);

    auto error = launchd.bootstrap(plist, domain);
    if (launchd.query(label, domain).kind == Query::loaded) return Result::done();
    return Result::failed(error.value_or("not loaded"));
}

} // namespace norvale
